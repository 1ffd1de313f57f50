export { addmyidfn, clean_meminfo } from './member.ts'
export { show_buyer } from './member-panel.ts'
export { chkuserfn } from './verification.ts'
