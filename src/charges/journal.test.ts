import 'fake-indexeddb/auto'
import * as fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { resume, wipe } from '../sign-in/unsettled.ts'
import { keep_journal, written } from './journal.ts'

/** What the key-value store has on the disk. The rest a power cut takes. */
let disk: Record<string, string> = {}

/** A page begins without a journal, and the one to sign in on has none. */
const turnPage = () => (store.changed = () => {})

/** Opens the sales screen, which may begin anew. */
async function open() {
  turnPage()
  const reload = vi.spyOn(location, 'reload')
  const isBehind = new Promise((done) => reload.mockImplementation(() => done(true)))
  if (await Promise.race([keep_journal(), isBehind])) await keep_journal()
  await written()
}

async function signIn(merchant: string) {
  turnPage()
  store.set('store_id', merchant)
  resume(merchant)
  await open()
}

const working = () => store.get('store_id')
/** Each day has two merchants of its own. */
let merchants: string[] = []

/** What each merchant's staff have taken and not spent yet. */
let taken: Record<string, string> = {}

const steps: Record<string, (amount: string) => Promise<unknown>> = {
  async take(amount) {
    taken[working()] = amount
    store.set('voucher_array', { V1: amount })
    await written()
  },
  async takeAtOnce(amount) {
    const opening = open()
    await Promise.all([steps.take!(amount), opening])
  },
  async spend() {
    delete taken[working()]
    store.remove('voucher_array')
    await written()
  },
  reachDisk: async () => (disk = { ...localStorage }),
  reload: open,
  async changeHands() {
    const next = merchants.find((one) => one !== working())!
    wipe()
    await signIn(next)
  },
  async cutPower() {
    localStorage.clear()
    Object.assign(localStorage, disk)
    await (working() ? open() : signIn(merchants[0]!))
  },
}

it('has the money that was taken, and none that was spent, however late the browser writes to the disk', async () => {
  Object.assign(pos, silent('cart_changed'))
  let days = 0
  async function run(day: [step: string, amount: string][]) {
    localStorage.clear()
    disk = {}
    taken = {}
    merchants = [`a${++days}`, `b${days}`]
    await signIn(merchants[0]!)
    for (const [step, amount] of day) {
      await steps[step]!(amount)
      expect(store.get('voucher_array').V1).toBe(taken[working()])
    }
  }
  const step = fc.tuple(fc.constantFrom(...Object.keys(steps)), fc.constantFrom('10', '20', '30'))
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 3, maxLength: 15 }), run), { numRuns: 200 })
}, 30_000)

it('leaves what was chosen at a sign-in as it is', async () => {
  await signIn('c')
  store.set('shop_id', '1')
  store.set('voucher_array', { V1: '10' })
  await written()
  store.remove('voucher_array')
  await written()
  wipe()
  store.set('shop_id', '2')
  await signIn('c')
  expect(store.get('shop_id')).toBe('2')
})

it.each<[what: string, open: () => unknown]>([
  [
    'fails',
    () => {
      throw new Error('blocked')
    },
  ],
  ['never opens', () => ({})],
])('lets the sale go on where the database %s', async (_, open) => {
  vi.useFakeTimers()
  vi.resetModules()
  vi.stubGlobal('indexedDB', { open })
  const [{ store }, journal] = [await import('../lib/store/store.ts'), await import('./journal.ts')]
  journal.keep_journal()
  store.set('voucher_array', { V1: '10' })
  const waiting = journal.written()
  await vi.advanceTimersByTimeAsync(1000)
  await waiting
  vi.useRealTimers()
  expect(store.get('voucher_array')).toEqual({ V1: '10' })
})
