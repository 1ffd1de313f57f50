import { all } from '../lib/page/page.ts'
import { type Field, type Typed, typed } from '../lib/page/presses.ts'
import { pos } from '../pos.ts'

/** The text of the field with the focus, as its rows last heard of it. */
let reported = ''

/** A field in which staff were typing when a code came, and their text. The browser itself sends no `change` for that now. */
let unfinished: { field: Field; text: string } | undefined

function noteReported({ target }: Event): void {
  if (target !== document.activeElement) return
  reported = (target as HTMLInputElement).value
  unfinished = undefined
}

/** Gives a field back what it held before a code was typed into it. What was selected is still replaced by the next key. */
function restore(field: Field, { before: text, selected }: Typed): void {
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  if (selected) (field as HTMLInputElement).setSelectionRange(...selected)
  // Until it gets the focus anew, WebKit doesn't tell if staff choose what the code had chosen.
  if (field instanceof HTMLSelectElement) {
    field.blur()
    field.focus()
  }
  // What a keypad types is told by the keypad itself.
  if (text !== reported && !(field as HTMLInputElement).readOnly) unfinished = { field, text }
}

/** Reports the text once staff leave the field or press Enter, unless it has changed since. */
function finish({ target }: Event): void {
  if (!unfinished || target !== unfinished.field) return
  const { field, text } = unfinished
  unfinished = undefined
  if (field.value === text) field.dispatchEvent(new Event('change', { bubbles: true }))
}

/** Sends a typed code to the scan target, whatever it was typed into. */
function takeCode(code: Typed): void {
  if (code.field) restore(code.field, code)
  pos.handlePosBarcode(code.text)
}

/**
 * Staff type without a field: they mean the one with the green frame. On a tablet, that would open the keyboard.
 */
function typeIntoTarget(text: string): void {
  const isInUse = (field: HTMLElement) => field.offsetParent && !field.closest('[aria-hidden=true]')
  const field = all<HTMLInputElement>('.select_css').find(isInUse)
  if (!field || matchMedia('(pointer: coarse)').matches) return
  field.focus()
  field.setRangeText(text, 0, field.value.length, 'end')
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/** A reader that is connected as a keyboard types each code into whatever has the focus. */
export function watch_wedge_reader(): void {
  window.addEventListener('focusin', noteReported, true)
  window.addEventListener('change', noteReported, true)
  window.addEventListener('focusout', finish, true)
  window.addEventListener('press', (event) => (event as KeyboardEvent).key === 'Enter' && finish(event), true)
  Object.assign(typed, { code: takeCode, text: typeIntoTarget })
}
