/*
 * Ties clicks and released keys in the credit dialogs to what they do. A row gives the event, a
 * selector and either a handler's name or a function.
 */
import { el } from '../../lib/page.ts'
import { isEnter, pos, type Row } from '../../pos.ts'

/**
 * The focus returns to the field, so the next amount can be typed at once.
 */
const clearAmount = () => {
  el('amount').value = ''
  el('amount').focus()
}

/**
 * Enter in `#inv_id` or `#checkout_tel` starts the same search as its button; other keys stop at
 * `&&`. Clicks in the two modals set which field a scan is meant for.
 */
export const creditHandlers: Row[] = [
  ['click', '#call_voucher_pay', 'on_call_voucher_pay_click'],
  ['click', '#search_inv_id', 'search_inv_id'],
  ['keyup', '#inv_id', (_, event) => isEnter(event) && pos.search_inv_id()],
  ['click', '#search_inv_id_tel', 'use_voucher_tel'],
  ['keyup', '#checkout_tel', (_, event) => isEnter(event) && pos.use_voucher_tel()],
  ['click', '#clean_amount', clearAmount],
  ['click', '#voucher_payModal', () => pos.set_scan_target('inv_id')],
  ['click', '.voucher_list', 'on_voucher_list_click'],
  ['click', '#refund_voucher', 'refund_voucher'],
  ['click', '#drop_voucher', 'drop_voucher'],

  ['click', '.sale_voucher_list', 'on_sale_voucher_list_click'],
  ['click', '.voucher_pay', 'on_voucher_pay_click'],
  ['click', '#vchg_voucher_btn', 'on_vchg_voucher_btn_click'],
  ['click', '#voucher_buy_Modal', () => pos.set_scan_target('voucher_add_qrcode')],
  ['click', '#vchg_voucher_qrcode', 'search_voucher'],
  ['click', '#vchg_voucher_tel', 'search_voucher_tel'],
  ['click', '#vchg_voucher_qrcode_mpecr', 'check_voucher_user_qrcode'],
  ['click', '#vchg_voucher_tel_mpecr', 'check_voucher_user_tel'],
  ['click', '#complete_top_up', 'complete_top_up'],
  ['click', '#forget_top_up', 'forget_top_up'],
]
