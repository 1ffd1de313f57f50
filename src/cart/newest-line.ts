import { noteMove } from '../lib/page/moved.ts'
import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'

/** The row to which a product was added last, or the change for the customer. Empty once staff have touched the cart. */
let newest = ''

/** How far the lines are scrolled. Where they have little room, the whole cart scrolls, too. */
const scrolled = () => el('cart_area').scrollTop + el('pos').scrollTop

function show(): void {
  const before = scrolled()
  document.getElementById(newest)?.scrollIntoView({ block: 'nearest' })
  if (scrolled() !== before) noteMove('.line')
}

/**
 * Rows get their real height only when they come into sight, and the sums below the cart grow: the row would move away.
 */
const heights = new ResizeObserver(show)

/** Keeps an element of the cart in sight while the cart settles around it. */
export function follow(element: string): void {
  newest = element
  for (const id of ['cart_area', 'cartarea']) heights.observe(el(id))
  // In the next frame, the browser works out the layout anyway.
  requestAnimationFrame(show)
}

const stop_following = (): void => {
  newest = ''
}

export const newestLineRows: Row[] = [['pointerdown wheel', '#cart_area', stop_following]]
