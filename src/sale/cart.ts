import { isOn } from '../lib/lists.ts'
import { numeric } from '../lib/money.ts'
import { afterFrame } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos, run } from '../pos.ts'
import { codeOfSale } from './code.ts'
import type { Cart } from './types.ts'

/** A changed cart that isn't written yet, and the one on the device that it takes the place of. */
let unwritten: { cart: Cart; before: Cart } | undefined

export function currentCart(): Cart {
  const stored = store.get('show_cart_data')
  // Another tab may have written one meanwhile: what it has sold would come back.
  return unwritten?.before === stored ? unwritten.cart : stored
}

/** A gift follows from the cart. With nothing else in it, nothing is sold. */
export const isGift = ({ discount_product }: Cart[string]): boolean => isOn(discount_product)
export const hasGoods = (cart: Cart): boolean => Object.values(cart).some((line) => !isGift(line))

let working = 0
let isNew = false

/** Several changes of the cart, drawn and reckoned once. */
export function together(work: () => void): void {
  working++
  try {
    work()
  } finally {
    working--
    if (!working && isNew) {
      isNew = false
      pos.cart_changed()
    }
  }
}

/** Has the cart drawn and reckoned, though it may be the same: what it depends on has changed. */
export const drawAnew = (): void =>
  together(() => {
    isNew = true
  })

/** Puts another cart in the place of this one, by somebody who has ended its sale or goes on with it. */
export function replaceCart(cart: Cart): void {
  together(() => {
    isNew = true
    unwritten = undefined
    store.set('show_cart_data', cart)
    // It tells the goods from the same ones of another customer.
    if (hasGoods(cart)) codeOfSale()
  })
}

/** Should the device have no room for it, the cart is the one before again. */
export function writeCart(): void {
  if (!unwritten) return
  const cart = currentCart()
  unwritten = undefined
  try {
    store.set('show_cart_data', cart)
  } catch (error) {
    drawAnew()
    throw error
  }
}

/** Nothing that was tapped leaves with the page. */
export function writeCartInTime(): void {
  for (const event of ['visibilitychange', 'pagehide']) window.addEventListener(event, writeCart)
}

/** A long cart takes its time to write, and would hold up the frame that shows it. */
const writeSoon = (): Promise<void> => afterFrame().then(writeCart)

/**
 * The way to change the cart: as it stands at this moment, for nobody keeps a copy while waiting for an answer.
 * Drawing, sums and totals follow by themselves. Once all goods have left, so has the customer.
 */
export function changeCart(change: (cart: Cart) => Cart): void {
  const before = currentCart()
  const after = change(before)
  if (after === before) return
  together(() => {
    // A page out of sight draws none, and may end, or leave the cart to another tab, without a word.
    if (hasGoods(before) && hasGoods(after) && !document.hidden) {
      drawAnew()
      unwritten = { cart: after, before: store.get('show_cart_data') }
      run([writeSoon])
    } else replaceCart(after)
    if (hasGoods(before) && !hasGoods(after)) pos.end_sale()
  })
}

/** A line with other values; the very same line where they are what it holds already, so that nobody draws it again. */
export const changed = <Line extends object>(line: Line, values: Partial<Line>): Line =>
  Object.entries(values).every(([name, value]) => line[name as keyof Line] === value) ? line : { ...line, ...values }

/** The same record where no entry has become another one. */
export function changedValues<Value>(
  record: { readonly [key: string]: Value },
  change: (value: Value, key: string) => Value,
): Record<string, Value> {
  const entries = Object.entries(record).map(([key, value]) => [key, change(value, key)] as const)
  return entries.every(([key, value]) => record[key] === value)
    ? (record as Record<string, Value>)
    : Object.fromEntries(entries)
}

/** The cart without some of its lines; the same one where there are none of them. */
export function without(cart: Cart, leaves: (line: Cart[string], key: string) => boolean): Cart {
  const lines = Object.entries(cart)
  const left = lines.filter(([key, line]) => !leaves(line, key))
  return left.length === lines.length ? cart : Object.fromEntries(left)
}

/**
 * What a row and its controls are named by: the cart key, of sale lines without its `A-`,
 * so that a plain line is named by its stock id.
 */
export const rowOf = (key: string): string => key.replace(/^A-/, '')

export const keyOf = (row: string): string => (/^(?:A-|B-|d_|ap-|pt\d*-)/.test(row) ? row : `A-${row}`)

/** The cart key of the line that a control is about. It stands on the row, panel or dialog around the control. */
export const lineAround = (control: Element): string => control.closest<HTMLElement>('[data-line]')?.dataset.line ?? ''

const numbers = [
  ...['item_qty', 'item_price', 'item_o_price', 'item_subtotal', 'item_subototal', 'item_inStock'],
  ...['item_pt', 'item_pt_total', 'item_ptu', 'item_ptu_total', 'super_option_total', 'price_change', 'pt_use_val'],
] as const

/** A cart from outside: parked carts and past orders may hold their numbers as texts, and 5 + 1 is no 51. */
export const readCart = (cart: Cart): Cart =>
  Object.fromEntries(
    Object.entries(cart).map(([key, line]) => {
      const texts = numbers.filter((name) => typeof (line as never)[name] === 'string')
      return [key, { ...line, ...Object.fromEntries(texts.map((name) => [name, numeric((line as never)[name]) || 0])) }]
    }),
  )
