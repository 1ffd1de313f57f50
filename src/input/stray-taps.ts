import { hasJustMoved, noteMove, timeToNotice } from '../lib/page/moved.ts'

/** Pixels between two taps at one place. */
const nearby = 24

let last = { control: null as Element | null, x: 0, y: 0, at: Number.NEGATIVE_INFINITY }

/** The whole keypad counts as one: its keys are drawn anew. */
const controlOf = (target: Element | null) => target?.closest('#keypad, button, a, label') ?? target
const rowOf = (control: Element) => JSON.stringify(control.closest('li')?.dataset)

/** What was tapped last is still there. Some lists are drawn anew with each tap. */
const isThere = ({ control, x, y }: typeof last, tapped: Element): boolean =>
  control?.isConnected
    ? controlOf(document.elementFromPoint(x, y)) === control
    : !!control?.isEqualNode(tapped) && rowOf(control) === rowOf(tapped)

function drop(event: MouseEvent): void {
  const { detail, clientX: x, clientY: y, timeStamp: at } = event
  // Keys and other operations count no clicks. Who uses a mouse looks where it points.
  if (!detail || (event as PointerEvent).pointerType === 'mouse') return
  const control = controlOf(event.target as Element)!
  const isAgain = at - last.at < timeToNotice && Math.hypot(x - last.x, y - last.y) < nearby
  const isStray = isAgain && control !== last.control && !isThere(last, control)
  if (isStray || hasJustMoved(control, at)) {
    event.preventDefault()
    event.stopImmediatePropagation()
  } else last = { control, x, y, at }
}

/**
 * Whoever taps twice, or goes on tapping out of impatience, means what lay there at first. What has come there since
 * gets none of it: below a dialog or an order that is done lie products, and below a removed line the next one.
 */
export function drop_stray_taps(): void {
  window.addEventListener('click', drop, true)
  // On a phone they lie at the top, and move everything else.
  const notices = document.querySelector<HTMLElement>('.notices')!
  let height = 0
  const heights = new ResizeObserver(() => {
    if (notices.offsetTop === 0 && notices.offsetHeight !== height) noteMove('.tiles, .line')
    height = notices.offsetHeight
  })
  heights.observe(notices)
}
