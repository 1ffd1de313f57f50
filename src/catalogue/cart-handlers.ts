import { isEnter, pos, type Row } from '../pos.ts'
import { lineAround } from './cart.ts'

const lineHandlers: Row[] = [
  ['click', '.line button.name', 'open_line'],
  ['click', '.qremove_item', (button) => pos.removecart(lineAround(button))],
  ['click', '.chgitemtype', (button) => pos.change_sale_type(lineAround(button))],
  ['click', '.qty_plus', (button) => pos.step_quantity(lineAround(button), 1)],
  ['click', '.qty_minus', (button) => pos.step_quantity(lineAround(button), -1)],
  ['click', '#cartitem_qty', (field) => (field.value = '')],
  ['change', '#cartitem_qty', 'apply_panel_quantity'],

  ['click', '.pqcartitem', 'ask_quantity'],
  ['click', '#chgcartqtybtn', 'apply_quantity'],
  ['change', '#cnewqty', 'apply_quantity'],
  ['keyup', '#cnewqty, #cnewqtys', (_, event) => isEnter(event) && pos.apply_quantity()],

  ['click', '#cartitem_price', 'ask_price'],
  ['click', '#chgpricebtn', 'apply_price'],
  ['change', '#cnewprice', 'apply_price'],
  ['keyup', '#cnewprice, #cnewprices', (_, event) => isEnter(event) && pos.apply_price()],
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

export const cartHandlers: Row[] = [
  ['click', '.addtoclass', ({ id }) => pos.addtocart(id)],
  ['click', '#cleancart', 'on_cleancart_click'],
  ['click', '#save_cart', 'on_save_cart_click'],
  ...lineHandlers,
  ...heldHandlers,
]
