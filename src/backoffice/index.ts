export { get_drawer } from './drawer.ts'
export {
  on_edit_offlinepaymtn_date_click,
  on_edit_offlinepaymtn_info_click,
  save_offline_payment_info,
  save_offlinepaymtn_date,
} from './entry-edits.ts'
export { get_handover, on_handover_btn_click, on_handover_pay_val_change } from './handover.ts'
export {
  on_pay_in_cash_click,
  on_pay_in_click,
  on_pay_out_cash_click,
  on_pay_out_click,
  on_pay_return_btn_click,
  on_payout_btn_click,
} from './movements.ts'
export { getreport, on_searchdate2_click, print_report, repeat_report } from './report.ts'
