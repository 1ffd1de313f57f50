import { expect, it } from 'vitest'
import { store } from './store.ts'

it('reads a missing key, a stored null and a pair of quotes as nothing', () => {
  for (const text of [null, 'null', '""', '']) {
    if (text !== null) localStorage.setItem('savekeyword', text)
    expect(store.get('savekeyword')).toEqual([])
    expect(store.has('savekeyword')).toBe(false)
  }
})

it('puts an unreadable record aside', () => {
  localStorage.setItem('savecartlist', '[{"cart":')
  expect(store.get('savecartlist')).toEqual([])
  store.set('savecartlist', [])
  expect(localStorage.getItem('unreadable_savecartlist')).toBe('[{"cart":')
})

it('gives everybody the same record until another one is stored, by this page or another', () => {
  const words = ['茶']
  store.set('savekeyword', words)
  expect(store.get('savekeyword')).toBe(words)
  localStorage.setItem('savekeyword', '["杯"]')
  expect(store.get('savekeyword')).toEqual(['杯'])
  expect(store.get('savekeyword')).toBe(store.get('savekeyword'))
})
