import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'
import { clearSearch } from './catalogue.ts'

let countdown: ReturnType<typeof setInterval> | undefined

/** Brings the banners back once nobody has touched the page for 32 seconds. */
function countdowns(): void {
  clearInterval(countdown)
  let left = 31
  el('countime').value = String(left)
  countdown = setInterval(() => {
    el('countime').value = String(--left)
    if (left >= 0) return
    clearInterval(countdown)
    el('fulls').hidden = false
    el('countime').value = '30'
    // Otherwise the keypad would lie over the banners, and the next customer would see what this one typed.
    el('search_input').blur()
    clearSearch()
  }, 1000)
}

/** Shows the catalogue in place of the banners, for as long as somebody uses it. */
export function uncover(): void {
  el('fulls').hidden = true
  countdowns()
}

/** Each touch gives the customer more time with the catalogue. */
const stay = (): void => {
  if (el('fulls').hidden) countdowns()
}

export const coverRows: Row[] = [
  ['click', '#fulls', uncover],
  ['pointerdown keydown wheel', 'body', stay],
]
