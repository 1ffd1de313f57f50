/*
 * Ties events in the cart and the list of held carts to actions. A row gives the events, a
 * selector, and either the name of an action that `index.ts` exports or a function, for when
 * something has to be worked out first. Buttons inside a line pass `lineAround(button)`, the
 * line's key, so that the action knows which line is meant.
 */
import { isEnter, pos, type Row } from '../pos.ts'
import { lineAround } from './cart.ts'

/**
 * Clicking the quantity field empties it for typing, and leaving it blank puts its placeholder
 * back. Both values are set by script, which fires no `change`, so neither counts as a new
 * quantity.
 */
const lineHandlers: Row[] = [
  ['click', '.line button.name', 'on_cartitem_click'],
  ['click', '.qremove_item', (button) => pos.removecart(lineAround(button))],
  ['click', '.chgitemtype', (button) => pos.change_sale_type(lineAround(button))],
  ['click', '.qty_plus', (button) => pos.step_quantity(lineAround(button), 1)],
  ['click', '.qty_minus', (button) => pos.step_quantity(lineAround(button), -1)],
  ['click', '#cartitem_qty', (field) => (field.value = '')],
  ['change', '#cartitem_qty', 'on_cartitem_qty_change'],
  ['focusout', '#cartitem_qty', (field) => (field.value ||= field.placeholder)],

  ['click', '.pqcartitem', 'on_pqcartitem_click'],
  ['click', '#chgcartqtybtn', 'on_chgcartqtybtn_click'],
  ['change', '#cnewqty', 'on_chgcartqtybtn_click'],
  ['keyup', '#cnewqty, #cnewqtys', (_, event) => isEnter(event) && pos.on_chgcartqtybtn_click()],

  ['click', '#cartitem_price', 'on_cartitem_price_click'],
  ['click', '#chgpricebtn', 'on_chgpricebtn_click'],
  ['change', '#cnewprice', 'on_chgpricebtn_click'],
  ['keyup', '#cnewprice, #cnewprices', (_, event) => isEnter(event) && pos.on_chgpricebtn_click()],
  ['click', '.reset_product_price', (button) => pos.reset_product_price(lineAround(button))],

  ['click', '#edit_arr_date', 'ask_remark'],
  ['click', '#arrive_remark_save', 'apply_remark'],
]

const heldHandlers: Row[] = [
  ['click', '#savecart_btn', 'show_held_carts'],
  ['click', '.opensetcart', 'on_opensetcart_click'],
  ['click', '.delcartlist', 'on_delcartlist_click'],
  ['click', '#cleanbookmark', 'on_cleanbookmark_click'],
]

/**
 * The row with `pointerdown wheel` covers two events at once.
 */
export const cartHandlers: Row[] = [
  ['click', '.addtoclass', ({ id }) => pos.addtocart(id)],
  ['click', '#cleancart', 'on_cleancart_click'],
  ['click', '#save_cart', 'on_save_cart_click'],
  ['pointerdown wheel', '#cart_area', 'stop_following'],
  ...lineHandlers,
  ...heldHandlers,
]
