import { noteMove } from '../lib/page/moved.ts'
import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'

/** The row that was added to last, until someone looks for another. */
let newest = ''

/** How far the lines have scrolled. On a low screen the whole cart does. */
const scrolled = () => el('cart_area').scrollTop + el('pos').scrollTop

function show(): void {
  const before = scrolled()
  document.getElementById(newest)?.scrollIntoView({ block: 'nearest' })
  if (scrolled() !== before) noteMove('.line')
}

/** Rows get their real height once they come into sight, and what lies below the cart grows with its answers. */
const heights = new ResizeObserver(show)

/** Keeps a row in sight while the cart settles around it. */
export function follow(row: string): void {
  newest = row
  for (const id of ['cart_area', 'cartarea']) heights.observe(el(id))
  // With the frame: the browser lays the page out for that anyway.
  requestAnimationFrame(show)
}

const stop_following = (): void => {
  newest = ''
}

export const newestLineRows: Row[] = [['pointerdown wheel', '#cart_area', stop_following]]
