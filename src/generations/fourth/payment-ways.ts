import { show_payment_methods as show } from '../../checkout/payment-methods.ts'
import { settings } from '../../installation.ts'
import { store } from '../../lib/store/store.ts'

/** The checkout has ways to pay of its own. Those that the sign-in may name are for expenses and past orders. */
export function show_payment_methods(): void {
  const ways = settings.waysToPay
  const named = Object.keys(store.get('payout_way'))
  show(
    ways.map((label) => ({ label })),
    named.length ? named : ways,
  )
}
