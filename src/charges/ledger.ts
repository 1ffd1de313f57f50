import { confirmed, hasGivenByHand } from '../checkout/payment.ts'
import type { TopUp } from '../credit/top-up.ts'
import { cents, sumCents } from '../lib/money.ts'
import { type Key, store } from '../lib/store/store.ts'
import { changeSale, sale } from '../sale/sale.ts'
import type { Said } from '../terminal/frame.ts'
import { type PaymentKind, sumPayments } from '../terminal/replies.ts'

/** The balance of the sale's member before credit was moved. What was moved may be somebody else's. */
export interface CreditBefore {
  name: string
  credit: string
}

/** The purpose of money that is taken or refunded. */
export type Purpose =
  /** The goods of one sale, by its code. */
  | { purpose: 'sale'; sale: string }
  /** A recharge of a member's credit. */
  | { purpose: 'top_up'; topUp: TopUp }
  /** The goods of a sale, paid by credit. `member` is the payer's code or phone. */
  | { purpose: 'spend'; sale: string; member: string; before?: CreditBefore | undefined }
  /** A reload of the customer's own card or wallet, paid in cash. */
  | { purpose: 'reload' }
  /** A payment of the open sale goes back: `refund` loads its amount onto the card, `void` cancels the payment itself. */
  | { purpose: 'refund' | 'void'; payment: string }

export interface Charge {
  /** The service's name for this kind of payment. `cash` and `credit` are names of our own. */
  kind: PaymentKind | 'macaupass_reload' | 'mpay_reload' | 'VOID' | 'cash' | 'credit'
  amount: string
}

/**
 * A charge that isn't finished. `asked`: the terminal hasn't answered yet. `approved`: the terminal has done it, but
 * the service doesn't know yet. `recorded`: the service knows, needn't know, or is told later, but the sale or the member
 * doesn't have the money yet.
 * `crediting`: the service was asked to change a member's credit, and hasn't answered.
 */
export type OpenCharge = Charge &
  Purpose & {
    /** The number of the terminal's command. Cash and credit get a number of their own. */
    id: string
    state: 'asked' | 'approved' | 'recorded' | 'crediting'
    said?: Said
    /** The service has told the coupon's name and value. */
    lookedUp?: true
    /** Why it couldn't be finished. */
    reason?: string
    /** It already pays for the sale, though the terminal or the service hasn't confirmed it. */
    counted?: true
    /**
     * Staff take money in another way, though this charge may have gone through. They aren't asked again, and the method that
     * they pick stays if the page is loaded anew.
     */
    paidAgain?: true
  }

/** The amount of a charge. The terminal's answer counts more than the request: it may have given a discount. */
export const amountOf = ({ said, amount }: OpenCharge): string => said?.TOTALAMT || said?.COUPONSSUMAMT || amount

/** Whether a charge was made for the open sale, but isn't part of its payments yet. Each sale has a new code. */
export const isForOpenSale = (charge: OpenCharge): boolean =>
  'sale' in charge && !charge.counted && !!charge.sale && charge.sale === store.get('sale_code')

/** Whether a charge is complete, except that the service hasn't recorded it. */
export const isForService = ({ state, counted, purpose }: OpenCharge): boolean =>
  state === 'approved' && (counted || ['reload', 'refund', 'void'].includes(purpose))

export const openCharges = (): OpenCharge[] => Object.values(store.get('open_charges'))

const takenForCart = ['refused_order', 'voucher_array', 'use_macaupass_ecr_payment_array'] as const

/**
 * The stored keys about money that was taken, or may have been, and about an order that is being sent. They outlive a
 * power cut and a sign-out.
 */
export const moneyKeys: readonly Key[] = [...takenForCart, 'open_charges', 'given_up_charges']

/** The other stored keys of a sale. They are saved together with its money, so add each new one here. */
export const paidSaleKeys: readonly Key[] = [
  ...(['show_cart_data', 'open_sale', 'pay_array', 'simplepay_coupon_array'] as const),
  ...(['sale_code', 'change_due', 'shop_id', 'warehouse_id'] as const),
]

/** Whether money was taken for the cart. Then its goods must stay until the sale is finished or the money refunded. */
export const cartIsPaidInto = (): boolean =>
  hasGivenByHand(sale.payment) || takenForCart.some((key) => store.has(key)) || openCharges().some(isForOpenSale)

/**
 * Whether the terminal has charged for the open sale, but the payment isn't counted yet. The order must wait, or the customer
 * pays twice.
 */
export const isOnlyOnTerminal = (): boolean =>
  openCharges().some((charge) => charge.state === 'approved' && isForOpenSale(charge))

/** What credit and the terminal have paid for the open sale, in cents. */
export const takenMoney = (): number =>
  sumCents(Object.values(store.get('voucher_array'))) + cents(sumPayments(store.get('use_macaupass_ecr_payment_array')))

/** The rest of the open sale in cents, after all chosen methods. */
export const lacking = (): number => cents(sale.totals?.grand) - sumCents(Object.values(store.get('pay_array')))

/** The method that was picked for the rest now counts as paid, so it stays beside a late payment or after a refused order. */
export const keepChosen = (): void => changeSale({ payment: confirmed(sale.payment) })

/** Money that may have been taken for the open sale: the terminal or the service hasn't answered. */
export const unclearForSale = (): OpenCharge[] =>
  openCharges().filter((charge) => ['asked', 'crediting'].includes(charge.state) && isForOpenSale(charge))

/** The numbers of the credit and terminal payments that count for the open sale. */
export const countedPayments = (): string[] =>
  [store.get('voucher_array'), ...Object.values(store.get('use_macaupass_ecr_payment_array'))].flatMap(Object.keys)

/** Whether a payment was for an order that staff gave up. It may have been placed all the same. */
export const isOfGivenUp = (payment: string): boolean => sale.givenUp.includes(payment)

/** Whether a payment of the open sale may have been refunded: its refund got no answer. */
export function mayBeReturned(): boolean {
  const counted = countedPayments()
  return openCharges().some(
    (charge) => charge.state !== 'approved' && 'payment' in charge && counted.includes(charge.payment),
  )
}

export const openCharge = (id: string): OpenCharge | undefined => store.get('open_charges')[id]

/** Whether the terminal has answered while staff were asked about a charge. Their own answer is then outdated. */
export const hasChanged = ({ id, state }: OpenCharge): boolean => openCharge(id)?.state !== state

/** Saves a charge. Call this before its next step: the page may be closed at any time. */
export function keep<Kept extends OpenCharge>(charge: Kept): Kept {
  store.set('open_charges', { ...store.get('open_charges'), [charge.id]: charge })
  return charge
}

export function drop(id: string): void {
  const { [id]: _, ...others } = store.get('open_charges')
  if (Object.keys(others).length) store.set('open_charges', others)
  else store.remove('open_charges')
}
