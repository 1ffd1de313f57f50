import { type Method, show_payment_methods as show } from '../../checkout/payment-methods.ts'
import { store } from '../../lib/store/store.ts'

/** The older sign-in names a picture for each way to pay that the merchant has added, and no surcharge. */
function offered(): Method[] | undefined {
  if (!store.has('addon_payment_way')) return undefined
  const added = Object.entries(store.get('addon_payment_way')).map(([label, picture]) => ({ label, picture }))
  return [...Object.keys(store.get('payout_way')).map((label) => ({ label })), ...(added as Method[])]
}

/** Customers can pay with credit even if the shop sells none. Expenses and past orders offer only the ways named at sign-in. */
export function show_payment_methods(): void {
  const methods = offered()
  show(
    methods,
    methods?.map(({ label }) => label),
    true,
  )
}
