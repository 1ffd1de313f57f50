import { frontBox, isWaiting } from './covers.ts'

const typing = 'input, textarea'

let lastWasKey = false

/**
 * Whether staff work with keys just now. If they don't, no field may get the focus by itself: on a tablet that would open
 * the keyboard.
 */
export const byKeys = (): boolean => lastWasKey

let tapping: ReturnType<typeof setTimeout> | undefined

/** What the last tap has begun, until it is done. */
let begun: Promise<void> | undefined

/** Whether this follows a tap, or a key, at once. */
export const followsTap = (): boolean => tapping !== undefined

/** Whether the page has been busy since the last tap with what that was for. */
export const isAwaited = (): boolean => begun !== undefined

/** Tells of work that staff wait for, if they have just tapped for it. */
export async function noteWork(work: Promise<void>): Promise<void> {
  if (!followsTap()) return
  begun = work
  await work
  if (begun === work) begun = undefined
}

function notePress({ isTrusted, target, key }: Event & { key?: string }): void {
  if (!key && !isTrusted) return
  begun = undefined
  // Nobody asks for anything with an arrow or with text.
  if (key && key !== 'Enter' && (key.length > 1 || (target as Element).matches(typing))) return
  clearTimeout(tapping)
  tapping = setTimeout(() => (tapping = undefined), 100)
}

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
  for (const type of ['click', 'press']) document.addEventListener(type, notePress, true)
}
