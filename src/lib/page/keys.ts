import { frontBox, isWaiting } from './covers.ts'

const typing = 'input, textarea'

let lastWasKey = false

/**
 * Whether staff work with keys just now. If they don't, a panel that opens gives no field the focus: on a tablet that would
 * open the keyboard.
 */
export const byKeys = (): boolean => lastWasKey

/**
 * While the page waits, a cover stops all taps. This stops keys and screen readers as well. Text still goes into its field,
 * since it may be a barcode that is being scanned. A message box in front can always be answered: the page may be waiting
 * for that answer.
 */
function blockWhileWaiting(event: Event): void {
  const { target, key } = event as KeyboardEvent & { target: Element }
  const isText = key && target.matches(typing) && !['Enter', 'Tab', 'Escape'].includes(key)
  if (isText || target.closest('#keypad') || frontBox() || !isWaiting()) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

export function watchKeys(): void {
  const tell = ({ type }: Event) => {
    lastWasKey = type === 'keydown'
  }
  for (const type of ['keydown', 'pointerdown']) document.addEventListener(type, tell, true)
  for (const type of ['keydown', 'press']) document.addEventListener(type, blockWhileWaiting, true)
  // Our own code may click while the page waits: for a scanned code, for example.
  document.addEventListener('click', (event) => event.isTrusted && blockWhileWaiting(event), true)
}
