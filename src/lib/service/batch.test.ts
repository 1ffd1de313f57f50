import { expect, it, vi } from 'vitest'
import { type Result, runBatch } from './batch.ts'

const run = (results: (Result | undefined)[]) => {
  const act = vi.fn(async (at: number) => results[at])
  return runBatch([...results.keys()], (at, of) => `${at}/${of}`, act)
}
const no = { why: 'no' }

it('goes on after a refusal, and names what was refused', async () => {
  expect(await run([null, no, null])).toEqual({ done: [0, 2], failed: [{ item: 1, why: 'no' }], left: [] })
})

it('stops without an answer, since the rest has no better prospects', async () => {
  const account = await run([null, { why: 'silence', lost: true }, null, null])
  expect(account).toEqual({ done: [0], failed: [{ item: 1, why: 'silence', lost: true }], left: [2, 3] })
})

it('begins nothing while another batch runs, or the same one again: a parcel would leave twice', async () => {
  expect(await Promise.all([run([null]), run([null, null])])).toEqual([{ done: [0], failed: [], left: [] }, undefined])
})

it('gives no account once the login has ended, and never leaves the page covered', async () => {
  expect(await run([null, undefined, null])).toBeUndefined()
  await expect(runBatch([1], String, () => Promise.reject(new Error('broken')))).rejects.toThrow('broken')
  expect(document.querySelector('.preloader-overlay')).toBeNull()
})
