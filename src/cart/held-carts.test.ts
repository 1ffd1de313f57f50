/*
 * Checks how carts are parked, listed, opened, marked as paid and deleted, and what happens to an
 * unplaced order, a member and a payment on the way. The tests call functions on `pos` or click
 * real buttons, then read the result from `store`, `sale` and the page. `window.confirm` is a
 * mock, and several tests change the store inside its answer, to imitate what the service or the
 * terminal does while staff are still being asked. `openShop` prepares the state before each test,
 * and requests left over are delivered after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { warn_of_taken_money } from '../credit/undo.ts'
import { append, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { listen, pos } from '../pos.ts'
import { buyAgainRows } from '../returns/buy-again.ts'
import { changeSale, sale } from '../sale/sale.ts'
import type { Cart, CartLine, Member } from '../sale/types.ts'
import { mayBecome } from '../sale/unplaced.ts'
import { deliverAll, openShop } from './cart-fixture.ts'
import { clearCartRows } from './clear-cart.ts'
import { parked } from './held-cart.ts'
import { cleanbookmark, heldCartsRows, on_opensetcart_click } from './held-carts.ts'

/**
 * Reading a parked cart works out these fields for each line. The goods have them from the start,
 * so that a cart compares as equal after it was parked and opened.
 */
const noPoints = { item_pt_total: 0, item_ptu: 0, item_ptu_total: 0 }
/**
 * `cart(1, 2)` has one piece of `A-0` and two of `A-1`. `cart(1)` and `cart(2)` have the same key
 * and differ only in the quantity.
 */
const cart = (...quantities: number[]): Cart =>
  Object.fromEntries(quantities.map((item_qty, i) => [`A-${i}`, { item_qty, ...noPoints } as CartLine]))
/**
 * The tests tell parked carts apart by their number of pieces, so the result also shows their
 * order in the list.
 */
const held = () => store.get('savecartlist').map(({ total_product }) => total_product)

listen([...heldCartsRows, ...clearCartRows, ...buyAgainRows])
beforeEach(() => void openShop())
// A request that is still under way would keep the next test from parking its cart.
afterEach(deliverAll)

it('parks a cart with its time, its member and its pieces', () => {
  // Months count from 0, so 2 is March. The stored text has no leading zeros, but a colon at its
  // end.
  const now = new Date(2024, 2, 5, 9, 7, 3)
  const [save_date, searchmeminfo] = ['2024-3-5 9:7:3:', '66000128']
  // Returned goods count as no pieces instead of being subtracted: 2 + 1 + 0 is 3.
  expect(parked(cart(2, 1, -1), now, searchmeminfo)).toEqual({
    cartlist: cart(2, 1, -1),
    save_date,
    searchmeminfo,
    total_product: 3,
  })
})

it('opens a cart without options where an older till wrote "null"', () => {
  const parkedWith = (super_option_text: string) => ({ 'A-0': { ...cart(1)['A-0'], super_option_text } as CartLine })
  // `parked` stores the lines as they are, so the text "null" is still there when the cart is
  // opened, and only reading removes it.
  store.set('savecartlist', [parked(parkedWith('null'), new Date(), '')])
  pos.opensetcart(0)
  expect(store.get('show_cart_data')).toEqual(parkedWith(''))
})

it('parks what was tapped just before, and nothing of it reaches the next customer', async () => {
  pos.addtocart('12021')
  pos.addtocart('12021')
  // Parking starts while both taps are unanswered. The test can't await it here, because it has to
  // deliver those answers first.
  const parking = pos.on_save_cart_click()
  await deliverAll()
  await parking
  expect(held()).toEqual([2])
  expect(pos.clean_meminfo).toHaveBeenCalledWith(1)
  expect(pos.upload_tmp).toHaveBeenCalled()
  // Anything that parking itself has sent is answered now, and must not put goods into the emptied
  // cart.
  await deliverAll()
  expect(store.get('show_cart_data')).toEqual({})

  // Parking an empty cart adds no entry and only shows a warning.
  await pos.on_save_cart_click()
  expect(held()).toEqual([2])
  expect(document.querySelector('.toast.warning')?.textContent).toContain('購物車未有商品!')
})

it('parks an unplaced order with its cart, and opens that order only once', async () => {
  const goods = cart(1)
  const sent = { reason: 'No answer came', order: { setrand: 'abc123' }, paidBy: 'cash', cart: goods }
  store.set('show_cart_data', goods)
  store.set('refused_order', sent)
  await pos.on_save_cart_click()
  // The order has moved out of the store and into the entry, so the next customer's sale starts
  // without it.
  expect(store.has('refused_order')).toBe(false)
  // Staff refuse to delete the entry, so it is still there to be opened below.
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  append(document.body, html`<div id="savelistarea"></div><button id="savecart_btn"></button>`)
  pos.show_held_carts()
  el('savelistarea').querySelector<HTMLElement>('.delcartlist')!.click()
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('已付款，但未完成')
  pos.opensetcart(0)
  expect([store.get('refused_order'), store.get('show_cart_data')]).toEqual([sent, goods])

  // The list keeps the cart without the unanswered order, so the same goods can be sold again.
  pos.cleancart()
  pos.opensetcart(0)
  expect([store.has('refused_order'), store.get('show_cart_data')]).toEqual([false, goods])
})

it.each([
  ['the pickup phone, and that somebody takes the goods away', { takeAway: true }, ['62345678', true]],
  [
    'only the phone of a member, who is looked up again',
    { takeAway: true, member: { user_id: '128' } as Member },
    ['62345678', false],
  ],
])('keeps with a cart %s', async (_, buyer, kept) => {
  store.set('show_cart_data', cart(1))
  changeSale({ pickupPhone: '62345678', ...buyer })
  await pos.on_save_cart_click()
  expect([sale.pickupPhone, sale.takeAway]).toEqual(['', false])
  pos.opensetcart(0)
  // Without a member, both values come back. With one, the phone comes back, but `takeAway` is
  // false although it was true when the cart was parked.
  expect([sale.pickupPhone, sale.takeAway]).toEqual(kept)

  // Another customer buys the same goods.
  pos.mark_paid_cart(store.get('sale_code'))
  pos.opensetcart(0)
  expect([sale.pickupPhone, sale.takeAway]).toEqual(['', false])
})

it('marks a cart in the list as paid once what stayed in it is sold after an order was given up', async () => {
  store.set('show_cart_data', cart(1, 2))
  await pos.on_save_cart_click()
  pos.opensetcart(0)
  const before = store.get('sale_code')
  store.set('refused_order', { reason: '', order: {}, paidBy: '', cart: cart(1), notPlaced: true })
  // The order that was given up holds `A-0`, so only the two pieces of `A-1` stay in the cart.
  const { 'A-0': _, ...others } = cart(1, 2)
  expect(await mayBecome(others)).toBe(true)
  const code = store.get('sale_code')
  expect(code).not.toBe(before)
  // The entry keeps the code it was opened with and also notes the new one. That is how a payment
  // under the new code still finds it.
  expect(store.get('savecartlist')).toMatchObject([{ sale_code: before, later_code: code }])
  pos.mark_paid_cart(code)
  expect(store.get('savecartlist')).toMatchObject([{ paid: 1 }])
})

it('opens a parked cart anew whose order is given up, as another sale', async () => {
  // Neither taken money nor early scans stand in the way here, so the test reaches the question
  // about the unplaced order.
  Object.assign(pos, { warn_of_taken_money: () => false, leave_early_scans: () => true })
  store.set('show_cart_data', cart(1))
  await pos.on_save_cart_click()
  pos.opensetcart(0)
  const before = store.get('sale_code')
  // The open cart has one more line than the parked one. Getting `cart(1)` in the end therefore
  // proves that the entry was opened anew and the old cart wasn't just left in place.
  store.set('show_cart_data', cart(1, 2))
  store.set('refused_order', { reason: '', order: {}, paidBy: '', cart: cart(1), notPlaced: true })
  const button = document.createElement('button')
  button.dataset.kvalue = '0'
  await on_opensetcart_click(button)
  expect([store.has('refused_order'), store.get('show_cart_data')]).toEqual([false, cart(1)])
  expect(store.get('sale_code')).not.toBe(before)
})

it('tells which discounts have to be given again', async () => {
  store.set('show_cart_data', cart(1))
  changeSale({
    discounts: { 1: { discount_type: '0', 'discount-percent': '10' } },
    coupons: { 0: { coupon_code: 'CASH20' } },
  })
  await pos.on_save_cart_click()
  pos.opensetcart(0)
  // The warning names both kinds: the discount by its percentage, the coupon by its code.
  expect(document.querySelector('.toast.warning')?.textContent).toContain('請再次輸入：10% OFF (預售), 優惠券CASH20')
})

it('opens a parked cart only in a shop with the same warehouse', async () => {
  pos.warn_of_taken_money = () => false
  store.set('show_cart_data', cart(1))
  store.set('shop_id', '2')
  await pos.on_save_cart_click()
  const button = document.createElement('button')
  button.dataset.kvalue = '0'
  // The cart was parked in shop 2, and this list is what ties that shop to warehouse 12.
  store.set('vela_shop', [{ shop_id: '2', shop_name: '', shop_name_en: '', warehouse_id: '12' }])
  // The refusal has to come first, while the cart is still empty: after a successful opening, an
  // empty cart could no longer show it. Shop 3 may open the cart although it isn't the shop that
  // parked it, because its warehouse is 12 as well.
  for (const [shop_id, warehouse_id, taken] of [
    ['1', '11', {}],
    ['3', '12', cart(1)],
    ['2', '12', cart(1)],
  ] as const) {
    store.set('shop_id', shop_id)
    store.set('warehouse_id', warehouse_id)
    await on_opensetcart_click(button)
    expect(store.get('show_cart_data')).toEqual(taken)
  }
})

it('opens or deletes the cart that staff were asked about, though the list comes from the service meanwhile', async () => {
  Object.assign(pos, { warn_of_taken_money: () => false, leave_early_scans: () => true })
  append(document.body, html`<div id="savelistarea"></div><button id="savecart_btn"></button>`)
  const [own, other] = [1, 2].map((quantity) => parked(cart(quantity), new Date(), ''))
  // Deleting leaves only the other cart. Opening leaves both entries and puts the one that was
  // asked about into the sale.
  for (const [button, left, opened] of [
    ['.delcartlist', [2], {}],
    ['.opensetcart', [2, 1], cart(1)],
  ] as const) {
    store.set('savecartlist', [own!])
    pos.show_held_carts()
    // While the question is open, the list is replaced: the cart moves from place 0 to 1 and gets
    // another field. Going by its old place would hit the wrong cart, and a comparison of whole
    // entries wouldn't find it.
    vi.mocked(window.confirm).mockImplementationOnce(() => {
      const noted = { ...own!, record: 'of the first generation’s service' }
      store.set('savecartlist', [other!, noted])
      return true
    })
    el('savelistarea').querySelector<HTMLElement>(button)!.click()
    // The click returns before the handler has finished, so the result is polled for.
    await vi.waitFor(() => expect([held(), store.get('show_cart_data')]).toEqual([left, opened]))
  }
})

it('asks again before it clears parked carts that came from the service while staff were asked', async () => {
  append(
    document.body,
    html`<div id="savelistarea"></div><button id="savecart_btn"></button><button id="cleanbookmark"></button>`,
  )
  const [own, other] = [1, 2].map((quantity) => parked(cart(quantity), new Date(), ''))
  store.set('savecartlist', [own!])
  // The answer is no by default and yes only the first time. The second question therefore gets a
  // no, and both carts have to stay.
  const answers = vi.mocked(window.confirm).mockReturnValue(false)
  answers.mockImplementationOnce(() => {
    store.set('savecartlist', [other!, own!])
    return true
  })
  el('cleanbookmark').click()
  await vi.waitFor(() => expect(answers).toHaveBeenCalledTimes(2))
  expect(held()).toEqual([2, 1])
})

it.each(['cleancart', 'opensetcart', 'add_order_product'])(
  'keeps a cart that the terminal has taken money for while staff were asked whether it may go: %s',
  async (name) => {
    // The real `warn_of_taken_money` is used here, because the test depends on its reading the
    // payment that appears below.
    Object.assign(pos, { warn_of_taken_money, gocheckoutbtn: () => {} })
    // The button has the name as its id and as its class, so one element serves whichever selector
    // the three handlers listen to.
    append(document.body, html`<button id="${name}" class="${name}" data-kvalue="0"></button>`)
    store.set('show_cart_data', cart(1))
    store.set('savecartlist', [parked(cart(2), new Date(), '')])
    // The terminal's payment arrives only during the question. A check made just before asking
    // would miss it, and the paid cart would be gone.
    vi.mocked(window.confirm).mockImplementationOnce(() => {
      store.set('use_macaupass_ecr_payment_array', { macaupass: { '12-7': '68.00' } })
      return true
    })
    el(name).click()
    await vi.waitFor(() => expect(vi.mocked(window.alert).mock.lastCall?.join()).toContain('此單已收款'))
    expect([store.get('show_cart_data'), held()]).toEqual([cart(1), [2]])
  },
)

it('keeps an unplaced order if staff wait for scanned codes before they open another cart', () => {
  // False from `leave_early_scans` stands for staff who want to wait for the codes. Opening then
  // has to stop before it gives up the order or replaces the cart.
  Object.assign(pos, { warn_of_taken_money: () => false, leave_early_scans: () => false })
  store.set('show_cart_data', cart(1))
  store.set('refused_order', { reason: '', order: {}, paidBy: '', cart: cart(1) })
  store.set('savecartlist', [parked(cart(2), new Date(), '')])
  const button = document.createElement('button')
  button.dataset.kvalue = '0'
  on_opensetcart_click(button)
  expect([store.has('refused_order'), store.get('show_cart_data')]).toEqual([true, cart(1)])
})

it('opens the whole parked cart although another member leaves for it', () => {
  changeSale({ member: { user_id: '204' } as Member, foundBy: '66000204' })
  // This mock empties the cart as the member leaves. The parked goods must go in after that, or
  // they would be lost.
  vi.mocked(pos.clean_meminfo).mockImplementation(() => store.set('show_cart_data', {}))
  store.set('savecartlist', [parked(cart(1), new Date(), '66000128')])
  pos.opensetcart(0)
  expect(store.get('show_cart_data')).toEqual(cart(1))
  expect(pos.clean_meminfo).toHaveBeenCalled()
})

it.each([
  ['', {}, ['66000128', '62345678', true]],
  ['66000128', {}, ['66000128', '62345678', true]],
  ['ctoken128', { mem_id: '128' }, ['66000128', '62345678', true]],
  ['66000204', {}, ['', '', false]],
])(
  'keeps a member who has no goods yet as a cart parked for “%s” is opened, unless that is somebody else',
  (searchmeminfo, owner, expected) => {
    // The discounts are compared by identity below, so the sale has to keep this very object. The
    // member is recognised by an equal `foundBy` or by `mem_id`: `ctoken128` differs from
    // 66000128, but the id 128 matches. An entry for 66000204 belongs to somebody else, and phone
    // and discounts go.
    const discounts = { 0: { discount_type: '0', 'discount-percent': '10' } }
    changeSale({ member: { user_id: '128' } as Member, foundBy: '66000128', pickupPhone: '62345678', discounts })
    store.set('savecartlist', [{ ...parked(cart(1), new Date(), searchmeminfo), ...owner }])
    pos.opensetcart(0)
    expect([sale.foundBy, sale.pickupPhone, sale.discounts === discounts]).toEqual(expected)
  },
)

it('opens a parked cart with its member, and keeps or deletes its entry as the setting says', () => {
  put(document.body, html`<div id="savelistarea"></div><input id="tmp_cart_auto_clean" value="0">`)
  store.set(
    'savecartlist',
    [1, 2, 3].map((quantity) => parked(cart(quantity), new Date(), quantity === 2 ? '66000128' : '')),
  )
  // Place 1 holds the cart with two pieces, the only one parked with a member. As the setting is
  // 0, its entry stays after opening.
  pos.opensetcart(1)
  expect(store.get('show_cart_data')).toEqual(cart(2))
  expect(pos.addmyidfn).toHaveBeenCalledWith('66000128')
  expect(held()).toEqual([1, 2, 3])

  // With 1, the same opening takes the entry out of the list, and the other two keep their order.
  el('tmp_cart_auto_clean').value = '1'
  pos.opensetcart(1)
  expect(held()).toEqual([1, 3])
  // The `s` flag lets the dots match line breaks too, as the two rows of the list may be on
  // different lines.
  expect(el('savelistarea').textContent).toMatch(/: 1 件.*: 3 件/s)
  cleanbookmark()
  expect(held()).toEqual([])
})

it('shows which parked carts were paid, and asks before their goods are sold once more', async () => {
  append(document.body, html`<div id="savelistarea"></div>`)
  pos.warn_of_taken_money = () => false
  store.set('show_cart_data', cart(1))
  await pos.on_save_cart_click()
  pos.opensetcart(0)
  const code = store.get('sale_code')
  // The entry is found by the code of the sale that opened it, and the list on the page is drawn
  // again with the mark.
  pos.mark_paid_cart(code)
  expect(el('savelistarea').textContent).toContain('已付款')
  await on_opensetcart_click(el('savelistarea').querySelector<HTMLElement>('.opensetcart')!)
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('是否再次出售')
  // The second sale has another code, so late money for the first can't pay for it.
  expect([store.get('show_cart_data'), store.get('sale_code') === code]).toEqual([cart(1), false])
})

it('clears the cart, and with it what was still on its way', async () => {
  const payment = vi.mocked(pos.reset_payment)
  // The tap has no answer yet when the cart is cleared. Its answer comes afterwards and must not
  // bring the product back.
  pos.addtocart('12021')
  pos.cleancart()
  await deliverAll()
  expect(store.get('show_cart_data')).toEqual({})
  // Clearing resets the payment once, and the late answer doesn't reset it again.
  expect(payment).toHaveBeenCalledOnce()
})
