export { on_addtoclass_addon_click } from './add-ons.ts'
export { choose_next, wait_for_choice } from './choices.ts'
export {
  chk_super_option_btn,
  get_super_option,
  on_super_option_addtoclass_click,
  on_super_option_modal_click,
  show_super_option,
} from './options.ts'
export { on_package_add_click, on_package_modal_click, show_packack_item } from './packages.ts'
export { on_item_pt_add_click, on_item_pt_modal_click, show_item_pt, show_redemption_step } from './redemption.ts'
