/*
 * Checks when a changed cart is written to the device, and what is shown if that fails. Each test
 * starts with a stored cart of one piece, and compares it with the cart in memory or the one drawn
 * last.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { afterFrame } from '../lib/page/page.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { changeCart, currentCart, replaceCart, writeCartInTime } from './cart.ts'
import type { Cart } from './types.ts'

const cart = (item_qty: number) => ({ 'A-1': { item_qty } }) as unknown as Cart
const written = () => JSON.parse(localStorage.getItem('show_cart_data')!)

/** The cart as it was drawn last. */
let shown: Cart

beforeEach(() => {
  // The stubs come first, because `replaceCart` calls `pos.cart_changed`.
  Object.assign(pos, silent('end_sale'), { cart_changed: () => (shown = currentCart()) })
  replaceCart(cart(1))
})

afterEach(() => {
  vi.restoreAllMocks()
  // Without the test's own property, `document.hidden` has its usual value again for the next
  // test.
  Reflect.deleteProperty(document, 'hidden')
})

it('writes a changed cart after the next frame, but at once in a hidden page, which may be closed at any time', async () => {
  changeCart(() => cart(2))
  expect(written()).toEqual(cart(1))
  await afterFrame()
  expect(written()).toEqual(cart(2))
  Object.defineProperty(document, 'hidden', { configurable: true, value: true })
  changeCart(() => cart(3))
  expect(written()).toEqual(cart(3))
})

it('shows the stored cart again if a full device has no room for the changed one', () => {
  writeCartInTime()
  changeCart(() => cart(2))
  expect(shown).toEqual(cart(2))
  vi.spyOn(JSON, 'stringify').mockImplementation(() => {
    throw new Error('No room')
  })
  // `writeCart` drops the unwritten cart before it stores, so the redraw after the error finds the
  // old one.
  expect(() => window.dispatchEvent(new Event('visibilitychange'))).toThrow('No room')
  expect([shown, currentCart()]).toEqual([cart(1), cart(1)])
})
