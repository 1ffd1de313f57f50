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
/** The field that the code falls into, and what that held before. */
let field: Field | undefined
let before = ''
/** What the field with the focus held when it last told of a change. */
let settled = ''
/** The Enter that ended a code is still down. */
let ended = false

function settle({ target }: Event): void {
  if (target === document.activeElement) settled = (target as HTMLInputElement).value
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

function giveBack(field: Field): void {
  field.value = before
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // The browser no longer tells of what staff typed before they scanned. Where the code goes, it takes that one's place.
  const takesCode = [field.id, field.id.replace(/s$/, '')].includes(el('nowinput').value)
  if (before !== settled && !takesCode) field.dispatchEvent(new Event('change', { bubbles: true }))
}

/** The code goes where codes belong, and the field that it fell into gets back what it held before. */
export function take_typed_code(code: string, field?: Field): void {
  if (field) giveBack(field)
  pos.handlePosBarcode(code)
}

function onKeyDown(event: KeyboardEvent): void {
  const slow = event.timeStamp - last > pace
  if (event.key === 'Enter') {
    const scanned = slow ? '' : code
    code = ''
    if (scanned.length < shortest) return
    swallow(event)
    pos.take_typed_code(scanned, field)
    ended = true
    return
  }
  const sign = key(event)
  if (!sign || event.ctrlKey || event.metaKey || event.altKey) return
  if (slow || !code) begin()
  code += sign
  last = event.timeStamp
  // A space would press the button that was tapped last, and Firefox take the rest of the code for its quick search.
  if (!field && ((sign === ' ' && !slow) || event.key === '/' || event.key === "'")) event.preventDefault()
}

function onKeyUp(event: KeyboardEvent): void {
  if (event.key !== 'Enter' || !ended) return
  ended = false
  swallow(event)
}

/**
 * A reader that is connected as a keyboard types each code into whatever has the focus, and ends it with Enter.
 * Its keys are told from a person's by their pace, and no button that was tapped last sees the Enter.
 */
export function watch_wedge_reader(): void {
  if (pos.getplatform() !== 'browser') return
  window.addEventListener('focusin', settle, true)
  window.addEventListener('change', settle, true)
  window.addEventListener('keydown', onKeyDown, true)
  window.addEventListener('keyup', onKeyUp, true)
}
