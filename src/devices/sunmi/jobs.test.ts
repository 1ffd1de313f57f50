/*
 * Runs JobList on fake timers against a driver that takes 1.5 s for a receipt and refuses 'torn'.
 * The paper list holds seconds since the start, so it proves the waits as well as the order.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pause } from '../../lib/wait.ts'
import { JobList } from './jobs.ts'

const hint = vi.fn()
/** What is on paper, each receipt with the second in which it was printed. */
let paper: string[]
let jobs: JobList
let start: number

beforeEach(() => {
  paper = []
  hint.mockReset()
  vi.useFakeTimers()
  start = performance.now()
  jobs = new JobList({
    print: async (receipt, handOver) => {
      if (receipt === 'torn') return 'no paper'
      paper.push(`${receipt}@${(performance.now() - start) / 1000}`)
      handOver()
      await pause(1500)
      return null
    },
    hint,
  })
})
afterEach(() => void vi.useRealTimers())

const hints = () => hint.mock.calls.map(([text]) => text).join()

it('leaves time to tear off each receipt, and counts it down', async () => {
  const first = jobs.print(['a', 'b'], 4000)
  await vi.runAllTimersAsync()
  expect(await first).toEqual([null, null])
  // The wait counts from the handover, not from the end of printing: of 4 s, 2.5 s are left once a
  // is done, which rounds up to 3, then 2, then 1.
  expect(hints()).toMatch(/第 1 張已列印.*約 3 秒.*約 2 秒.*約 1 秒.*✅ 所有收據已列印完成/s)
  // The clock of the device is set back an hour.
  vi.setSystemTime(Date.now() - 3_600_000)
  jobs.print(['c'], 4000)
  await vi.runAllTimersAsync()
  expect(paper).toEqual(['a@0', 'b@4', 'c@8'])
})

it('names the receipt that did not print, goes on with the next, and never claims that all are printed', async () => {
  const outcomes = jobs.print(['a', 'torn', 'c'], 5000)
  await vi.runAllTimersAsync()
  expect(await outcomes).toEqual([null, 'no paper', null])
  // A refused receipt never calls handOver, so lastSent stays at a: c follows at 5 s, not 10.
  expect(paper).toEqual(['a@0', 'c@5'])
  expect(hints()).toContain('❌ 第 2 張收據未能列印')
  expect(hints()).not.toContain('所有收據')
})
