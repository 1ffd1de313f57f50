import { isOn } from '../lib/lists.ts'
import { numeric } from '../lib/money.ts'
import { afterFrame } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos, run } from '../pos.ts'
import { codeOfSale } from './code.ts'
import type { Cart } from './types.ts'

/** A changed cart that is still to be written to the device, and the stored one that it will replace. */
let unwritten: { cart: Cart; before: Cart } | undefined

export function currentCart(): Cart {
  const stored = store.get('show_cart_data')
  // If another tab has signed out and removed the cart, our copy would bring it back for the next cashier.
  return unwritten?.before === stored ? unwritten.cart : stored
}

/** Gifts come with other goods, so a cart with gifts alone sells nothing. */
export const isGift = ({ discount_product }: Cart[string]): boolean => isOn(discount_product)
export const hasGoods = (cart: Cart): boolean => Object.values(cart).some((line) => !isGift(line))

let working = 0
let isNew = false

/** Makes several changes to the cart, and draws it and adds it up only once. */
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

/** Draws the cart and adds it up again, even if its lines are the same. */
export const drawAnew = (): void =>
  together(() => {
    isNew = true
  })

/** Replaces the whole cart. The caller decides whether the sale ends, too. */
export function replaceCart(cart: Cart): void {
  together(() => {
    isNew = true
    unwritten = undefined
    store.set('show_cart_data', cart)
    // Two customers may buy the same goods. The code tells their sales apart.
    if (hasGoods(cart)) codeOfSale()
  })
}

/** If the device has no room for the changed cart, the one before it is shown again. */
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

/** Writes the cart before the page is closed or hidden, so that no tap is lost. */
export function writeCartInTime(): void {
  for (const event of ['visibilitychange', 'pagehide']) window.addEventListener(event, writeCart)
}

/** It takes time to write a long cart. So the page shows it first, and writes it afterwards. */
const writeSoon = (): Promise<void> => afterFrame().then(writeCart)

/**
 * Changes the cart, draws it and adds it up. When its last goods are removed, the sale ends. `change` gets the newest cart: a
 * copy from before a request would undo later taps.
 */
export function changeCart(change: (cart: Cart) => Cart): void {
  const before = currentCart()
  const after = change(before)
  if (after === before) return
  together(() => {
    // A hidden page may be closed without notice, so there the cart is written at once.
    if (hasGoods(before) && hasGoods(after) && !document.hidden) {
      drawAnew()
      unwritten = { cart: after, before: store.get('show_cart_data') }
      run([writeSoon])
    } else replaceCart(after)
    if (hasGoods(before) && !hasGoods(after)) pos.end_sale()
  })
}

/** A line with other values. If it holds them already, the same object comes back, and its row isn't drawn again. */
export const changed = <Line extends object>(line: Line, values: Partial<Line>): Line =>
  Object.entries(values).every(([name, value]) => line[name as keyof Line] === value) ? line : { ...line, ...values }

/** Changes the entries of a record. If none differs, the same object comes back. */
export function changedValues<Value>(
  record: { readonly [key: string]: Value },
  change: (value: Value, key: string) => Value,
): Record<string, Value> {
  const entries = Object.entries(record).map(([key, value]) => [key, change(value, key)] as const)
  return entries.every(([key, value]) => record[key] === value)
    ? (record as Record<string, Value>)
    : Object.fromEntries(entries)
}

/** The cart without some of its lines. If it has none of them, the same object comes back. */
export function without(cart: Cart, leaves: (line: Cart[string], key: string) => boolean): Cart {
  const lines = Object.entries(cart)
  const left = lines.filter(([key, line]) => !leaves(line, key))
  return left.length === lines.length ? cart : Object.fromEntries(left)
}

/**
 * The name of a row and of its controls: the cart key. Sale lines lose their `A-`, so a plain line is named by its
 * stock id.
 */
export const rowOf = (key: string): string => key.replace(/^A-/, '')

export const keyOf = (row: string): string => (/^(?:A-|B-|d_|ap-|pt\d*-)/.test(row) ? row : `A-${row}`)

/** The cart key of the line that a control belongs to. The row, panel or dialog around the control holds it. */
export const lineAround = (control: Element): string => control.closest<HTMLElement>('[data-line]')?.dataset.line ?? ''

const numbers = [
  ...['item_qty', 'item_price', 'item_o_price', 'item_subtotal', 'item_subototal', 'item_inStock'],
  ...['item_pt', 'item_pt_total', 'item_ptu', 'item_ptu_total', 'super_option_total', 'price_change', 'pt_use_val'],
] as const

/** Reads a cart from outside. Parked carts and past orders may hold numbers as texts, and '5' + 1 would make 51. */
export const readCart = (cart: Cart): Cart =>
  Object.fromEntries(
    Object.entries(cart).map(([key, line]) => {
      const texts = numbers.filter((name) => typeof (line as never)[name] === 'string')
      const read = Object.fromEntries(texts.map((name) => [name, numeric((line as never)[name]) || 0]))
      // Older tills have parked "null" where nothing was chosen.
      const unchosen = line.super_option_text === 'null' && { super_option_text: '' }
      return [key, { ...line, ...read, ...unchosen }]
    }),
  )
