import { pos, type Row } from '../pos.ts'

/** Products that ask something before they go into the cart. */
export const choiceHandlers: Row[] = [
  ['click', '.super_option_modal', ({ dataset }) => pos.show_super_option(dataset.item_id!, dataset.stock_id!)],
  ['click', '.super_option_list_btn', 'get_super_option'],
  ['click', '.super_option_addtoclass', 'on_super_option_addtoclass_click'],

  ['click', '.package_modal', ({ dataset }) => pos.show_packack_item(dataset.item_id!, dataset.stock_id!)],
  ['click', '#package_add', 'on_package_add_click'],

  ['click', '.item_pt_modal', 'on_item_pt_modal_click'],
  ['input', '#slider2', 'show_redemption_step'],
  ['click', '#item_pt_add', 'on_item_pt_add_click'],

  ['click', '.addtoclass_addon', 'on_addtoclass_addon_click'],
]
