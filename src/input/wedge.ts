import { el } from '../lib/page/page.ts'
import { pos } from '../pos.ts'

/** Milliseconds between two keys. Nobody types that fast, and a reader is never that slow. */
const pace = 50
const shortest = 4

/** Readers for another keyboard layout lose the shift key, and with it the signs that JSON in a QR code needs. */
const signs: Record<number, string> = { 219: '{', 221: '}', 222: '"', 186: ':', 59: ':', 58: ':', 188: ',' }

const key = (event: KeyboardEvent) => signs[event.keyCode] ?? (event.key.length === 1 ? event.key : '')

type Field = HTMLInputElement | HTMLTextAreaElement

let code = ''
let last = Number.NEGATIVE_INFINITY
/** The field with the focus, which the code is typed into, and its text before the code. */
let field: Field | undefined
let before = ''
/** The text of the field with the focus, as its rows last heard of it. */
let reported = ''
/** The Enter that ended a code is still pressed: its `keyup` has to be swallowed, too. */
let enterIsDown = false

function noteReported({ target }: Event): void {
  if (target === document.activeElement) reported = (target as HTMLInputElement).value
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function begin(): void {
  code = ''
  const focused = document.activeElement
  const isField = focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement
  field = isField ? focused : undefined
  before = field?.value ?? ''
}

function restore(field: Field): void {
  field.value = before
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // After that the browser itself sends no `change` for what staff had typed before they scanned. None is needed if the
  // code belongs into this field, and replaces that text.
  const takesCode = [field.id, field.id.replace(/s$/, '')].includes(el('nowinput').value)
  if (before !== reported && !takesCode) field.dispatchEvent(new Event('change', { bubbles: true }))
}

/** Takes the code out of the field that it was typed into, and sends it to the scan target. */
export function take_typed_code(code: string, field?: Field): void {
  if (field) restore(field)
  pos.handlePosBarcode(code)
}

function onKeyDown(event: KeyboardEvent): void {
  const slow = event.timeStamp - last > pace
  if (event.key === 'Enter') {
    const scanned = slow ? '' : code
    code = ''
    // If a box has opened under the last one, this page was never told that it was released.
    enterIsDown = false
    if (scanned.length < shortest) return
    swallow(event)
    pos.take_typed_code(scanned, field)
    enterIsDown = true
    return
  }
  const sign = key(event)
  if (!sign || event.ctrlKey || event.metaKey || event.altKey) return
  if (slow || !code) begin()
  code += sign
  last = event.timeStamp
  // Outside a field, a space would press the button that was tapped last. The other two open Firefox's quick search, which
  // would take the rest of the code.
  if (!field && ((sign === ' ' && !slow) || event.key === '/' || event.key === "'")) event.preventDefault()
}

function onKeyUp(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || !enterIsDown) return
  enterIsDown = false
  swallow(event)
}

/**
 * A reader that is connected as a keyboard types each code into whatever has the focus, and ends it with Enter. It is
 * told from a person by its speed. Its Enter is swallowed: it would press the button that was tapped last.
 */
export function watch_wedge_reader(): void {
  if (pos.getplatform() !== 'browser') return
  window.addEventListener('focusin', noteReported, true)
  window.addEventListener('change', noteReported, true)
  window.addEventListener('keydown', onKeyDown, true)
  window.addEventListener('keyup', onKeyUp, true)
}
