export { goEasyOTP, goeasyconnfail, goeasyconnok, on_display_message, start_display_link } from './link.ts'
export { goeasy_member_popup, ipadcleanmember, on_nowinput_change, publish_to_display } from './messages.ts'
export { mirror_cart } from './mirror.ts'
export { watch_second_screen } from './second-screen.ts'
