import { keepKeysInDialog, modal } from '../lib/modal.ts'
import { el } from '../lib/page.ts'
import { openTab, panels } from '../lib/panels.ts'
import { store } from '../lib/store.ts'
import { isEnter, pos, type Row } from '../pos.ts'
import { full, numeric } from './keypad-layouts.ts'

export const loginHandlers: Row[] = [
  ['keyup', '#email, #password', (_, event) => isEnter(event) && pos.dologinpos()],
  ['click', '#login_btn', 'dologinpos'],
]

/** What the markup alone says: which dialog, panel or tab a control opens. */
const navigationHandlers: Row[] = [
  ['click', '[data-dialog]', ({ dataset }) => modal.toggle(dataset.dialog!)],
  ['click', '[data-close]', (button) => modal.close(button.closest('dialog')!.id)],
  ['keydown', 'body', (_, event) => keepKeysInDialog(event as KeyboardEvent)],
  ['click', '[data-navigation-target]', ({ dataset }) => panels.open(dataset.navigationTarget!)],
  ['click', '[data-tab]', openTab],
  ['click', '[data-menu]', () => document.body.classList.toggle('show-menu')],
  ['click', '.rail, .stage, .to-cart', () => document.body.classList.remove('show-menu')],
]

const keypadFields = `${numeric}, ${full}`

export const shellHandlers: Row[] = [
  ...navigationHandlers,
  ['click', 'body', 'on_div_click'],
  ['click', 'input.form-control', 'on_form_control_input_click'],
  ['closed', 'dialog', 'release_scan_target'],
  ['click', '#swkeyboard', 'on_swkeyboard_click'],
  ['input', '.hadkeyboard', 'mirror_twin'],
  ['compositionstart', 'input', 'warn_of_input_method'],
  ['focusin click', keypadFields, 'open_keypad'],
  ['focusout', keypadFields, 'close_keypad'],
  ['keydown', keypadFields, 'type_through_keypad'],
  ['pointerdown', '[data-close]', 'cancel_keypad'],
  ['mousedown', '#keypad', (_, event) => event.preventDefault()],
  ['click', '#keypad button', 'press_key'],
  // A key isn't a tap that asks after the login.
  ['click', '#keypad', (_, event) => event.stopPropagation()],
  ['click', '.requestfullscreen', 'openFullscreen'],
  ['click', '.exitfullscreen', 'closeFullscreen'],
  ['fullscreenchange webkitfullscreenchange', 'html', 'show_fullscreen_buttons'],
  ['click', '#reloadpage', 'on_reloadpage_click'],
  ['click', '#sell_here', () => location.reload()],
  ['click', '#logout_btn', 'on_logout_btn_click'],

  ['change', '#drawer_id', () => el('setshopname').value === store.get('shop_id') && pos.upload_tmp()],
  ['change', '#setshopname', ({ value }) => pos.get_drawer(value)],
  ['click', '#chgshopnow', 'on_chgshopnow_click'],
  ['closed', '#settingModal', 'on_settings_closed'],
  ['change', '#staff_id', ({ value }) => store.set('set_staff_id', value)],
  ['change', '#pos_lang', 'on_pos_lang_change'],
  ['change', '#receipt_qty', 'on_receipt_qty_change'],
  ['click', '#upload_print_qty', 'upload_tmp'],
  ['change', '#sync_stock, #item_col, #discard_floor, #tmp_cart_auto_clean', 'upload_tmp'],
  ['change', '#discard_floor', () => pos.updateAmount()],
]
