export { closeFullscreen, openFullscreen, show_fullscreen_buttons } from './full-screen.ts'
export { mirror_twin, on_swkeyboard_click, restore_keyboard_mode, warn_of_input_method } from './keyboard-mode.ts'
export { cancel_keypad, close_keypad, open_keypad, press_key, type_through_keypad } from './keypad.ts'
export { change_clang_active } from './language.ts'
export { on_logout_btn_click, on_reloadpage_click } from './leave.ts'
export { dologinpos, forward_signed_in, init_role } from './login.ts'
export { checkConnection, onOffline, onOnline, watch_network } from './network.ts'
export { sell_in_one_tab } from './one-tab.ts'
export { getplatform, leave_main_site, remove_idle_controls, setdev, show_cached_tiles } from './platform.ts'
export { chg_item_col, on_pos_lang_change, on_receipt_qty_change } from './preferences.ts'
export { register_push } from './push.ts'
export { on_form_control_input_click, release_scan_target, set_scan_target } from './scan-target.ts'
export {
  chk_mytoken,
  gologin,
  guard_page,
  on_div_click,
  replaced_login,
  send_to_lockers,
  show_role,
} from './session.ts'
export { on_chgshopnow_click, on_settings_closed, setshopselect, setstaffsale } from './shop-choice.ts'
export { download_tmp, restore_settings, steps_after_state, upload_tmp } from './staff-state.ts'
export { show_staff, show_version } from './start-up.ts'
export { drop_stray_taps } from './stray-taps.ts'
export { tap_with_both_hands } from './two-hands.ts'
