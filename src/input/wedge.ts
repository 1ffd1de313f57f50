import { isTypedOver, typeOver } from '../lib/page/fields.ts'
import { all } from '../lib/page/page.ts'
import { type Field, type Typed, typed, watchPresses } from '../lib/page/presses.ts'
import { pos } from '../pos.ts'
import { dropText, isUnreported, putBack } from './typing.ts'

/** Remembers a field's text and selection. Gives a function that restores them, in case the keys were a scanned code. */
function note(field: Field): () => void {
  const { value: text, selectionStart: start, selectionEnd: end } = field as HTMLInputElement
  const wasOld = isTypedOver(field as HTMLInputElement)
  const wasUnreported = isUnreported()
  return () => {
    // A letter of the code may have been a shortcut to another field. That field gets its text back as well.
    if (field !== document.activeElement && field.closest('dialog')?.contains(document.activeElement)) {
      dropText()
      field.focus()
    }
    putBack(field, text, wasUnreported)
    if (start != null) (field as HTMLInputElement).setSelectionRange(start, end)
    typeOver(field as HTMLInputElement, wasOld)
    // Until the list gets the focus anew, WebKit sends no `change` if staff choose the entry that the code had chosen.
    if (field instanceof HTMLSelectElement) {
      field.blur()
      field.focus()
    }
  }
}

/** Sends a typed code to the scan target, whatever it was typed into. */
function takeCode({ text, giveBack }: Typed): void {
  giveBack?.()
  pos.handlePosBarcode(text)
}

/** Staff type while no field has the focus: they mean the one with the green frame, or in the open checkout the amount. */
function typeIntoTarget(text: string): void {
  const isInUse = (field: HTMLElement) => field.offsetParent && !field.closest('[aria-hidden=true]')
  const field = [...all<HTMLInputElement>('#payamtinput'), ...all<HTMLInputElement>('.select_css')].find(isInUse)
  if (!field) return
  // What staff type outside a field is dropped if the focus would open a tablet's own keyboard. Scanned codes go to `takeCode`.
  if (field.inputMode !== 'none' && matchMedia('(pointer: coarse)').matches) return
  // A letter must neither replace the amount nor focus its field: the next scanned code would be typed over the amount.
  if (field.id === 'payamtinput' && !/[\d.,]/.test(text)) return
  field.focus()
  field.setRangeText(text, 0, field.value.length, 'end')
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** A barcode reader that is connected as a keyboard types each code into whatever has the focus. */
export function watch_wedge_reader(): void {
  Object.assign(typed, { code: takeCode, text: typeIntoTarget, note })
  watchPresses()
}
