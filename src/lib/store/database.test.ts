/*
 * Runs `table` and `database` on an in-memory IndexedDB, with spies on `open` and `put` for what
 * can't be had at will: a closed connection, a full device, an opening that never ends.
 */
import 'fake-indexeddb/auto'
import { expect, it, vi } from 'vitest'
import { database, table } from './database.ts'
import { StoreFull } from './store.ts'

it('keeps a text under its name, and tells whether it replaced an older one', async () => {
  expect(await database.get('tiles')).toBeUndefined()
  expect(await database.set('tiles', 'old')).toBe(false)
  expect(await database.set('tiles', 'new')).toBe(true)
  expect(await database.get('tiles')).toBe('new')
})

it('writes on after the device has closed the connection', async () => {
  const sales = table('sales.db', 'sales', 'strict')
  const opening = vi.spyOn(indexedDB, 'open')
  const sale = { id: 'a', store_id: '1', sent: {} }
  await sales.set('a', sale)
  // The first result of the spy is the request of the first `set`. With its connection closed, the
  // next `transaction()` throws, and `use` tries again on a new one.
  opening.mock.results[0]!.value.result.close()
  await sales.set('b', sale)
  expect(await sales.all()).toEqual([sale, sale])
  expect(opening).toHaveBeenCalledTimes(2)
})

it('tells a full device from any other fault', async () => {
  const put = vi.spyOn(IDBObjectStore.prototype, 'put')
  const failWith = (name: string) =>
    put.mockImplementation(() => {
      throw new DOMException('', name)
    })
  failWith('QuotaExceededError')
  await expect(database.set('tiles', 'x')).rejects.toThrow(StoreFull)
  // This error is tried a second time, so the mock must go on failing.
  failWith('UnknownError')
  await expect(database.set('tiles', 'x')).rejects.not.toThrow(StoreFull)
})

it('fails if the database does not open, so that the page does not wait for ever', async () => {
  vi.useFakeTimers()
  // This request calls no handler, so only the time limit in `within` ends the wait.
  vi.spyOn(indexedDB, 'open').mockReturnValue({} as IDBOpenDBRequest)
  const failed = vi.fn()
  table('stuck.db', 'sales').set('a', {}).catch(failed)
  // Two attempts of 10,000 ms each. The async form lets promises run in between, so that the
  // second timer gets set.
  await vi.advanceTimersByTimeAsync(20_000)
  vi.useRealTimers()
  expect(failed).toHaveBeenCalledOnce()
})
