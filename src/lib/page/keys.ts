import { isWaiting } from './covers.ts'
import { type Html, put } from './html.ts'
import { all } from './page.ts'

const typing = 'input, textarea'

let isLast = false

/** Whether staff did the last thing with a key. After a tap, a field that gets the focus would bring a keyboard up. */
export const byKeys = (): boolean => isLast

/**
 * Who waits keeps the focus, as a reader may be typing into the field. But nothing else can be done meanwhile: keys and
 * reading aids would press what no finger reaches.
 */
function hold(event: Event): void {
  const { target, key } = event as KeyboardEvent & { target: Element }
  const isText = key && target.matches(typing) && !['Enter', 'Tab', 'Escape'].includes(key)
  if (isText || target.closest('#keypad') || !isWaiting()) return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** Draws a part of the page anew. Whoever has pressed a key on a control there goes on from the one in its place. */
export function putInPlace(part: Element, markup: Html): void {
  const controls = () => all('button, input, select', part)
  const at = controls().indexOf(document.activeElement as HTMLElement)
  put(part, markup)
  if (byKeys()) controls()[at]?.focus()
}

export function watchKeys(): void {
  const tell = ({ type }: Event) => {
    isLast = type === 'keydown'
  }
  for (const type of ['keydown', 'pointerdown']) document.addEventListener(type, tell, true)
  document.addEventListener('keydown', hold, true)
  // The screen clicks by itself too: for a scanned code, and for keys of its own.
  document.addEventListener('click', (event) => event.isTrusted && hold(event), true)
}
