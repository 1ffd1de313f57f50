export { add_order_product, on_add_order_product_addtocart_click, on_add_order_product_click } from './buy-again.ts'
export {
  on_cancel_return_product_click,
  on_return_product_click,
  on_select_return_product_checkbox_click,
  other_fee_text,
  return_product_add,
} from './returns.ts'
