/*
 * Simulates power cuts, reloads and changes of merchant to check that the journal gives back the
 * money that `localStorage` has lost. `disk` plays the slow disk: a power cut puts its copy back
 * into `localStorage`, while the fake IndexedDB keeps its entries. `taken` and `parked` hold what
 * the store should say for each merchant, and the random test compares the two after every step.
 * Further tests cover customer data, a page that stops writing early, and a database that doesn't
 * answer.
 */
import 'fake-indexeddb/auto'
import * as fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { page } from '../lib/page/leaving.ts'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import type { Cart, HeldCart, UnplacedOrder } from '../sale/types.ts'
import { endLogin } from '../sign-in/session.ts'
import { resume, wipe } from '../sign-in/unsettled.ts'
import { keep_journal, written } from './journal.ts'

/** What the browser has written to the disk. A power cut takes the rest. */
let disk: Record<string, string> = {}

/** On a new page, changes aren't written to the journal until `keep_journal` runs. */
function turnPage() {
  store.changed = () => {}
  page.storesNothing = false
}

/** Opens the sales screen, which loads itself again if it has restored payments from the journal. */
async function open() {
  turnPage()
  const reload = vi.spyOn(location, 'replace')
  const isBehind = new Promise((done) => reload.mockImplementation(() => done(true)))
  // On a page that has restored something, `keep_journal` never resolves, so the reload wins the
  // race with `true`. Otherwise it resolves with `undefined` and the block is skipped.
  if (await Promise.race([keep_journal(), isBehind])) {
    // The old page still writes outdated values until the new one replaces it.
    store.set('open_sale', { foundBy: 'outdated' })
    turnPage()
    await keep_journal()
  }
  await written()
}

async function signIn(merchant: string) {
  turnPage()
  store.set('store_id', merchant)
  resume(merchant)
  await open()
}

const working = () => store.get('store_id')
/** Each simulated day has two merchants of its own. */
let merchants: string[] = []

/** The money taken for each merchant's open sale. */
let taken: Record<string, string> = {}

/** The paid sale that each merchant's staff have put on hold. */
let parked: Record<string, string> = {}
/**
 * `save_date` carries the amount in these tests, so it shows which parked cart has come back.
 */
const held = () => store.get('savecartlist').map(({ save_date }) => save_date)

const steps: Record<string, (amount: string) => Promise<unknown>> = {
  async take(amount) {
    taken[working()] = amount
    store.set('voucher_array', { V1: amount })
    await written()
  },
  async takeAtOnce(amount) {
    // The money is set while the journal is still being read, before the page listens for changes.
    // The write at the end of `compare` has to pick it up.
    const opening = open()
    await Promise.all([steps.take!(amount), opening])
  },
  async spend() {
    delete taken[working()]
    store.remove('voucher_array')
    await written()
  },
  async park(amount) {
    parked[working()] = amount
    // `sent` marks the cart as paid but not ordered. The journal leaves out parked carts without
    // it.
    store.set('savecartlist', [{ save_date: amount, sent: {} } as unknown as HeldCart])
    await written()
  },
  async openParked() {
    delete parked[working()]
    store.set('savecartlist', [])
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
    // IndexedDB isn't touched, so its entry may now have a higher number than `localStorage`.
    localStorage.clear()
    Object.assign(localStorage, disk)
    // The copy may date from before the first sign-in, when `disk` was still empty. Then there is
    // no merchant to open the screen for.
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
    parked = {}
    // The database isn't emptied between days. With new names, such as a2 and b2, no entry of an
    // earlier day can be restored.
    merchants = [`a${++days}`, `b${days}`]
    await signIn(merchants[0]!)
    for (const [step, amount] of day) {
      await steps[step]!(amount)
      // A merchant without money or a parked cart gives `undefined` on both sides.
      expect([store.get('voucher_array').V1, held()[0]]).toEqual([taken[working()], parked[working()]])
    }
  }
  const step = fc.tuple(fc.constantFrom(...Object.keys(steps)), fc.constantFrom('10', '20', '30'))
  await fc.assert(fc.asyncProperty(fc.array(step, { minLength: 3, maxLength: 15 }), run), { numRuns: 200 })
}, 30_000)

it('writes down who a customer is only while there is money for the sale, and loses no open sale', async () => {
  // The last call of `put` shows what the newest entry contains, which the store itself can't
  // tell.
  const writing = vi.spyOn(IDBObjectStore.prototype, 'put')
  const last = () => JSON.stringify(writing.mock.lastCall)
  await signIn('m')
  store.set('sale_code', 'one')
  store.set('show_cart_data', { 'A-1': { item_qty: 1 } } as unknown as Cart)
  store.set('open_sale', { foundBy: '66000128' })
  // This copy has the goods and the customer, but is older than both entries that follow.
  disk = { ...localStorage }
  store.set('voucher_array', { V1: '10' })
  await written()
  expect(last()).toContain('66000128')
  store.remove('voucher_array')
  await written()
  expect(last()).not.toContain('66000128')
  await steps.cutPower!('')
  // The newest entry lacks the cart but has the same sale code, so the restore clears the money
  // keys and leaves the stored cart and customer alone.
  expect([store.get('open_sale').foundBy, Object.keys(store.get('show_cart_data'))]).toEqual(['66000128', ['A-1']])
  expect(last()).not.toContain('66000128')
  // The order is placed, so everything about its sale is removed.
  store.set('refused_order', {} as UnplacedOrder)
  // Of these keys, `refused_order` alone triggers a write. The write runs after the loop, so its
  // entry has no sale code, and the old cart on the disk is cleared at the next start.
  for (const key of ['sale_code', 'show_cart_data', 'open_sale', 'refused_order'] as const) store.remove(key)
  await written()
  await steps.cutPower!('')
  expect([store.has('open_sale'), store.has('show_cart_data')]).toEqual([false, false])
})

it.each<[merchant: string, end: () => unknown, next: () => Promise<void>]>([
  ['the login ends', () => endLogin([]), () => signIn('the login ends')],
  ['another tab is to sell', () => Object.assign(page, { storesNothing: true }), open],
])('keeps the money for the next page where %s before the journal is read', async (merchant, end, next) => {
  vi.spyOn(location, 'replace').mockImplementation(() => {})
  Object.assign(pos, silent('leave_display', 'list_offline_orders'))
  await signIn(merchant)
  disk = { ...localStorage }
  await steps.take!('10')
  turnPage()
  localStorage.clear()
  Object.assign(localStorage, disk)
  // It isn't awaited yet, so that `end` runs while the journal is still being read. If the money
  // were restored here all the same, `keep_journal` would never resolve and the test would hang.
  const opening = keep_journal()
  end()
  await opening
  await written()
  await next()
  expect(store.get('voucher_array').V1).toBe('10')
})

it('keeps the shop that staff chose as they signed in', async () => {
  await signIn('c')
  store.set('shop_id', '1')
  store.set('voucher_array', { V1: '10' })
  await written()
  // The entry without money still has shop 1, because the shop isn't among the customer data that
  // is left out.
  store.remove('voucher_array')
  await written()
  wipe()
  store.set('shop_id', '2')
  await signIn('c')
  expect(store.get('shop_id')).toBe('2')
})

it.each<[what: string, open: () => unknown, isAwaited: boolean]>([
  [
    'fails',
    () => {
      throw new Error('blocked')
    },
    false,
  ],
  // Perhaps the tablet is only busy, so the sale waits for a while.
  ['never opens', () => ({}), true],
])('lets the sale go on where the database %s', async (_, open, isAwaited) => {
  vi.useFakeTimers()
  // Loads the store and the journal afresh, so that they meet the stubbed database and not the one
  // that earlier tests have opened.
  vi.resetModules()
  vi.stubGlobal('indexedDB', { open })
  const [{ store }, journal] = [await import('../lib/store/store.ts'), await import('./journal.ts')]
  journal.keep_journal()
  store.set('voucher_array', { V1: '10' })
  const goesOn = vi.fn()
  journal.written().then(goesOn)
  await vi.advanceTimersByTimeAsync(8000)
  expect(goesOn).toHaveBeenCalledTimes(isAwaited ? 0 : 1)
  // 8000 and 2000 ms make up the 10 seconds after which `written` stops waiting.
  await vi.advanceTimersByTimeAsync(2000)
  expect(goesOn).toHaveBeenCalledOnce()
  vi.useRealTimers()
  expect(store.get('voucher_array')).toEqual({ V1: '10' })
})
