import { heldMarks } from '../cart/held-marks.ts'
import { cartIsPaidInto, moneyKeys, paidSaleKeys } from '../charges/ledger.ts'
import { copyOf, putBack } from '../lib/store/copy.ts'
import { type Key, session, store } from '../lib/store/store.ts'
import { type TextKey, withoutUploadedGoods } from '../stored.ts'

/** What a sign-out would lose: money taken for the open sale, and sales, stock counts and settlements that the service lacks. */
const unsettled: Key[] = [...moneyKeys, 'asked_settlements', 'order_data', 'stocktake_counts']

/**
 * The held carts that the service doesn't have yet. Saved ones come back when the staff member who held them signs in. If they
 * stayed on the device, the next staff member could sell them a second time.
 */
function unsavedHeldCarts() {
  const saved = store.get('terminal_state').savecartlist?.split(' ') ?? []
  const carts = store.get('savecartlist')
  const marks = heldMarks(carts)
  return carts.filter((_, at) => !saved.includes(marks[at]!))
}

/** Whether the service has the list of held carts as it is here. */
export const heldCartsAreSaved = (): boolean =>
  heldMarks(store.get('savecartlist')).join(' ') === (store.get('terminal_state').savecartlist ?? '')

/** Empties the device's and the tab's storage, except for the given keys. Unsettled sales wait for this merchant's next staff. */
export function wipe(keep: readonly TextKey[] = []): void {
  const place = `unsettled_${store.get('store_id')}` as const
  const open = copyOf([...unsettled, ...(cartIsPaidInto() ? paidSaleKeys : [])])
  const held = unsavedHeldCarts()
  if (held.length) open.savecartlist = JSON.stringify(held)

  for (const key of session.names()) if (!keep.includes(key as TextKey)) session.remove(key)
  for (const key of store.names()) {
    if (!/^(unsettled|unreadable|journal|removed)_/.test(key) && !keep.includes(key as TextKey)) store.remove(key)
  }

  // The offline orders come last: a full device may have no room for them, and they are in the database as well.
  const { order_data, ...short } = open
  if (Object.keys(short).length) store.set(place, JSON.stringify(short))
  try {
    if (order_data) store.set(place, JSON.stringify({ ...open, order_data: withoutUploadedGoods(order_data) }))
  } catch (error) {
    console.error('The offline orders are in the database alone', error)
  }
}

/** Gives a merchant's staff back what was put aside for that merchant. */
export function resume(storeId: string): void {
  const place = `unsettled_${storeId}` as const
  const open = store.get(place) || '{}'
  store.remove(place)
  putBack(JSON.parse(open))
}
