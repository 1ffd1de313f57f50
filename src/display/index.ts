export {
  goEasyOTP,
  goeasyconnfail,
  goeasyconnok,
  mark_link,
  publish_to_display,
  start_display_link,
} from './link.ts'
export { ipadcleanmsg } from './member-prompt.ts'
export { leave_display, leave_mirror, mirror_cart } from './mirror.ts'
export { watch_second_screen } from './second-screen.ts'
