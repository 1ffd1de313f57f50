export {
  mirror_twin,
  on_swkeyboard_click,
  restore_keyboard_mode,
  warn_of_input_method,
} from '../input/keyboard-mode.ts'
export { cancel_keypad, close_keypad, open_keypad, press_key, type_through_keypad } from '../input/keypad.ts'
export { on_form_control_input_click, release_scan_target, set_scan_target } from '../input/scan-target.ts'
export { drop_stray_taps } from '../input/stray-taps.ts'
export { tap_with_both_hands } from '../input/two-hands.ts'
export { change_clang_active } from '../settings/language.ts'
export { chg_item_col, on_pos_lang_change, on_receipt_qty_change } from '../settings/preferences.ts'
export { on_chgshopnow_click, on_settings_closed, setshopselect, setstaffsale } from '../settings/shop-choice.ts'
export { download_tmp, restore_settings, steps_after_state, upload_tmp } from '../settings/staff-state.ts'
export { on_logout_btn_click, on_reloadpage_click } from '../sign-in/leave.ts'
export { dologinpos, forward_signed_in, init_role } from '../sign-in/login.ts'
export { sell_in_one_tab } from '../sign-in/one-tab.ts'
export { register_push } from '../sign-in/push.ts'
export {
  chk_mytoken,
  gologin,
  guard_page,
  on_div_click,
  replaced_login,
  send_to_lockers,
  show_role,
} from '../sign-in/session.ts'
export { closeFullscreen, openFullscreen, show_fullscreen_buttons } from './full-screen.ts'
export { checkConnection, onOffline, onOnline, watch_network } from './network.ts'
export { getplatform, leave_main_site, remove_idle_controls, setdev, show_cached_tiles } from './platform.ts'
export { show_staff, show_version } from './start-up.ts'
