import { el } from '../lib/page.ts'
import { pos } from '../pos.ts'

/** Milliseconds between two keys. Nobody types that fast, and a reader is never that slow. */
const pace = 50
const shortest = 4

/** Readers for another keyboard layout lose the shift key, and with it the signs that JSON in a QR code needs. */
const signs: Record<number, string> = { 219: '{', 221: '}', 222: '"', 186: ':', 58: ':', 188: ',' }

const key = (event: KeyboardEvent) => signs[event.keyCode] ?? (event.key.length === 1 ? event.key : '')

/**
 * A reader that is connected as a keyboard types each code into whatever has the focus, and ends it with Enter.
 * Its keys are told from a person's by their pace. The code then goes where codes belong, the field gets back what
 * it held before, and neither it nor a focused button sees the Enter.
 */
export function watch_wedge_reader(): void {
  if (pos.getplatform() !== 'browser') return
  let code = ''
  let last = Number.NEGATIVE_INFINITY
  let field: HTMLInputElement | HTMLTextAreaElement | undefined
  let before = ''
  let ended = false
  /** What the field with the focus held when it last told of a change. */
  let settled = ''

  const settle = ({ target }: Event) => {
    if (target === document.activeElement) settled = (target as HTMLInputElement).value
  }
  window.addEventListener('focusin', settle, true)
  window.addEventListener('change', settle, true)

  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  window.addEventListener(
    'keydown',
    (event) => {
      const slow = event.timeStamp - last > pace
      if (event.key === 'Enter') {
        const scanned = slow ? '' : code
        code = ''
        if (scanned.length < shortest) return
        swallow(event)
        ended = true
        if (field) {
          field.value = before
          field.dispatchEvent(new Event('input', { bubbles: true }))
          // The browser no longer tells of what staff typed before they scanned. Where the code goes, it takes that one's place.
          const takesCode = [field.id, field.id.replace(/s$/, '')].includes(el('nowinput').value)
          if (before !== settled && !takesCode) field.dispatchEvent(new Event('change', { bubbles: true }))
        }
        pos.handlePosBarcode(scanned)
        return
      }
      const sign = key(event)
      if (!sign || event.ctrlKey || event.metaKey || event.altKey) return
      if (slow || !code) {
        code = ''
        const focused = document.activeElement
        const isField = focused instanceof HTMLInputElement || focused instanceof HTMLTextAreaElement
        field = isField ? focused : undefined
        before = field?.value ?? ''
      }
      code += sign
      last = event.timeStamp
      // A space would press the button that was tapped last.
      if (sign === ' ' && !slow && !field) event.preventDefault()
    },
    true,
  )
  window.addEventListener(
    'keyup',
    (event) => {
      if (event.key !== 'Enter' || !ended) return
      ended = false
      swallow(event)
    },
    true,
  )
}
