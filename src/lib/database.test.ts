/*
 * Puts an in-memory IndexedDB in place before `database.ts` opens its table; `set` answers true
 * only once an older value exists.
 */
import 'fake-indexeddb/auto'
import { expect, it } from 'vitest'
import { database } from './database.ts'

it('keeps a text under its name and tells a first one from a newer one', async () => {
  expect(await database.get('tiles')).toBeUndefined()
  expect(await database.set('tiles', 'old')).toBe(false)
  expect(await database.set('tiles', 'new')).toBe(true)
  expect(await database.get('tiles')).toBe('new')
})
