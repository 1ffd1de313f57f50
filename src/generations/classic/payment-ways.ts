import { type Method, show_payment_methods as show } from '../../checkout/payment-methods.ts'
import { store } from '../../lib/store/store.ts'

/** The older sign-in names a picture for each way to pay that the store has added, and no surcharge. */
function offered(): Method[] | undefined {
  if (!store.has('addon_payment_way')) return undefined
  const added = Object.entries(store.get('addon_payment_way')).map(([label, picture]) => ({ label, picture }))
  return [...Object.keys(store.get('payout_way')).map((label) => ({ label })), ...(added as Method[])]
}

/** Credit can be spent where none is sold, too. Expenses and past orders are booked by the store's own ways alone. */
export function show_payment_methods(): void {
  const methods = offered()
  show(
    methods,
    methods?.map(({ label }) => label),
    true,
  )
}
