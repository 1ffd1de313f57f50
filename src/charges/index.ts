export { keep_journal } from './journal.ts'
export { show_open_charges } from './open-charges.ts'
export { show_gettotal_result } from './record.ts'
export { hear_late_answer, record_charges, remove_macaupass_ecr } from './settle.ts'
