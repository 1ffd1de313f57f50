export { on_prnt_label_kavo_click, print_kavo_label } from './labels.ts'
export {
  on_kavo_create_click,
  on_kavo_order_info_click,
  on_kavo_receiver_change,
  on_kavo_type_change,
} from './waybill-form.ts'
export {
  kavo_order,
  kavo_order_auto,
  kavo_order_multiple,
  kavo_order1,
  on_kavo_order_btn_click,
} from './waybills.ts'
