/*
 * Runs batches against prepared replies and checks the account that comes back: what was done,
 * what failed and why, and what was never tried.
 */
import { expect, it, vi } from 'vitest'
import { runBatch } from './batch.ts'
import type { Reply } from './service.ts'

/**
 * The items are the indexes of `replies`, so the numbers in an account tell which reply each item
 * got.
 */
const run = (replies: Reply[]) => {
  const act = vi.fn(async (at: number) => replies[at]!)
  return runBatch([...replies.keys()], (at, of) => `${at}/${of}`, act)
}
/**
 * `runBatch` goes by the flags and doesn't look at `status`.
 */
const yes = { status: 300, ok: true }
const no = { status: 400, refused: true, reason: 'no' }

it('goes on after a refusal, and names what was refused', async () => {
  expect(await run([yes, no, yes])).toEqual({ done: [0, 2], failed: [{ item: 1, why: 'no' }], left: [] })
})

it('stops without an answer, since the next ones would probably get none either', async () => {
  // Item 1 is taken out of `left` before its outcome is sorted, so it stands in `failed` alone.
  const account = await run([yes, { status: 0, lost: true }, yes, yes])
  expect(account).toEqual({
    done: [0],
    failed: [{ item: 1, why: expect.stringContaining('可能已完成'), lost: true }],
    left: [2, 3],
  })
})

it('begins nothing while another batch runs, or the same one again: a parcel would leave twice', async () => {
  expect(await Promise.all([run([yes]), run([yes, yes])])).toEqual([{ done: [0], failed: [], left: [] }, undefined])
})

it('gives undefined once the login has ended, and never leaves the page covered', async () => {
  expect(await run([yes, { status: 0, over: true }, yes])).toBeUndefined()
  // The error passes through `runBatch`, whose `finally` hides the preloader first.
  await expect(runBatch([1], String, () => Promise.reject(new Error('broken')))).rejects.toThrow('broken')
  expect(document.querySelector('.preloader-overlay')).toBeNull()
})
