import { noteMove } from '../lib/page/moved.ts'
import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'

/** The row to which a product was added last. Empty once staff have touched the cart. */
let newest = ''

/** How far the lines are scrolled. Where they have little room, the whole cart scrolls, too. */
const scrolled = () => el('cart_area').scrollTop + el('pos').scrollTop

function bringIntoSight(id: string, block: ScrollLogicalPosition = 'nearest'): void {
  const before = scrolled()
  document.getElementById(id)?.scrollIntoView({ block })
  if (scrolled() !== before) noteMove('.line')
}

const show = () => bringIntoSight(newest)

/** Whether staff are in the member field. Once a member has joined, it is hidden, but may have the focus a little longer. */
const isFieldInUse = () => !!document.querySelector<HTMLElement>('#member_row input:focus')?.offsetParent

/**
 * Rows get their real height only when they come into sight, and the sums below the cart grow: the row would move away.
 * The device's keyboard takes room, too, but must leave the field in sight that staff type into.
 */
const heights = new ResizeObserver(() => isFieldInUse() || show())

/** Keeps a row in sight while the cart settles around it. */
export function follow(row: string): void {
  newest = row
  for (const id of ['cart_area', 'cartarea']) heights.observe(el(id))
  // In the next frame, the browser works out the layout anyway.
  requestAnimationFrame(show)
}

const stop_following = (): void => {
  newest = ''
}

/** Brings another part of the cart into sight, which no longer follows its newest line. */
export function turnTo(id: string): void {
  stop_following()
  bringIntoSight(id, 'center')
}

export const newestLineRows: Row[] = [['pointerdown wheel', '#cart_area', stop_following]]
