import type { Totals } from '../checkout/totals.ts'
import { setText, tellFields } from '../lib/page/page.ts'
import type { Words } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import type { Member, SaleType } from './types.ts'

/** What staff, a level or a coupon takes off one sale type: see `slots.ts`. */
type Slots = Partial<Record<SaleType, Record<string, string>>>

/** The open sale, but for its cart and the money taken for it, which have records of their own. */
export interface Sale {
  member?: Member
  /** What the member was looked up by. */
  foundBy: string
  /** A customer who is no member takes the goods away. */
  takeAway: boolean
  /** Whom to call when the goods are ready. */
  pickupPhone: string
  discounts: Slots
  coupons: Slots
  /** The order that goods are taken back from; '0' in an ordinary sale. */
  returnOf: string
  /** The member who bought them; empty for a walk-in customer, who got no points for them. */
  returnedBy: string
  otherFee: string
  /** Payments of an order that staff gave up without knowing whether it stands: they pay for no other one. */
  givenUp: readonly string[]
  /** What all of it comes to. */
  totals?: Totals
}

const fresh = (): Sale => ({
  member: undefined,
  foundBy: '',
  takeAway: false,
  pickupPhone: '',
  discounts: {},
  coupons: {},
  returnOf: '0',
  returnedBy: '',
  otherFee: '0',
  givenUp: [],
  totals: undefined,
})

export const sale: Sale = fresh()

/** The totals are added up anew on each page. A full device sells on: what it kept is no longer true, and goes. */
function keep(): void {
  try {
    store.set('open_sale', { ...sale, totals: undefined })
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
  keep()
}

/** The next customer's sale has nothing of this one. */
export const newSale = (): void => changeSale(fresh())

/** The member's id; an empty text while there is none. */
export const memberId = (): string => String(sale.member?.user_id ?? '')

const noLevel: Words = ['普通會員', 'Member']

/** What the screen calls the member's level, and what the order does. */
export const levelNames = ({ lv_name }: Member): Words => (lv_name ? [lv_name, lv_name] : noLevel)
export const levelName = (member: Member): string => levelNames(member)[0]

/** What the member's level takes off a sale type, in percent. */
export const levelRate = (type: SaleType): number => Number(sale.member?.[`lv_off${type}`]) || 0
