import type { TopUp } from '../credit/top-up.ts'
import { store } from '../lib/store/store.ts'
import type { Said } from '../terminal/frame.ts'
import type { PaymentKind } from '../terminal/replies.ts'

/** What money is taken or given back for. */
export type Purpose =
  /** The goods of one sale, by its code. */
  | { purpose: 'sale'; sale: string }
  /** A member's credit. */
  | { purpose: 'top_up'; topUp: TopUp }
  /** The same, but out of a member's credit: the member's code or phone. */
  | { purpose: 'spend'; sale: string; member: string }
  /** The customer's own card or wallet, paid in cash. */
  | { purpose: 'reload' }
  /** A payment of the open sale that goes back: onto the card, or by a void; one by credit to its member. */
  | { purpose: 'refund' | 'void'; payment: string }

export interface Charge {
  /** As the service calls it. Cash and credit never come near the terminal. */
  kind: PaymentKind | 'macaupass_reload' | 'mpay_reload' | 'VOID' | 'cash' | 'credit'
  amount: string
}

/**
 * One that isn't over. `asked`: the terminal was told and hasn't answered. `approved`: it has done it, and the service
 * doesn't know. `recorded`: the service knows, and the money is not yet where it belongs. `crediting`: the service was
 * asked to change a member's credit and hasn't answered.
 */
export type OpenCharge = Charge &
  Purpose & {
    /** The number of the terminal's command; for money that staff took themselves, one of its own. */
    id: string
    state: 'asked' | 'approved' | 'recorded' | 'crediting'
    said?: Said
    /** Why it didn't go on. */
    reason?: string
    /** It counts already, though the terminal hadn't spoken or the service couldn't be told. */
    counted?: true
  }

/** What it comes to: the terminal has the last word, for it takes discounts off, and a coupon has its own worth. */
export const amountOf = ({ said, amount }: OpenCharge): string => said?.TOTALAMT || said?.COUPONSSUMAMT || amount

/** A sale that is over has no code any more, and its money pays for nothing that is open. */
export const isForOpenSale = (charge: OpenCharge): boolean =>
  'sale' in charge && !charge.counted && !!charge.sale && charge.sale === store.get('sale_code')

/** The money is where it belongs: only the service still has to know. */
export const isForService = ({ state, counted, purpose }: OpenCharge): boolean =>
  state === 'approved' && (counted || ['reload', 'refund', 'void'].includes(purpose))

export const openCharges = (): OpenCharge[] => Object.values(store.get('open_charges'))

/** Money already taken for what is in the cart. */
export const takenForCart = ['refused_order', 'voucher_array', 'use_macaupass_ecr_payment_array'] as const

/** The sale that it was taken for. */
export const paidFor = ['show_cart_data', 'open_sale', 'change_due', 'sale_code', 'shop_id', 'warehouse_id'] as const

/** Goods and the money taken for them stay together, until staff finish the sale or take the money back. */
export const cartIsPaidInto = (): boolean =>
  takenForCart.some((key) => store.has(key)) || openCharges().some(isForOpenSale)

/** The terminal took money for the open sale that isn't counted: the customer would pay that much twice. */
export const isOnlyOnTerminal = (): boolean =>
  openCharges().some((charge) => charge.state === 'approved' && isForOpenSale(charge))

/** The payments by credit and at the terminal that count for the open sale, by their numbers. */
export const countedPayments = (): string[] =>
  [store.get('voucher_array'), ...Object.values(store.get('use_macaupass_ecr_payment_array'))].flatMap(Object.keys)

/** Nobody knows whether a payment of the open sale went back to the customer. */
export function mayBeReturned(): boolean {
  const counted = countedPayments()
  return openCharges().some(
    (charge) => charge.state !== 'approved' && 'payment' in charge && counted.includes(charge.payment),
  )
}

export const openCharge = (id: string): OpenCharge | undefined => store.get('open_charges')[id]

/** Writes down how far money has got before anything else happens to it, so that a reload can't lose it. */
export function keep<Kept extends OpenCharge>(charge: Kept): Kept {
  store.set('open_charges', { ...store.get('open_charges'), [charge.id]: charge })
  return charge
}

export function drop(id: string): void {
  const { [id]: _, ...others } = store.get('open_charges')
  if (Object.keys(others).length) store.set('open_charges', others)
  else store.remove('open_charges')
}
