export { wait_for_choice } from './choices.ts'
export {
  on_super_option_modal_click,
  show_super_option,
} from './options.ts'
export { on_package_modal_click, show_packack_item } from './packages.ts'
