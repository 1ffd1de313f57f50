import type { Row } from '../pos.ts'

/** Products that ask something before they go into the cart. */
export const choiceHandlers: Row[] = [
  ['click', '.super_option_modal', 'on_super_option_modal_click'],
  ['click', '.super_option_list_btn', 'get_super_option'],
  ['click', '.super_option_addtoclass', 'on_super_option_addtoclass_click'],

  ['click', '.package_modal', 'on_package_modal_click'],
  ['click', '#package_add', 'on_package_add_click'],

  ['click', '.item_pt_modal', 'on_item_pt_modal_click'],
  ['input', '#slider2', 'show_redemption_step'],
  ['click', '#item_pt_add', 'on_item_pt_add_click'],

  ['click', '.addtoclass_addon', 'on_addtoclass_addon_click'],
]
