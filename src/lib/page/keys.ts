import { frontBox, isWaiting } from './covers.ts'

const typing = 'input, textarea'

let lastWasKey = false

/**
 * Whether staff work with keys just now. If they don't, no field may get the focus by itself: on a tablet that would open
 * the keyboard.
 */
export const byKeys = (): boolean => lastWasKey

/**
 * While the page waits, a cover stops all taps. This stops keys and screen readers, which would still press the buttons
 * below. Text goes on into its field, since a reader may be typing a code there. A box in front can always be answered: the
 * page may be waiting for just that, and nothing else can be reached under it.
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
