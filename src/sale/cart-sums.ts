import { amount, amount_round, cents } from '../lib/money.ts'
import { store } from '../lib/store/store.ts'
import { currentCart } from './cart.ts'
import { sale } from './sale.ts'
import type { Cart, CartLine, Numeric, SaleType, SaleTypeAmounts } from './types.ts'

type Lines = readonly Readonly<CartLine>[]

const sum = (lines: Lines, value: (line: CartLine) => number): number =>
  lines.reduce((total, line) => total + (value(line) || 0), 0)

const money = (lines: Lines): number => amount(sum(lines, ({ item_subtotal }) => cents(item_subtotal)))
const pieces = (lines: Lines): number => sum(lines, ({ item_qty }) => Math.trunc(item_qty))

function byType(lines: Lines, total: (lines: Lines) => number): SaleTypeAmounts {
  const of = (type: SaleType) => total(lines.filter(({ itemtype }) => String(itemtype) === type))
  return { '0': of('0'), '1': of('1'), '2': of('2'), '3': of('3') }
}

/** A line without a special-price mark, such as a redemption, counts as neither special nor regular. */
export const isRegular = ({ super_price }: Pick<CartLine, 'super_price'>): boolean => String(super_price) === '0'

export function cartSums(lines: Lines) {
  const sold = lines.filter(({ item_qty, item_subtotal }) => item_qty >= 0 && item_subtotal >= 0)
  const regular = sold.filter(isRegular)
  // `item_subototal` lacks the price of the options, which is never reduced.
  const usual = sum(sold, (line) => cents(line.item_subototal) + cents(line.super_option_total) * line.item_qty)
  return {
    /** Returned lines left out. */
    sold: {
      qty: pieces(sold),
      subtotal: money(sold),
      regular: money(regular),
      subtotal_type: byType(sold, money),
      subnsptotal_type: byType(regular, money),
      item_qty_type: byType(sold, pieces),
      item_qty_nsp_type: byType(regular, pieces),
    },
    /** Returned lines taken off. */
    net: { subtotal: money(lines), regular: money(lines.filter(isRegular)) },
    /** The amount that earns points. Returned goods count at the price that earned theirs, even if less is paid back. */
    earning: amount(sum(lines, ({ sold_subtotal, item_subtotal }) => cents(sold_subtotal ?? item_subtotal))),
    /** How much the customer saves against the regular prices. */
    saving: amount_round(amount(usual - cents(money(sold)))),
    returns: lines.some(({ item_qty }) => item_qty < 0),
    /** The points that the goods cost. From `pointsUsed`, those of returned goods are taken off. */
    pointsSpent: sum(lines, ({ item_ptu, item_qty }) => (item_ptu > 0 ? item_ptu * Math.trunc(item_qty) : 0)),
    pointsUsed: sum(lines, ({ item_ptu_total }) => Number(item_ptu_total)),
    pointsEarned: amount(sum(lines, ({ item_pt_total }) => cents(item_pt_total))),
  }
}

export type CartSums = ReturnType<typeof cartSums>

/**
 * The points that an order earns: those of its lines, or one for every `unit_price` spent. When a member returns goods,
 * their points are taken off again.
 */
export function orderPoints(
  { sold, earning, pointsEarned }: CartSums,
  { set_pt, save_pt, unit_price }: Record<'set_pt' | 'save_pt' | 'unit_price', Numeric>,
  ofMember = true,
): number {
  if (Number(set_pt) !== 1) return 0
  if (Number(save_pt) !== 0) return pointsEarned
  const spent = cents(ofMember ? earning : sold.subtotal)
  return cents(unit_price) > 0 ? Math.trunc(spent / cents(unit_price)) : 0
}

/** All points that this sale earns. */
export const pointsOfOrder = (): number =>
  orderPoints(
    currentSums(),
    { set_pt: store.get('set_pt'), save_pt: store.get('save_pt'), unit_price: store.get('unit_price') },
    !!sale.returnedBy,
  )

/** How a cart is added up. An older sales screen replaces this: there, the service adds it up. */
export const adding = { sums: (cart: Cart): CartSums => cartSums(Object.values(cart)) }

let last: { cart: Cart; sums: CartSums } | undefined

/** The sums of the open cart. Many functions ask for them, so a cart is added up only once. */
export function currentSums(): CartSums {
  const cart = currentCart()
  if (last?.cart !== cart) last = { cart, sums: adding.sums(cart) }
  return last.sums
}

/** The total of one sale type. With 'nsp', lines at a special price are left out. */
export const get_cart_type_total = (item_type: SaleType, type: 'nsp' | '' = ''): number =>
  currentSums().sold[type === 'nsp' ? 'subnsptotal_type' : 'subtotal_type'][item_type] || 0

export const get_cart_type_qty = (item_type: SaleType, type: 'nsp' | '' = ''): number =>
  currentSums().sold[type === 'nsp' ? 'item_qty_nsp_type' : 'item_qty_type'][item_type] || 0
