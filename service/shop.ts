import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import type { Coupon } from '../src/promotions/coupons.ts'
import type { StockRecord } from '../src/sale/types.ts'
import { Realtime } from './devices/realtime.ts'
import type { Fields, Value } from './form.ts'
import { type Lockers, sampleLockers } from './lockers/parcels.ts'
import { sampleCoupons } from './members/coupons.ts'
import { type Member, sampleMembers } from './members/members.ts'
import type { KeptCart } from './older/cart.ts'
import type { Order } from './orders/orders.ts'
import { type StaffMember, sampleStates, staff } from './staff/staff.ts'
import type { Sheet } from './stock-take/stock-take.ts'
import { type Handover, sampleHandovers, type Taking } from './takings/takings.ts'

/** What the shop saves in its file. */
export interface Kept {
  /** Staff e-mail to the tokens of that account's one valid sign-in. */
  signedIn: Record<string, { getToken: string; myToken: string }>
  /** Stock id to what has changed about that stock since the shop opened. */
  stock: Record<string, Partial<StockRecord>>
  members: Member[]
  coupons: Coupon[]
  orders: Order[]
  /** The orders from before the shop opened. */
  past?: Order[]
  /**
   * Staff e-mail to what follows that person from device to device: settings, held carts, saved search words. For the first two
   * generations of sales screens, ` styles` stands behind the e-mail.
   */
  staffStates: Record<string, Record<string, string>>
  /** Number of a payment by stored credit to whose it was, its amount, and the code of the sale that it was spent on, or `returned`. */
  credits: Record<string, { member: string; amount: string; spent?: string }>
  /** The stored credit that was sold: to whom, which package, and how it was paid. */
  topUps: { member: string; voucher_id: string; voucher_pay: string }[]
  /** All money that moved, and the ends of the shifts. */
  takings?: Taking[]
  handovers: Handover[]
  /** The stock-take sheets, the newest first. */
  sheets?: Sheet[]
  lockers: Lockers
  /** Kind, date, time and invoice number of each terminal transaction, to its amount. */
  charges: Record<string, string>
}

const fresh = (): Kept => ({
  signedIn: {},
  stock: {},
  staffStates: structuredClone(sampleStates),
  members: structuredClone([...sampleMembers]),
  coupons: structuredClone([...sampleCoupons]),
  orders: [],
  credits: {},
  topUps: [],
  handovers: structuredClone(sampleHandovers),
  lockers: sampleLockers(),
  charges: {},
})

export class Shop {
  kept = fresh()
  /** Staff e-mail to the cart whose stock was checked last, and the code of the sale that it became. */
  readonly checked = new Map<string, { cart?: Value; setrand?: Value }>()
  /** Staff e-mail to the cart that the shop keeps for a sales screen of the first generation. */
  readonly carts = new Map<string, KeptCart>()
  /** Sales screen to what a customer display shows of it. */
  readonly views = new Map<string, Fields>()
  /** The phones that a code was texted to, to be bound to a member. */
  readonly texted = new Set<string>()
  /** An order that comes twice is taken once. Not every service does that. */
  knowsRepeats = true
  readonly products: number
  readonly realtime = new Realtime()
  /** Where mails come out. */
  mail: (text: string) => void = () => {}
  readonly #file: string | undefined

  constructor(file?: string, products = 0) {
    this.#file = file
    this.products = products
    try {
      if (file) this.kept = { ...fresh(), ...JSON.parse(readFileSync(file, 'utf8')) }
    } catch {
      // There is no file yet, or it is damaged: the shop starts afresh.
    }
  }

  reset(): void {
    this.kept = fresh()
    this.knowsRepeats = true
    this.checked.clear()
    this.carts.clear()
    this.views.clear()
    this.texted.clear()
    this.save()
  }

  save(): void {
    if (!this.#file) return
    mkdirSync(dirname(this.#file), { recursive: true })
    writeFileSync(this.#file, JSON.stringify(this.kept))
  }

  /** Whose valid sign-in a token belongs to. */
  whoHas(token: unknown): StaffMember | undefined {
    const held = Object.entries(this.kept.signedIn).find(
      ([, { getToken, myToken }]) => token === getToken || token === myToken,
    )
    return held && staff.find(({ email }) => email === held[0])
  }
}
