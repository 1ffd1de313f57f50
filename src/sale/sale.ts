import type { OpenCharge } from '../charges/ledger.ts'
import type { Payment } from '../checkout/payment.ts'
import type { Totals } from '../checkout/totals.ts'
import { fillPair } from '../lib/page/fields.ts'
import { el, setText, tellFields } from '../lib/page/page.ts'
import type { Words } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import type { Member, SaleType } from './types.ts'

/** The discount or the coupon of each sale type: see `slots.ts`. */
type Slots = Partial<Record<SaleType, Record<string, string>>>

/** The open sale. Its cart, and what credit and the terminal have paid for it, are kept separately. */
export interface Sale {
  member?: Member
  /** The phone, email or code that found the member. */
  foundBy: string
  /** The customer is no member, and the order says “take-away” instead of “walk-in”. */
  takeAway: boolean
  /** The phone to call when the goods are ready. */
  pickupPhone: string
  /** The address that staff have typed, for a copy of the order. Only older sales screens ask for one. */
  mailTo: string
  /**
   * Set once the page was loaded anew: the sale keeps its price list and its rounding. A parked cart brings its price list.
   * Undefined: the till's own settings apply.
   */
  priceList: string | undefined
  rounding: string | undefined
  discounts: Slots
  coupons: Slots
  /** The order whose goods are returned; '0' in an ordinary sale. */
  returnOf: string
  /** The member who bought the returned goods; empty for a walk-in customer, who got no points for them. */
  returnedBy: string
  otherFee: string
  /** The earlier customer and their cart lines, if the member of a returned order has taken over the sale. */
  beforeReturn?: { buyer: Buyer; lines: readonly string[] }
  /** The arrival dates that staff have replaced by a remark, by cart key. */
  arrivals: Readonly<Record<string, string>>
  /**
   * The keys of lines that are paid for. When the till goes offline or online, prices may differ, but these lines keep theirs.
   */
  keptPrices: readonly string[]
  payment: Payment
  /** The payments, even unclear ones, of orders that staff gave up by removing the goods. They must not pay for another order. */
  givenUp: readonly string[]
  /**
   * Unanswered credit payments, by the number that staff typed. It may be wrong: if the order is refused, staff are asked again.
   */
  typedCredit: Readonly<Record<string, OpenCharge>>
  totals?: Totals
}

/** The customer, with their discounts and coupons. */
export type Buyer = Pick<Sale, 'member' | 'foundBy' | 'discounts' | 'coupons'>

const fresh = (): Sale => ({
  member: undefined,
  foundBy: '',
  takeAway: false,
  pickupPhone: '',
  mailTo: '',
  priceList: undefined,
  rounding: undefined,
  discounts: {},
  coupons: {},
  returnOf: '0',
  returnedBy: '',
  otherFee: '0',
  beforeReturn: undefined,
  arrivals: {},
  keptPrices: [],
  payment: { total: '', given: {} },
  givenUp: [],
  typedCredit: {},
  totals: undefined,
})

export const sale: Sale = fresh()

/** Keeps the sale for a reload. If the device is full, staff go on selling, and the outdated copy is removed. */
function keep(): void {
  try {
    const priceList = sale.priceList ?? store.get('setshop')
    const rounding = sale.rounding ?? el('discard_floor').value
    store.set('open_sale', { ...sale, totals: undefined, priceList, rounding })
  } catch (error) {
    store.remove('open_sale')
    console.error('The open sale is on this page alone', error)
  }
}

export function changeSale(change: Partial<Sale>): void {
  Object.assign(sale, change)
  const { member, foundBy, returnOf, otherFee } = sale
  tellFields({
    mem_id: member?.user_id,
    mememail: member?.email,
    now_pt: member?.now_pt ?? 0,
    searchmeminfo: foundBy,
    return_order_id: returnOf,
    other_fee_val: otherFee,
  })
  setText('#setshiptel', sale.pickupPhone)
  if (change.pickupPhone !== undefined) fillPair('shiptelval', change.pickupPhone)
  if (change.mailTo !== undefined) el('inputemail').value = change.mailTo
  keep()
}

export const newSale = (): void => changeSale(fresh())

export function currentBuyer(): Buyer {
  const { member, foundBy, discounts, coupons } = sale
  return { member, foundBy, discounts, coupons }
}

/** The member's id; an empty text while there is none. */
export const memberId = (): string => String(sale.member?.user_id ?? '')

/** What staff call a member. Not everybody has told a name, and after a lost answer only the number may be known. */
export const memberName = ({ info_name, username, email, user_id }: Member): string =>
  info_name || username || email || String(user_id)

const noLevel: Words = ['普通會員', 'Member']

/** The name of the member's level, on the screen and in an order. */
export const levelNames = ({ lv_name }: Member): Words => (lv_name ? [lv_name, lv_name] : noLevel)
export const levelName = (member: Member): string => levelNames(member)[0]

/** The member's level discount on a sale type, such as pre-sale, in percent. */
export const levelRate = (type: SaleType): number => Number(sale.member?.[`lv_off${type}`]) || 0
