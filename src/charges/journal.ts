import { copyOf, putBack } from '../lib/store/copy.ts'
import { table } from '../lib/store/database.ts'
import { type Key, store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { writeCart } from '../sale/cart.ts'
import { paidFor, takenForCart } from './ledger.ts'

/** Money that was taken, or may have been: an order that is on its way was paid for, too. */
const money: readonly Key[] = [...takenForCart, 'open_charges', 'given_up_charges']
const kept: readonly Key[] = [...money, ...paidFor, 'pay_array', 'simplepay_coupon_array']

/** How things stood when money was last taken, spent or given back. */
interface Entry {
  number: number
  texts: Record<string, string>
}

/**
 * The key-value store reaches the disk up to a minute late, and a power cut takes what was written last. So whenever
 * money changes, it is written here too, at once, with the sale that it belongs to: one entry for each merchant. The
 * key-value store knows the number of the last one. Where it knows a lower one, it has lost something.
 */
const journal = table<Entry>('journal.db', 'journal', 'strict')

let isDue = false
let writing: Promise<void> = Promise.resolve()

async function write(): Promise<void> {
  isDue = false
  const merchant = store.get('store_id')
  if (!merchant) return
  try {
    writeCart()
    const number = Number(store.get(`journal_${merchant}`)) + 1
    store.set(`journal_${merchant}`, number)
    await journal.set(merchant, { number, texts: copyOf(kept) })
  } catch (error) {
    console.error('A power cut would take the money that was taken last', error)
  }
}

/** One entry for all that changes in the same moment. */
function writeSoon(): void {
  if (isDue) return
  isDue = true
  writing = writing.then(write)
}

/**
 * Waits until a power cut takes no money any more: before a request for money or an order leaves. Where the database
 * doesn't answer, the sale goes on without it.
 */
export const written = (): Promise<void> => Promise.race([writing, pause(1000)])

async function compare(): Promise<void> {
  const merchant = store.get('store_id')
  const last = await journal.get(merchant)
  if (last && last.number > Number(store.get(`journal_${merchant}`))) {
    for (const key of kept) store.remove(key)
    putBack(last.texts)
    store.set(`journal_${merchant}`, last.number)
    location.reload()
    // Until then nobody goes on with what this page has read before.
    await new Promise(() => {})
  }
  store.changed = (key) => void (money.includes(key) && writeSoon())
  writeSoon()
}

/** At the start: brings back the money that a power cut has taken from the key-value store. */
export async function keep_journal(): Promise<void> {
  // Else the browser may throw everything away when the device is short of room.
  navigator.storage?.persist?.().catch(console.info)
  writing = compare().catch((error) => console.error('There is no journal on this page', error))
  await writing
}
