import { hasJustMoved, hasMovedSince, isOutdated, noteMove, timeToNotice } from '../lib/page/moved.ts'

/** Pixels between two taps at one place. */
const nearby = 24

let last = { control: null as Element | null, row: '', x: 0, y: 0, at: Number.NEGATIVE_INFINITY }

/** What moves when a notice comes or goes above it. The buttons at the foot stay where they are. */
const belowNotices = ['.panel', '.drawer', '.cart', '#tolvane_Blist']
  .map((room) => `${room} > :not(footer):not(.cart-foot)`)
  .join()

/** When the last finger or mouse button went down. */
let pressed = 0

/** The whole keypad counts as one control, since some of its keys draw all keys anew. */
const controlOf = (target: Element | null) => target?.closest('#keypad, button, a, label') ?? target
const rowOf = (control: Element) => JSON.stringify(control.closest('li')?.dataset)

/**
 * Whether the control that was tapped last is still where it was. Some lists are drawn anew with each tap: there, an equal
 * control in the same row will do. An equal "OK" won't, since it may answer another question.
 */
const isThere = ({ control, row, x, y }: typeof last, tapped: Element): boolean =>
  control?.isConnected
    ? controlOf(document.elementFromPoint(x, y)) === control
    : !!control?.isEqualNode(tapped) && row === rowOf(tapped) && !control.closest('.modal-overlay')

function drop(event: MouseEvent): void {
  const { detail, clientX: x, clientY: y, timeStamp: at } = event
  // `detail` is 0 where a key or a script has made the click.
  if (!detail) return
  const control = controlOf(event.target as Element)!
  // Mouse clicks are well aimed, except for the second half of a double click.
  const byMouse = (event as PointerEvent).pointerType === 'mouse'
  const isNear = byMouse ? detail > 1 : Math.hypot(x - last.x, y - last.y) < nearby
  const isAgain = isNear && at - last.at < timeToNotice
  const isStray = isAgain && control !== last.control && !isThere(last, control)
  // With a mouse, something else may lie there by the time the button is let go.
  const isMoved = byMouse ? hasMovedSince(control, pressed) : hasJustMoved(control, at)
  if (isStray || isOutdated(control) || isMoved) {
    event.preventDefault()
    event.stopImmediatePropagation()
  } else last = { control, row: rowOf(control), x, y, at }
}

/**
 * Drops taps that are meant for something that is gone. A double tap means what lay there at first: when the first tap
 * closes a dialog or removes a line, the second one would sell the product below, or remove the next line as well.
 */
export function drop_stray_taps(): void {
  window.addEventListener('click', drop, true)
  window.addEventListener('pointerdown', ({ timeStamp }) => (pressed = timeStamp), true)
  // On a phone, and on the page of the parcel lockers, notices come at the top and push everything else down.
  const notices = document.querySelector<HTMLElement>('.notices')!
  let height = 0
  const heights = new ResizeObserver(() => {
    if (notices.offsetTop === 0 && notices.offsetHeight !== height) noteMove(belowNotices)
    height = notices.offsetHeight
  })
  heights.observe(notices)
}
