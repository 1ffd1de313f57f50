import { openAgain } from '../lib/page/kept-pages.ts'
import { page } from '../lib/page/leaving.ts'
import { copyOf, putBack } from '../lib/store/copy.ts'
import { table } from '../lib/store/database.ts'
import { type Key, store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { writeCart } from '../sale/cart.ts'
import { cartIsPaidInto, moneyKeys, paidSaleKeys } from './ledger.ts'

const kept = [...moneyKeys, ...paidSaleKeys]

/** A copy of the stored money and of its sale. */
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

/** The parked carts that are paid for but not ordered. Without `isPaid`, all other parked carts. */
const heldCarts = (isPaid: boolean) => store.get('savecartlist').filter((held) => !!held?.sent === isPaid)

/** Customer data goes into the journal only while there is money for the sale. */
const ofCustomer: readonly Key[] = ['show_cart_data', 'open_sale', 'pay_array']

function textsNow(): Entry['texts'] {
  const paidCarts = heldCarts(true)
  return {
    ...copyOf(kept.filter((key) => cartIsPaidInto() || !ofCustomer.includes(key))),
    ...(paidCarts.length && { savecartlist: JSON.stringify(paidCarts) }),
  }
}

/** Whether the key-value store still has this entry's unpaid sale. The journal lacks its cart, so the stored one must stay. */
const hasOpenSale = ({ texts }: Entry): boolean =>
  !('show_cart_data' in texts) && !!texts.sale_code && texts.sale_code === store.get('sale_code')

let isDue = false
let writing: Promise<void> = Promise.resolve()

async function write(): Promise<void> {
  isDue = false
  const merchant = store.get('store_id')
  if (!merchant || page.storesNothing) return
  try {
    writeCart()
    const number = Number(store.get(`journal_${merchant}`)) + 1
    store.set(`journal_${merchant}`, number)
    await journal.set(merchant, { number, texts: textsNow() })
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
 * Waits until the last change is on the disk. Call this before a request for money or an order is sent. A busy tablet
 * may need some seconds for it. If the database doesn't answer at all, the sale goes on without it.
 */
export const written = (): Promise<void> => Promise.race([writing, pause(10_000)])

async function compare(): Promise<void> {
  const merchant = store.get('store_id')
  const last = await journal.get(merchant)
  // A page that must not write any more leaves the entry to the next page.
  if (!page.storesNothing && last && last.number > Number(store.get(`journal_${merchant}`))) {
    const otherCarts = heldCarts(false)
    for (const key of hasOpenSale(last) ? moneyKeys : kept) store.remove(key)
    store.remove('savecartlist')
    putBack(last.texts)
    store.set('savecartlist', [...otherCarts, ...store.get('savecartlist')])
    store.set(`journal_${merchant}`, last.number)
    // This page has read outdated values: whatever waits for the journal must not go on until it is loaded anew.
    page.storesNothing = true
    openAgain()
    await new Promise(() => {})
  }
  store.changed = (key) => {
    if (key === 'savecartlist' || moneyKeys.includes(key)) writeSoon()
  }
  writeSoon()
}

/** At the start, restores the money that the key-value store has lost in a power cut. */
export async function keep_journal(): Promise<void> {
  // Asks the browser to keep our data even when the device is full.
  navigator.storage?.persist?.().catch(console.info)
  writing = compare().catch((error) => console.error('There is no journal on this page', error))
  await writing
}
