/*
 * Connects the events of the discount and coupon controls to the operations of `pos`. Each row
 * gives an event, a selector, and either a name or a function that gets the element. The functions
 * read the field's value or the element's data, and the ones for coupon codes do nothing while the
 * field is empty.
 */
import { all, el } from '../lib/page.ts'
import { pos, type Row } from '../pos.ts'

/** Goes on in the open tab's field, which takes the next code if it is the coupons'. */
const enterTab = () => {
  // `offsetParent` is null for fields that aren't rendered, so this finds the first one in the tab
  // that is shown. With none, nothing is focused.
  const field = all<HTMLInputElement>('#newGroup input').find(({ offsetParent }) => offsetParent)
  if (!field) return
  field.focus()
  field.select()
  pos.on_form_control_input_click(field)
}

export const promotionHandlers: Row[] = [
  ['change', '#discount_p, #discount_c', 'on_discount_change'],
  ['click', '#discount_ok', 'give_discount'],
  ['pointerdown', '.discountsel', 'cancel_keypad'],
  ['click', '[data-dialog=newGroup], .discountsel', enterTab],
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
