/*
 * Follows the cover through two touches and the wait after them, on a simulated clock.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { listen } from '../pos.ts'
import { coverRows } from './cover.ts'

it('brings the banners back 32 seconds after the last touch, and leaves the next customer an empty search', () => {
  vi.useFakeTimers()
  put(document.body, html`<div id="fulls"></div><input id="countime" value="30"><input id="search_input"><main></main>`)
  listen(coverRows)
  const touch = (what: string) => {
    for (const type of ['pointerdown', 'click']) {
      document.querySelector(what)!.dispatchEvent(new Event(type, { bubbles: true, composed: true }))
    }
  }
  touch('#fulls')
  expect(el('fulls').hidden).toBe(true)
  vi.advanceTimersByTime(30_000)
  touch('main')
  // This is 61.9 seconds after the first touch but 31.9 after the second, so the cover stays away
  // only if the second touch began the wait anew. The 200 ms below pass the limit of 32 seconds.
  vi.advanceTimersByTime(31_900)
  expect(el('fulls').hidden).toBe(true)
  el('search_input').value = 'oolong'
  // The keypad is open for as long as the field has the focus.
  el('search_input').focus()
  vi.advanceTimersByTime(200)
  expect(el('fulls').hidden).toBe(false)
  expect([el('search_input').value, document.activeElement]).toEqual(['', document.body])
  // Once the cover is back, a touch elsewhere doesn't remove it.
  touch('main')
  expect(el('fulls').hidden).toBe(false)
})
