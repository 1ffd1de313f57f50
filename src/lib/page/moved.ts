import { newest } from '../still.ts'
import { el } from './page.ts'

/** Milliseconds that people need to notice that something on the screen has changed. */
export const timeToNotice = 350

/** When elements last moved without a tap, and how long people need to notice that, by their selector. */
const moves = new Map<string, { when: number; time: number }>()

/** Call this when elements have moved by themselves: a tap just after that may be meant for what lay there before. */
export const noteMove = (selector: string, time = timeToNotice): unknown =>
  moves.set(selector, { when: performance.now(), time })

export const hasJustMoved = (element: Element, at: number): boolean =>
  [...moves].some(([selector, { when, time }]) => at - when < time && element.closest(selector))

export const hasMovedSince = (element: Element, at: number): boolean =>
  [...moves].some(([selector, { when }]) => when > at && element.closest(selector))

/** Whether an element belongs to a list that is being loaded anew: see `renewing`. */
export const isOutdated = (element: Element): boolean => !!element.closest('[aria-busy]')

/**
 * Waits for the answer that renews a list. Until then the old rows take no tap or key, and just after it the new rows take no
 * tap: staff may be aiming at a row that is being replaced.
 */
export async function renewing<Answer>(list: string, answer: Promise<Answer>): Promise<Answer> {
  const isNewest = newest(`the rows of ${list}`)
  const rows = el(list)
  const before = rows.textContent
  rows.setAttribute('aria-busy', 'true')
  try {
    return await answer
  } finally {
    if (isNewest()) rows.removeAttribute('aria-busy')
    noteMove(`#${list}`)
    // This runs once the caller has drawn the answer. If no row has changed, taps count again.
    setTimeout(() => rows.textContent === before && moves.delete(`#${list}`))
  }
}
