/*
 * Tests how quantity, price, sale type and removal change the cart lines, and what follows from
 * this for points, notices and requests. The edits go through `pos` and the page handlers, and the
 * results are read back from the cart in the store. Before each test, the shop is opened and the
 * cart gets four lines, though some tests then store a cart of their own. The clock is faked, so
 * delayed work runs only when a test advances the time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import { changeSale } from '../sale/sale.ts'
import type { Cart, CartLine, Member, UnplacedOrder } from '../sale/types.ts'
import { onTheirWay, openShop } from './cart-fixture.ts'
import { on_cartitem_price_click, on_chgpricebtn_click } from './line-dialogs.ts'
import { change_sale_type, reset_product_price } from './line-edits.ts'
import { on_cartitem_qty_change } from './line-panel.ts'
import { chkaddtocart, stopaddtocart } from './line-quantity.ts'

/**
 * The amounts belong together: 20 plus 5 for options is the item price of 25, and 2 pieces make
 * 50. The totals expected below are worked out from these, so a change here changes them too.
 */
const line = (more: Partial<CartLine> = {}): CartLine =>
  ({
    item_qty: 2,
    item_price: 25,
    nowprice: 20,
    super_option_total: 5,
    item_subtotal: 50,
    itemtype: '2',
    item_ptu: 0,
    ...more,
  }) as CartLine
/**
 * Reads the store anew on each call, as an edit may replace the line. It gives undefined once the
 * line is removed.
 */
const held = (key: string) => currentCart()[key]

beforeEach(() => {
  openShop()
  vi.useFakeTimers()
  // The four lines are equal and their keys overlap, so an edit that matched only part of a key
  // would show up on a wrong line.
  store.set('show_cart_data', { 'A-1': line(), 'A-1:01': line(), 'ap-1': line(), 'pt2-1': line() })
})
afterEach(() => void vi.useRealTimers())

it.each(['A-1', 'A-1:01', 'ap-1', 'pt2-1'])('only the line %s changes, by its whole key', async (key) => {
  const others = () => Object.entries(currentCart()).filter(([other]) => other !== key)
  const before = others()
  // Here a product line goes by its row, without `A-`, while add-ons and redemptions keep their
  // prefix. The other two calls take the whole key. 7 pieces at 25 give the 175 below.
  pos.addtocart(key.replace('A-', ''), '7', 0)
  await change_sale_type(key)
  // Staff can't change the sale type of add-ons and redemptions.
  expect(held(key)).toMatchObject({ item_qty: 7, itemtype: key.startsWith('A-') ? 0 : '2', item_subtotal: 175 })
  pos.removecart(key)
  expect(held(key)).toBeUndefined()
  expect(others()).toEqual(before)
})

it('tells what has gone with the last product, but not after staff have cleared the sale', () => {
  const notices = () => document.querySelectorAll('.toast.warning')
  const begin = () =>
    changeSale({ member: { info_name: '陳大文' } as Member, coupons: { 0: { coupon_code: 'TEA10' } } })
  begin()
  for (const key of ['A-1', 'A-1:01', 'ap-1']) pos.removecart(key)
  expect(notices()).toHaveLength(0)
  pos.removecart('pt2-1')
  expect(notices()[0]?.textContent).toMatch(/會員陳大文、優惠券TEA10$/)
  // The count stays at 1 because the notice from the last removal is still on the page, and
  // clearing adds none.
  begin()
  pos.cleancart()
  expect(notices()).toHaveLength(1)
})

it('sells at a typed price, and at the catalogue’s again', () => {
  // The options come on top of the typed price: 33.3 + 5 = 38.3, and twice that is 76.6. The
  // `_nochg` fields keep the catalogue's 25 and 50.
  pos.chgcartitemprice('A-1', '33.3')
  expect(held('A-1')).toMatchObject({
    price_change: 1,
    nowprice: 33.3,
    item_price: 38.3,
    item_subtotal: 76.6,
    item_price_nochg: 25,
    item_subtotal_nochg: 50,
  })
  reset_product_price('A-1')
  expect(held('A-1')).toMatchObject({ price_change: 0 })
})

it('offers the price without the options, which come on top again', () => {
  put(
    document.body,
    html`<ul id="cartarea" data-line="A-1"></ul>
    <dialog id="c_chgprice"><p id="cnewprice_item"></p><input id="cnewprice"><input id="cnewprices"></dialog>`,
  )
  on_cartitem_price_click(el('cartarea'))
  on_chgpricebtn_click()
  expect(held('A-1')).toMatchObject({ nowprice: 20, item_price: 25 })
})

it('earns points by the typed price, and by the catalogue’s again once that is restored', () => {
  store.set('save_pt', 1)
  store.set('unit_price', 10)
  store.set('show_cart_data', { 'A-12021': line({ stock_id: '12021', nowprice: 30 }) })
  // Points count the options too, at one per 10 spent: 2 × (5 + 5) = 20 gives 2, and a third piece
  // gives 3. At the restored price, 3 × (30 + 5) = 105 gives 10, as the rest is dropped.
  pos.chgcartitemprice('A-12021', '5')
  expect(held('A-12021')).toMatchObject({ item_pt_total: 2 })
  pos.step_quantity('A-12021', 1)
  expect(held('A-12021')).toMatchObject({ item_pt_total: 3 })
  reset_product_price('A-12021')
  expect(held('A-12021')).toMatchObject({ nowprice: 30, item_pt_total: 10 })
})

it.each(['abc', '-5', ' '])('refuses %o as a price and as a quantity, with a message', (typed) => {
  pos.chgcartitemprice('A-1', typed)
  pos.addtocart('1', typed, 0)
  expect(window.alert).toHaveBeenCalledTimes(2)
  // Compared with a fresh line, so a refused entry may not leave a changed price or total behind.
  expect(held('A-1')).toEqual(line())
})

it('shows the quantity that a line keeps when the typed one is refused', () => {
  put(document.body, html`<p data-line="A-1"><input id="cartitem_qty" placeholder="2" value="0.5"></p>`)
  on_cartitem_qty_change(el('cartitem_qty'))
  expect(window.alert).toHaveBeenCalledOnce()
  expect(el('cartitem_qty').value).toBe('2')
})

it('follows each press of a button, and asks the service once for a burst on each line', () => {
  for (let i = 0; i < 3; i++) pos.step_quantity('A-1', 1)
  pos.step_quantity('ap-1', -1)
  pos.step_quantity('ap-1', -1)
  // Three presses take 2 to 5. The second press down on the add-on has no effect, since the
  // buttons stop at 1.
  expect([held('A-1')!.item_qty, held('ap-1')!.item_qty]).toEqual([5, 1])
  vi.advanceTimersByTime(1999)
  expect(onTheirWay).toHaveLength(0)
  vi.advanceTimersByTime(1)
  expect(onTheirWay).toHaveLength(2)
})

it('adds what is scanned while staff are asked about paid goods to the typed quantity', async () => {
  store.set('refused_order', { cart: { 'A-1': line() }, order: {}, notPlaced: true } as unknown as UnplacedOrder)
  // The scan happens inside the question: the line grows from 2 to 5 before staff agree. Typing 1
  // over 2 meant one piece less, so 4 must remain, not 1.
  vi.mocked(window.confirm).mockImplementation(() => {
    store.set('show_cart_data', { 'A-1': line({ item_qty: 5 }) })
    return true
  })
  pos.addtocart('1', '1', 0)
  await vi.waitFor(() => expect(held('A-1')!.item_qty).toBe(4))
})

it('takes a quantity over from the page half a second later, unless it is stopped', () => {
  put(document.body, html`<b id="shown">6</b>`)
  for (const key of ['1', 'ap-1']) {
    chkaddtocart(key, 'shown')
    vi.advanceTimersByTime(499)
    // Stopped one millisecond before the half second is over, so the add-on keeps its 2 pieces
    // while the product has taken over the 6.
    if (key === 'ap-1') stopaddtocart()
    vi.advanceTimersByTime(1)
  }
  expect([held('A-1')!.item_qty, held('ap-1')!.item_qty]).toEqual([6, 2])
})

it('asks for nothing once a line is gone', () => {
  pos.step_quantity('A-1', 1)
  pos.removecart('A-1')
  const asked = onTheirWay.length
  // Well past the two seconds after which a changed quantity is asked about, so a request still
  // waiting would have gone out.
  vi.advanceTimersByTime(5000)
  expect(onTheirWay).toHaveLength(asked)
})

it('leaves a return with its lines, its fee and its order', () => {
  put(document.body, html`<input id="return_order_id" value="77"><input id="other_fee_val" value="5">`)
  const points = { 'pt-2': line({ item_ptu: 30 }), 'pt0-3': line({ pt_use_val: 1 }) }
  const cart: Cart = { 'A-1': line(), 'B-1': line({ item_qty: -1 }), ...points }
  store.set('show_cart_data', cart)
  // Without an argument, only the returned line goes, and the points lines stay. With 1, they go
  // as well.
  pos.remove_return_product()
  expect(Object.keys(currentCart())).toEqual(['A-1', 'pt-2', 'pt0-3'])
  expect([...document.querySelectorAll('input')].map(({ value }) => value)).toEqual(['0', '0'])
  pos.remove_return_product(1)
  expect(Object.keys(currentCart())).toEqual(['A-1'])
})
