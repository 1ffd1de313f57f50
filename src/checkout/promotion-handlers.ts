import { modal } from '../lib/modal.ts'
import { all, el } from '../lib/page.ts'
import { pos, type Row } from '../pos.ts'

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
