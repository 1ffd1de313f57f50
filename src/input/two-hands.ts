/** In pixels and milliseconds: a finger that moves further scrolls, and one that stays longer only rests there. */
const [still, short] = [12, 500]

const fingers = new Map<number, { x: number; y: number; at: number }>()
/** Whether another finger was still down when the last one came. */
let several = false

function down({ touches, changedTouches, timeStamp: at }: TouchEvent): void {
  if (touches.length === changedTouches.length) fingers.clear()
  several = touches.length > 1
  for (const { identifier, clientX: x, clientY: y } of changedTouches) fingers.set(identifier, { x, y, at })
}

const hasMoved = ({ identifier, clientX, clientY }: Touch): boolean => {
  const { x, y } = fingers.get(identifier) ?? { x: Number.NaN, y: 0 }
  return !(Math.hypot(clientX - x, clientY - y) < still)
}

function up(event: TouchEvent): void {
  if (!several || !event.cancelable || [...event.touches, ...event.changedTouches].some(hasMoved)) return
  event.preventDefault()
  for (const { identifier, clientX, clientY } of event.changedTouches) {
    if (event.timeStamp - fingers.get(identifier)!.at > short) continue
    const init = { bubbles: true, cancelable: true, composed: true, detail: 1, clientX, clientY }
    const tapped = document.elementFromPoint(clientX, clientY)
    if (!tapped?.closest(':disabled, input, select, textarea')) tapped?.dispatchEvent(new MouseEvent('click', init))
  }
}

/**
 * Staff who tap with both hands put one finger down before the other is up. The browser takes that for a gesture, and
 * both taps would be lost.
 */
export function tap_with_both_hands(): void {
  window.addEventListener('touchstart', down, { passive: true })
  window.addEventListener('touchend', up, { passive: false })
}
