import { makeid } from '../lib/makeid.ts'
import { store } from '../lib/store/store.ts'
import { sale } from './sale.ts'

/** The code of the open sale. Money may arrive late, and must not be counted for another customer's sale. */
export function codeOfSale(): string {
  if (!store.has('sale_code')) store.set('sale_code', makeid(6))
  return store.get('sale_code')
}

const asItStands = (): string => `${store.get('sale_code')} ${sale.totals?.grand}`

/** Staff have agreed to charge more than the total. If the total changes, the agreement ends. */
export function agreeToMore(): void {
  codeOfSale()
  store.set('overpaid', asItStands())
}
export const isMoreAgreed = (): boolean => store.get('overpaid') === asItStands()
