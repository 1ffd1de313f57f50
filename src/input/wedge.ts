import { all, el } from '../lib/page/page.ts'
import { type Field, type Typed, typed } from '../lib/page/presses.ts'
import { pos } from '../pos.ts'

/** The text of the field with the focus, as its rows last heard of it. */
let reported = ''

function noteReported({ target }: Event): void {
  if (target === document.activeElement) reported = (target as HTMLInputElement).value
}

/** Gives a field back what it held before a code was typed into it. */
function restore(field: Field, before: string): void {
  field.value = before
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // After that the browser itself sends no `change` for what staff had typed before they scanned. None is needed if the
  // code belongs into this field, and replaces that text.
  const takesCode = [field.id, field.id.replace(/s$/, '')].includes(el('nowinput').value)
  if (before !== reported && !takesCode) field.dispatchEvent(new Event('change', { bubbles: true }))
}

/** Sends a typed code to the scan target, whatever it was typed into. */
function takeCode({ text, field, before }: Typed): void {
  if (field) restore(field, before)
  pos.handlePosBarcode(text)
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
  Object.assign(typed, { code: takeCode, text: typeIntoTarget })
}
