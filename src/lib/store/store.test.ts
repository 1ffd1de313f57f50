/*
 * Checks `store` against the real texts in `localStorage`, often written there directly to stand
 * for another page or a damaged record. `leaveRoom` plays the full device.
 */
import { expect, it } from 'vitest'
import { leaveRoom } from './full-fixture.ts'
import { StoreFull, store } from './store.ts'

it('reads a missing key, a stored null and a pair of quotes as nothing', () => {
  // The null comes first, while the key is still missing: the loop never removes it.
  for (const text of [null, 'null', '""', '']) {
    if (text !== null) localStorage.setItem('savekeyword', text)
    expect(store.get('savekeyword')).toEqual([])
    expect(store.has('savekeyword')).toBe(false)
  }
})

it('puts an unreadable record aside', () => {
  localStorage.setItem('savecartlist', '[{"cart":')
  expect(store.get('savecartlist')).toEqual([])
  // `get` has already copied the broken text aside, so this write doesn't lose it.
  store.set('savecartlist', [])
  expect(localStorage.getItem('unreadable_savecartlist')).toBe('[{"cart":')
})

it('gives all callers the same record until another one is stored, by this page or another', () => {
  const words = ['茶']
  store.set('savekeyword', words)
  expect(store.get('savekeyword')).toBe(words)
  // Goes past `store`, so its remembered text no longer matches and `get` parses anew.
  localStorage.setItem('savekeyword', '["杯"]')
  expect(store.get('savekeyword')).toEqual(['杯'])
  expect(store.get('savekeyword')).toBe(store.get('savekeyword'))
})

it('gives up what is downloaded again when the device is full, and nothing else', () => {
  localStorage.setItem('display:open_products', 'x'.repeat(900))
  localStorage.setItem('index_v9:savekeyword', '["茶"]')
  const full = leaveRoom(100)
  // Needs 509 characters with its name and a comma, but 100 are free. Emptying
  // `display:open_products` frees 900, which leaves 491: too few for the next text.
  store.set('my_email', 'y'.repeat(500))
  expect(() => store.set('email', 'z'.repeat(900))).toThrow(StoreFull)
  full.mockRestore()
  expect({ ...localStorage }).toMatchObject({
    'display:open_products': '',
    'index_v9:savekeyword': '["茶"]',
    my_email: 'y'.repeat(500),
  })
})
