import { all } from '../lib/page/page.ts'
import { type Field, type Typed, typed, watchPresses } from '../lib/page/presses.ts'
import { pos } from '../pos.ts'
import { dropText, isUnreported, putBack } from './typing.ts'

/** Gives a field back what it held before a code was typed into it, with the same part selected. */
function note(field: Field): () => void {
  const { value: text, selectionStart: start, selectionEnd: end } = field as HTMLInputElement
  const wasUnreported = isUnreported()
  return () => {
    // A letter may have led to another field of the dialog. That gets its text back, too.
    if (field !== document.activeElement && field.closest('dialog')?.contains(document.activeElement)) {
      dropText()
      field.focus()
    }
    putBack(field, text, wasUnreported)
    if (start != null) (field as HTMLInputElement).setSelectionRange(start, end)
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
  // On a tablet, its keyboard would open.
  if (field.inputMode !== 'none' && matchMedia('(pointer: coarse)').matches) return
  // A letter would replace the amount. It mustn't move the focus there either, or the next code would be typed over it.
  if (field.id === 'payamtinput' && !/[\d.,]/.test(text)) return
  field.focus()
  field.setRangeText(text, 0, field.value.length, 'end')
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** A reader that is connected as a keyboard types each code into whatever has the focus. */
export function watch_wedge_reader(): void {
  Object.assign(typed, { code: takeCode, text: typeIntoTarget, note })
  watchPresses()
}
