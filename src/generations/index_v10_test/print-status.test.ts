/*
 * Follows the status bar through a batch of two receipts, with the Star driver replaced and the
 * clock under the test's control. The driver notes the bar's text as each job reaches it, which
 * shows that the message comes before the paper.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { starDriver } from '../../devices/star/driver.ts'
import { store } from '../../lib/store/store.ts'
import { printerWithStatus, setPrintStatus } from './print-status.ts'

const bar = () => document.getElementById('printStatusText')?.textContent

beforeEach(() => void vi.useFakeTimers())

it.each([
  ['all of them', null, '2 printed', 1200],
  ['until the paper ends', 'Out of paper', 'Printing stopped: Out of paper', 2500],
])('tells how far the receipts are: %s', async (_, trouble, end, stays) => {
  store.set('getToken', 'T')
  store.set('clang', '_en')
  const seen: unknown[] = []
  vi.spyOn(starDriver, 'print').mockImplementation(async ([job]) => {
    seen.push(bar())
    return [job!.text === 'b' ? trouble : null]
  })
  const outcomes = await printerWithStatus.print([
    { road: 'star', text: 'a' },
    { road: 'star', text: 'b', drawer: true },
  ])
  expect(outcomes).toEqual([null, trouble])
  expect([...seen, bar()]).toEqual(['Printing 1 of 2…', 'Printing 2 of 2…', end])
  // One millisecond short of its time the bar is still there; the next one removes it.
  vi.advanceTimersByTime(stays - 1)
  expect(bar()).toBe(end)
  vi.advanceTimersByTime(1)
  expect(bar()).toBeUndefined()
})

// The 'done' message starts a timer of 1200 ms, which the next message has to cancel.
it('stays for what is printed next', () => {
  setPrintStatus('done', 'one')
  setPrintStatus('start', 'two')
  vi.advanceTimersByTime(5000)
  expect(bar()).toBe('two')
})
