import { partnerOf, selectText } from '../lib/page/fields.ts'
import { all, el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'

/** Whether this page stores the chosen keyboard mode for the next start. */
let remembers = true

/** Staff type with the device's own keyboard, or else with the keypads on the screen. */
function useDeviceKeyboard(device: boolean): void {
  el('keyboardshowhide').value = device ? '1' : '0'
  // Stores the opposite of the field, because the devices in shops already do.
  if (remembers) store.set('keyboardshowhide', device ? '0' : '1')
  document.body.classList.toggle('device-keyboard', device)
  for (const twin of all<HTMLInputElement>('.hadkeyboard')) twin.value = partnerOf(twin).value
}

export const on_swkeyboard_click = (): void => useDeviceKeyboard(el('keyboardshowhide').value === '0')

/**
 * Starts in the stored keyboard mode; on a new device, in the one that suits its platform. Pages other than the till store no
 * choice, so that the till keeps its own.
 */
export function restore_keyboard_mode(isTill = true): void {
  remembers = isTill
  const stored = store.get('keyboardshowhide')
  useDeviceKeyboard(stored ? stored === '0' : pos.getplatform() === 'browser')
}

/**
 * Gives an amount the focus, so that staff can type another one. After a tap, this would open the on-screen keypad over the
 * buttons, so staff who use it tap the field themselves.
 */
export function beginTyping(id: string, event?: Event): void {
  const byKey = (event as UIEvent | undefined)?.detail === 0
  if (!byKey && el('keyboardshowhide').value !== '1') return
  el(id).focus()
  // On some tablets the field still had the focus, so `focus()` has selected nothing.
  selectText(el(id))
}

/** Copies what is typed with the device's own keyboard into the keypad field, which nearly all other code reads. */
function mirror_twin(twin: HTMLInputElement): void {
  partnerOf(twin).value = twin.value
}

/** An input method garbles the codes that a barcode reader types. */
function warn_of_input_method(): void {
  toast.info(t('中文輸入法設置中!', 'Chinese input method is being set!'))
}

export const keyboardModeRows: Row[] = [
  ['click', '#swkeyboard', on_swkeyboard_click],
  ['input', '.hadkeyboard', mirror_twin],
  ['compositionstart', 'input', warn_of_input_method],
]
