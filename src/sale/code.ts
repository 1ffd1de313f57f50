import { makeid } from '../lib/makeid.ts'
import { store } from '../lib/store/store.ts'
import { sale } from './sale.ts'

/** Tells the open sale from those before and after it: money may arrive that was asked for in another one. */
export function codeOfSale(): string {
  if (!store.has('sale_code')) store.set('sale_code', makeid(6))
  return store.get('sale_code')
}

const asItStands = (): string => `${store.get('sale_code')} ${sale.totals?.grand}`

/** Staff agree to take more than the sale comes to. Should its total change, they are asked anew. */
export function agreeToMore(): void {
  codeOfSale()
  store.set('overpaid', asItStands())
}
export const isMoreAgreed = (): boolean => store.get('overpaid') === asItStands()
