export {
  goEasyOTP,
  goeasyconnfail,
  goeasyconnok,
  mark_link,
  on_display_message,
  publish_to_display,
  start_display_link,
} from './link.ts'
export {
  goeasy_member_popup,
  ipadcleanmember,
  ipadcleanmsg,
  on_cus_memberbtn_click,
  on_nowinput_change,
} from './member-prompt.ts'
export { leave_display, leave_mirror, mirror_cart } from './mirror.ts'
export { watch_display } from './ownership.ts'
export { on_cloud_btn_click, on_display_ready, pair_display } from './pairing.ts'
export { show_display_on_second_screen, watch_second_screen } from './second-screen.ts'
