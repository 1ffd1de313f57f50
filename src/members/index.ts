export { addmyidfn, clean_meminfo } from './member.ts'
export { show_buyer } from './member-panel.ts'
export { renew_member, watch_member } from './renew.ts'
export { chkuserfn } from './verification.ts'
