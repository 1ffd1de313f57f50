/*
 * Steers the queues by hand: each piece of work notes its name when it begins and stays pending
 * until the test ends it. So the order of starts can be compared with what was dropped, what
 * waited and when `atRest` resolved.
 */
import { expect, it } from 'vitest'
import { alone, atRest, inTurn } from './one-at-a-time.ts'

/** Work that ends when it is told to, and a note of what has begun. */
const begun: string[] = []
const ends: Record<string, () => void> = {}
const work = (name: string) => () => {
  begun.push(name)
  return new Promise<string>((done) => {
    // The entry exists only once the work has begun, so the test has to wait for a start before it
    // can end that work.
    ends[name] = () => done(name)
  })
}

it('drops what is tapped meanwhile, lets everything else wait for its turn, and knows when all is done', async () => {
  const first = alone(work('pay'))
  expect(await alone(work('pay twice'))).toBeUndefined()
  const late = [inTurn(work('late answer')), inTurn(work('later answer'))]
  // A queue of its own lets this begin while "pay" still holds the other one.
  const label = alone(work('label'), 'labels')
  expect(begun).toEqual(['pay', 'label'])

  let atEase = false
  const rest = atRest().then(() => {
    atEase = true
  })
  ends.pay!()
  expect(await first).toBe('pay')
  await expect.poll(() => begun).toContain('late answer')
  // The late answers are still in the queue.
  expect(await alone(work('pay once more'))).toBeUndefined()
  ends['late answer']!()
  await expect.poll(() => begun).toContain('later answer')
  ends['later answer']!()
  expect(await Promise.all(late)).toEqual(['late answer', 'later answer'])
  // The covered queue is empty now, but the wait for every queue still hangs on the label.
  await atRest('covered')
  expect(atEase).toBe(false)
  ends.label!()
  await Promise.all([label, rest])
  expect(begun).toEqual(['pay', 'label', 'late answer', 'later answer'])
})

it('goes on after work that failed, whose caller learns of it', async () => {
  const failed = alone(() => Promise.reject(new Error('broken')))
  // Queued before the failure is awaited, so it shows that a rejected piece of work still lets the
  // next one start.
  const next = inTurn(async () => 'next')
  await expect(failed).rejects.toThrow('broken')
  expect(await next).toBe('next')
  await atRest()
})
