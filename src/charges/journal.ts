import { copyOf, putBack } from '../lib/store/copy.ts'
import { table } from '../lib/store/database.ts'
import { type Key, store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { writeCart } from '../sale/cart.ts'
import { paidFor, takenForCart } from './ledger.ts'

/** The keys with money that was taken, or may have been. An order that is being sent belongs to them. */
const money: readonly Key[] = [...takenForCart, 'open_charges', 'given_up_charges']
const kept: readonly Key[] = [...money, ...paidFor, 'pay_array', 'simplepay_coupon_array']

/** The stored texts at the last change of money. */
interface Entry {
  number: number
  texts: Record<string, string>
}

/**
 * The browser writes its key-value store to the disk up to a minute late, so a power cut loses the newest changes.
 * Therefore each change of money is also written here at once, together with its sale: one entry for each merchant.
 * Both stores have the number of the last entry. If the key-value store has a lower one, it has lost something.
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

/** Writes one entry for all changes of the same moment. */
function writeSoon(): void {
  if (isDue) return
  isDue = true
  writing = writing.then(write)
}

/**
 * Waits until the last change is on the disk. Call this before a request for money or an order is sent. If the database
 * doesn't answer within a second, the sale goes on without it.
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
    // Wait for the reload: this page has read the outdated values.
    await new Promise(() => {})
  }
  store.changed = (key) => void (money.includes(key) && writeSoon())
  writeSoon()
}

/** At the start, restores the money that the key-value store has lost in a power cut. */
export async function keep_journal(): Promise<void> {
  // Otherwise the browser may delete everything when the device is full.
  navigator.storage?.persist?.().catch(console.info)
  writing = compare().catch((error) => console.error('There is no journal on this page', error))
  await writing
}
