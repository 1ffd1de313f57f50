export { add_voucher_user_qrcode, add_voucher_user_tel } from './give.ts'
export { forget_recharge, show_voucher_list } from './packages.ts'
export { count_credit, doubt_credit } from './pay.ts'
export { agree_to_recharge, code_to_recharge } from './top-up.ts'
export {
  remove_voucher_list,
  warn_of_taken_money,
} from './undo.ts'
