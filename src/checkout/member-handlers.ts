import { modal } from '../lib/modal.ts'
import { all, el, setText } from '../lib/page.ts'
import { isEnter, pos, type Row } from '../pos.ts'
import { clear_member_search } from './member-search.ts'

const search = () => {
  const text = el('member_search').value.trim()
  if (text) pos.member_search(text)
}

/** The phone to call when the goods are ready; an empty one takes it back. */
const keepPickupPhone = () => {
  setText('#setshiptel', el('shiptelval').value)
  modal.close('shiptelarea')
}

export const memberHandlers: Row[] = [
  ['click', '#lv_name, #detach_member', 'on_lv_name_click'],
  ['change', '#inputmyid', ({ value }) => value && pos.addmyidfn(value)],
  ['keyup', '#inputmyids', ({ value }, event) => isEnter(event) && value && pos.addmyidfn(value)],
  ['click', '#member_search_ok', () => pos.addmyidfn(el('inputmyid').value)],
  ['change', '#member_search, #member_searchs', search],
  ['click', '#member_search_btn', search],
  ['click', '#member_close', clear_member_search],
  ['click', '.select_member', 'on_select_member_click'],
  ['click', '#checkorder :is(a, button)', () => modal.close('member_menu')],
  ['click', '.pt_auto_save_add', ({ dataset }) => pos.ask_points_plan(dataset.user_id!, 1)],
  ['click', '.pt_auto_save_cancel', ({ dataset }) => pos.ask_points_plan(dataset.user_id!, 0)],
  ['click', '#conn_tel', 'conn_tel'],
  ['click', '#add_member_btn', 'add_member'],
  ['click', '#chgshiptelbtn', keepPickupPhone],
  ['keyup', '#shiptelvals', (_, event) => isEnter(event) && keepPickupPhone()],
]

/** Goes on in the tab's field, which thereby takes the next code: a coupon can be scanned at once. */
const enterTab = ({ dataset }: HTMLElement) => {
  const field = all(`#${dataset.tab} input`).find(({ offsetParent }) => offsetParent)
  field?.focus()
  field?.click()
}

export const promotionHandlers: Row[] = [
  ['change', '#discount_p', 'on_discount_p_change'],
  ['change', '#discount_c', 'on_discount_c_change'],
  ['click', '#discount_ok', () => modal.close('newGroup')],
  ['closed', '#newGroup', () => pos.set_scan_target('search_input')],
  ['click', '.discountsel', enterTab],
  ['click', '.use_lv_off', 'on_use_lv_off_click'],
  ['change', '#discount_coupon, #discount_coupons', ({ value }) => value && pos.get_coupon(value)],
  ['click', '#coupon_inputbtn', () => el('discount_coupon').value && pos.get_coupon(el('discount_coupon').value)],
  ['click', '.coupon_list', ({ dataset }) => pos.get_coupon_list(dataset.user_id!)],
  ['click', '.use_coupon', 'on_use_coupon_click'],
  ['click', '.remove_coupon', 'on_remove_coupon_click'],
  ['click', '.change_coupon_type', ({ dataset }) => pos.get_coupon_info(dataset.coupon_id!)],
  ['click', '#coupon_over_type_btn', ({ dataset }) => pos.save_coupon_info(dataset.coupon_id!)],
  ['click', '.change_discount_product', ({ dataset }) => pos.get_discount_product(dataset.parents_id!)],
  ['click', '.gift_step', 'on_gift_step_click'],
  ['input', '.discount_product_qty', 'check_discount_product'],
  ['click', '#change_discount_product', 'change_discount_product'],
]
