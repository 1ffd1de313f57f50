import { partnerOf } from '../lib/page/fields.ts'
import { all, el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'

/** Whether a choice on this page is stored for the next start. */
let remembers = true

/** Staff type with the device's own keyboard, or else with the keypads on the screen. */
function useDeviceKeyboard(device: boolean): void {
  el('keyboardshowhide').value = device ? '1' : '0'
  // The store holds the opposite of the field: the devices in use have it so.
  if (remembers) store.set('keyboardshowhide', device ? '0' : '1')
  document.body.classList.toggle('device-keyboard', device)
  for (const twin of all<HTMLInputElement>('.hadkeyboard')) twin.value = partnerOf(twin).value
}

export const on_swkeyboard_click = (): void => useDeviceKeyboard(el('keyboardshowhide').value === '0')

/**
 * Starts in the mode that was stored last; on a new device, in the one that suits its platform. On another page than the
 * till's, a choice isn't stored: the till on the same device keeps its own.
 */
export function restore_keyboard_mode(isTill = true): void {
  remembers = isTill
  const stored = store.get('keyboardshowhide')
  useDeviceKeyboard(stored ? stored === '0' : pos.getplatform() === 'browser')
}

/**
 * Gives an amount the focus, so that staff can type another one. Not after a tap if they use the on-screen keypad: it would open
 * over the next button.
 */
export function beginTyping(id: string, event?: Event): void {
  const byKey = (event as UIEvent | undefined)?.detail === 0
  if (!byKey && el('keyboardshowhide').value !== '1') return
  el(id).focus()
  // On some tablets, the field has kept the focus from the last amount.
  el(id).select()
}

/** Everything reads the keypad field of a pair, so what is typed into its twin goes there at once. */
function mirror_twin(twin: HTMLInputElement): void {
  partnerOf(twin).value = twin.value
}

/** An input method garbles what a reader types. */
function warn_of_input_method(): void {
  toast.info(t('中文輸入法設置中!', 'Chinese input method is being set!'))
}

export const keyboardModeRows: Row[] = [
  ['click', '#swkeyboard', on_swkeyboard_click],
  ['input', '.hadkeyboard', mirror_twin],
  ['compositionstart', 'input', warn_of_input_method],
]
