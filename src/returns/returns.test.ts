/*
 * Runs returns and repeated orders through the functions that staff's clicks and scans reach,
 * against a shop whose orders the tests change under way, as another till would. Many tests open
 * an order with `open`, tick lines by position with `tick`, and put them into the cart with
 * `return_product_add`. They then read the cart, the sale or the questions asked. The cart, the
 * sale and the page are shared state that each step builds on, so the order of the calls matters.
 * `pos` gets mocks for parts outside returns, and some tests put in functions that act.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { amounts, change, findOrder } from '../../service/orders/order-book.ts'
import { stock } from '../../service/products/catalogue.ts'
import { Shop } from '../../service/shop.ts'
import { cart_row } from '../cart/cart-row.ts'
import * as cart from '../cart/clear-cart.ts'
import { reprice } from '../cart/reprice.ts'
import { handlePosBarcode } from '../input/scan-target.ts'
import { isTypedOver, selectText } from '../lib/page/fields.ts'
import { html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import type { OrderLine } from '../orders/order.ts'
import { openOrders } from '../orders/orders-fixture.ts'
import { showFragments, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { type Item, items } from '../products/items.ts'
import { changeCart, currentCart } from '../sale/cart.ts'
import { changeSale, memberId, newSale, sale } from '../sale/sale.ts'
import type { Member } from '../sale/types.ts'
import { add_order_product } from './buy-again.ts'
import { returnables, returnLine } from './return-line.ts'
import {
  check_return,
  on_cancel_return_product_click,
  on_return_product_click,
  on_select_return_product_checkbox_click,
  return_product_add,
  returnsRows,
  tick_returned,
} from './returns.ts'

/**
 * Three pieces whose 5 points are for the whole line, as `pointsOf` falls back on `item_pt` where
 * there is no total. They can't be split evenly, which the tests below need.
 */
const line = (change: Partial<OrderLine>) =>
  ({
    stock_id: '1',
    item_qty: '3',
    item_price: '33.30',
    item_pt: '5',
    item_ptu: '12.3',
    super_price: 0,
    ...change,
  }) as OrderLine

it('takes back what is left of each line, at its price and under a key of its own', () => {
  const rows = returnables(
    {
      'A-1': line({ return_val: '1' }),
      // The same stock with other options has a quantity of its own.
      'A-1:00': line({ item_qty: 1 }),
      'pt-1': line({ item_qty: 1 }),
      'A-2_3': line({ package_val: 1, package_items_chk: 'A-2_3' }),
      'A-4': line({ return_val: 3 }),
      'B-5': line({ item_qty: -1 }),
    },
    { 'B-1': { item_qty: -1 } } as never,
  )
  // `A-1` has two of three pieces left, but the cart takes back one, so it is ticked with a
  // quantity of 1. `A-4` has come back in full, and `B-5` is itself a return, so both are missing.
  expect(rows.map(({ key, left, quantity, ticked }) => [key, left, quantity, ticked])).toEqual([
    ['B-1', 2, 1, true],
    ['B-1:00', 1, 1, false],
    ['B-pt-1', 1, 1, false],
    ['B-2_3', 3, 3, false],
  ])
  // One piece came back before. Of 5 points, three pieces earned 5 and the first one 1, since 5 /
  // 3 is cut to 1, so two pieces take back 4.
  expect(returnLine({ ...rows[0]!, quantity: 2 }, '128')).toMatchObject({
    item_qty: -2,
    item_subtotal: -66.6,
    item_pt_total: -4,
    item_ptu_total: -24.6,
    cs_id: 0,
  })
})

it.each([
  ['128', [-1, -2, -2]],
  ['', [0, 0, 0]],
])('takes the points back that member “%s” got for the pieces, the last one’s being what is left', (member, points) => {
  // Each turn returns one more piece. Cut to whole points, one, two and three pieces earned 1, 3
  // and 5, so the steps are 1, 2 and 2.
  const back = [0, 1, 2].map((return_val) => {
    const [row] = returnables({ 'A-1': line({ return_val }) }, {})
    return returnLine({ ...row!, quantity: 1 }, member).item_pt_total
  })
  expect(back).toEqual(points)
})

let desk: ReturnType<typeof openOrders>
beforeEach(() => {
  desk = openOrders()
  showFragments('returns/returns')
  store.set('warehouse_id', '11')
  // The last test may have written its cart late.
  store.remove('show_cart_data')
  const others = ['cart_changed', 'update_cart', 'addmyidfn', 'updateAmount', 'end_sale', 'forget_change']
  Object.assign(pos, cart, silent(...others, 'clean_meminfo', 'show_buyer', 'label_discounts', 'warn_of_taken_money'))
})

const rowsLeft = () => all('.stepper small').map(({ textContent }) => textContent)
const open = async (id: string) => {
  await pos.viewhistory(id)
  await on_return_product_click(el('return_product'))
}
/**
 * Toggles: a second call with the same position unticks the line. Positions count the lines shown,
 * and those without pieces left aren't.
 */
const tick = (at: number) => on_select_return_product_checkbox_click(all('.select_return_product_checkbox')[at]!)

it('begins no return with nothing ticked, with a fee that is no number, or for more than the customer paid', async () => {
  await open('109005')
  await return_product_add()
  tick(0)
  el('other_fee').value = '6,8'
  await return_product_add()
  // The right fee is 13.6: 6.8 would be for one piece, 20.4 for three.
  for (const fee of ['0', '6.8', '20.4']) {
    el('other_fee').value = fee
    vi.mocked(window.confirm).mockReturnValueOnce(false)
    await return_product_add()
    // A fee that is too high is questioned as well: 20.4 would pay back $115.60, less than the
    // customer paid.
    expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('paid $122.40')
  }
  expect([currentCart(), sale.returnOf]).toEqual([{}, '0'])
  el('other_fee').value = '6.8'
  await return_product_add()
  expect(Object.keys(currentCart())).toEqual(['B-11011'])
  expect([sale.returnOf, sale.otherFee]).toEqual(['109005', '6.8'])
  expect(pos.addmyidfn).toHaveBeenCalledWith('128')
  // The last customer's change no longer shows.
  expect(pos.forget_change).toHaveBeenCalledOnce()
})

/**
 * Finds the handler in `returnsRows` by its selector and calls it on the first matching element,
 * so no event passes through the page. It throws if no row has that selector.
 */
const press = (selector: string) =>
  returnsRows.find(([, one]) => one === selector)![2](all<HTMLInputElement>(selector)[0]!, new Event('click'))

it('takes back the goods that are scanned over their order, piece by piece, and sells none of them', async () => {
  // The real `tick_returned` is needed here, as the scan reaches it through `pos`. `sell_scanned`
  // is a mock, to show that not even a foreign code is sold.
  Object.assign(pos, { tick_returned, sell_scanned: vi.fn() })
  await open('109005')
  const chosen = ['4890000101014', '4890000101014', '4890000101014', '4890000104015'].map((code) => {
    handlePosBarcode(code)
    return [all('#order_product_html .ticked').length, all<HTMLInputElement>('.return_qty')[0]!.value]
  })
  // The order has two pieces of the first code left, and none of the last code.
  expect(chosen).toEqual([1, 2, 2, 2].map((pieces) => [1, String(pieces)]))
  expect(all('.toast.error')).toHaveLength(2)
  expect(pos.sell_scanned).not.toHaveBeenCalled()
})

it('has staff choose between two lines with one barcode, also if both are the same product', async () => {
  const same = { sub_barcode: '4890000101014', stock_id: '11011' }
  Object.assign(findOrder(desk.shop, '109005')!.fields.cart_list!['A-12011' as never], same)
  await open('109005')
  tick_returned('4890000101014')
  expect(all('#order_product_html .ticked')).toEqual([])
  expect(all('.toast').at(0)?.textContent).toMatch(/same code.*阿薩姆.*茶壺/s)
})

it('ticks a line if a number of pieces is typed there, and neither if it is 0 or emptied', async () => {
  await open('109005')
  const field = all<HTMLInputElement>('.return_qty')[0]!
  const shown = () => [field.value, all('#order_product_html .ticked').length]
  const typed = ['1', '', '1', '0'].map((pieces) => {
    field.value = pieces
    press('.return_qty')
    return shown()
  })
  expect(typed).toEqual([1, 0, 1, 0].map((pieces) => [String(pieces), pieces]))
  // Ticking a line that stands at 0 sets it to the two pieces left, or nothing would come back for
  // it.
  tick(0)
  expect(shown()).toEqual(['2', 1])
})

it('keeps the fee that was proposed in line with what comes back, and leaves a typed one alone', async () => {
  await open('109005')
  // Ticking alone leaves the fee at 0. Once the proposal is taken over, it follows the goods: 13.6
  // for two pieces, 6.8 for one, and 22 more for the second line.
  const fees = [() => tick(0), () => press('#other_fee_use'), () => press('.return_step'), () => tick(1)].map((act) => {
    act()
    return el('other_fee').value
  })
  expect(fees).toEqual(['0', '13.6', '6.8', '28.8'])
  // Staff have come into the field to type as a scan ticks a line.
  el('other_fee').focus()
  selectText(el('other_fee'))
  // This unticks the second line, so its 22 go. The new fee must not lose the selection, or what
  // staff type would be added to it rather than replace it.
  tick(1)
  expect([el('other_fee').value, isTypedOver(el('other_fee'))]).toEqual(['6.8', true])
  // The fee is proposed again when staff untick the only piece, and tick it again.
  for (const at of [0, 0]) tick(at)
  // The line keeps its one piece while it is unticked, so the fee comes back as 6.8 and not as
  // 13.6.
  expect(el('other_fee').value).toBe('6.8')
  tick(1)
  el('other_fee').value = '5'
  tick(1)
  expect(el('other_fee').value).toBe('5')
})

it('proposes what is likely where the order doesn’t say which of its goods a discount was for, and sends staff to the receipt', async () => {
  const order = findOrder(desk.shop, '109005')!
  const { fields } = order
  fields.discount_info_array = { 0: { discount_type: '1', discount_amount: '34' } }
  // The payment is made to match this order's total, so that it tells of no other orders in the
  // sale. The doubt then comes from the goods' different sale types.
  fields.checkoutprice = String(amounts(order).total_price)
  fields.pay_array = { 現金支付: fields.checkoutprice }
  // One of the order's lines was a pre-sale.
  Object.assign((fields.cart_list as Record<string, object>)['A-12011']!, { itemtype: '1' })
  await open('109005')
  tick(0)
  expect(el('other_fee_text').parentElement!.parentElement!.textContent).toMatch(/Suggested \$ +9\.00.*receipt/s)
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await return_product_add()
  press('#other_fee_use')
  await return_product_add()
  // The proposed 9 is questioned too, as it is only likely. $136.00 is the full price of two
  // pieces, and less 9 it is the $127.00.
  expect(vi.mocked(window.confirm).mock.calls.map(String)).toEqual([
    expect.stringMatching(/receipt.*paid \$127\.00.* down by \$136\.00/),
    expect.stringMatching(/receipt.*paid \$127\.00.* down by \$127\.00/),
  ])
})

it('takes goods back at what was paid for them on a screen without a fee', async () => {
  await open('109005')
  // Without this field, the discount goes into the price: 68 less 6.8 is 61.2 apiece, and 122.4
  // for two. No fee can be wrong, so nothing is asked.
  el('other_fee').remove()
  tick(0)
  await return_product_add()
  expect(currentCart()['B-11011']).toMatchObject({ item_price: 61.2, item_qty: -2, item_subtotal: -122.4 })
  expect([sale.otherFee, vi.mocked(window.confirm).mock.calls]).toEqual(['0', []])
})

it('pays nothing back that another till has paid back since the order was opened, or the goods were ticked', async () => {
  const { about } = findOrder(desk.shop, '109005')!
  await pos.viewhistory('109005')
  // Another till takes one more piece after the order is on the screen, so the click must read it
  // again: one piece is left rather than two.
  about!.returned = { 'A-11011': 2 }
  await on_return_product_click(el('return_product'))
  expect(rowsLeft()).toEqual(['/ 1', '/ 1', '/ 2'])
  tick(0)
  press('#other_fee_use')
  await return_product_add()
  expect(await check_return()).toBe(true)
  about!.returned = { 'A-11011': 3 }
  expect(await check_return()).toBe(false)
  expect(rowsLeft()).toEqual(['/ 1', '/ 2'])
  about!.returned = {}
  about!.payment_status = 'D'
  // Staff are also asked as they change the return.
  for (const act of [check_return, () => on_return_product_click(document.createElement('button'))]) {
    vi.mocked(window.confirm).mockClear().mockReturnValueOnce(false)
    el<HTMLDialogElement>('orderproductModal').close()
    expect([await act(), el<HTMLDialogElement>('orderproductModal').open].some(Boolean)).toBe(false)
    expect(vi.mocked(window.confirm).mock.calls.join()).toContain('refunds the price of the goods again')
  }
  Object.assign(about!, { payment_status: 'C', order_status: 'C' })
  expect(await check_return()).toBe(false)
  expect(vi.mocked(window.alert).mock.lastCall?.join()).toContain('cancelled')
})

it('pays nothing back twice that was ticked before the page was loaded anew', async () => {
  // Just the cart and `returnOf` are set, as after a reload. `check_return` has to find the order
  // by that id, since the test opened none.
  store.set('show_cart_data', { 'B-15011': { item_qty: -1 } } as never)
  changeSale({ returnOf: '109017' })
  expect(await check_return()).toBe(true)
  findOrder(desk.shop, '109017')!.about!.returned = { 'A-15011': 9 }
  expect(await check_return()).toBe(false)
})

it('takes back the goods of one order at a time, and goes on with the one in the cart', async () => {
  await open('109005')
  tick(0)
  await return_product_add()
  // Staff decline to give up the return in the cart, so it stays. Further down the question isn't
  // declined, and the other order empties the cart.
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await open('109017')
  expect(sale.returnOf).toBe('109005')
  // This button in the cart goes on with the cart's return, whatever order is on the screen.
  await on_return_product_click(document.createElement('button'))
  expect(all('.select_return_product_ok')).toHaveLength(1)
  await open('109017')
  expect([currentCart(), sale.returnOf]).toEqual([{}, '0'])
})

/** Staff open the return in the cart once more, and no longer tick the goods in it. */
async function untick(): Promise<void> {
  await on_return_product_click(document.createElement('button'))
  // Lines in the cart come up ticked, so this unticks the first one.
  tick(0)
  await return_product_add()
}

it('takes the returned goods out of the cart once none are ticked, and leaves the others', async () => {
  await open('109005')
  tick(0)
  await return_product_add()
  changeCart((cart) => ({ ...cart, 'A-9': { item_qty: 1 } as never }))
  await untick()
  expect([Object.keys(currentCart()), sale.returnOf, sale.otherFee]).toEqual([['A-9'], '0', '0'])
  // Staff may still tick others.
  expect(el<HTMLDialogElement>('orderproductModal').open).toBe(true)
  tick(1)
  await return_product_add()
  expect([Object.keys(currentCart()), sale.returnOf]).toEqual([['A-9', 'B-12011'], '109005'])
})

it.each([
  ['nobody, after a member’s order', '', '109005'],
  ['the member who had shown a card, after their own order', '128', '109005'],
  ['the member who had shown a card, after an order without a member', '204', '109017'],
])('leaves an empty cart to %s, and goes on with the return if other goods are ticked', async (_, shown, id) => {
  pos.end_sale = newSale
  pos.addmyidfn = async (found) => attach(found, found)
  if (shown) attach(shown, shown)
  await open(id)
  tick(0)
  await return_product_add()
  const typed = { 0: { discount_type: '0', 'discount-percent': '10' } }
  changeSale({ discounts: typed })
  await untick()
  expect([currentCart(), memberId()]).toEqual([{}, shown])
  tick(1)
  await return_product_add()
  // The members are 128, 128 and 204. The typed discounts are there again too, though the cart was
  // empty in between.
  expect([memberId(), sale.discounts]).toEqual([shown || '128', typed])
  await on_cancel_return_product_click()
  expect([currentCart(), memberId()]).toEqual([{}, shown])
})

it('brings no member back whom staff have removed during a return', async () => {
  pos.end_sale = newSale
  attach('204', '204')
  await open('109017')
  tick(0)
  await return_product_add()
  // Staff remove member 204 while the return is in the cart. Calling it off must go by this and
  // not by who was there when it began.
  changeSale({ member: undefined, foundBy: '' })
  await on_cancel_return_product_click()
  expect([currentCart(), memberId()]).toEqual([{}, ''])
})

it('keeps goods that are paid back already with their order, though another one has the same', async () => {
  await open('109005')
  tick(0)
  await return_product_add()
  // The refused order holds the same goods as the cart and names the return's order, so these
  // goods count as paid back and the switch needs a yes.
  store.set('refused_order', { reason: '', order: { return_order_id: '109005' }, paidBy: '', cart: currentCart() })
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await open('109017')
  expect(vi.mocked(window.confirm).mock.lastCall?.join()).toContain('$136.00 back')
  expect([sale.returnOf, Object.keys(currentCart())]).toEqual(['109005', ['B-11011']])
})

it('asks before a return is called off, though an order from before it waits to be sent again', async () => {
  const before = { 'A-9': { item_qty: 1, item_subtotal: 10 } } as never
  store.set('show_cart_data', before)
  store.set('refused_order', { reason: '', order: {}, paidBy: '', cart: before })
  await open('109005')
  tick(0)
  await return_product_add()
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await on_cancel_return_product_click()
  expect([sale.returnOf, Object.keys(currentCart())]).toEqual(['109005', ['A-9', 'B-11011']])
})

/** Services write ids as numbers, too. */
const attach = (id: string, foundBy: string) => changeSale({ member: { user_id: Number(id) } as Member, foundBy })

// The second entry says how the return ends, the third sets who has the sale before it, and the
// last ends it. In each row the sale had goods of its own, so their customer gets it back.
it.each([
  ['its own member', 'is called off', () => attach('204', '66000204'), () => on_cancel_return_product_click()],
  ['its own member', 'gives way to that of a third', () => attach('204', '66000204'), () => open('109017')],
  ['its own member', 'has no goods left', () => attach('204', '66000204'), untick],
  ['nobody', 'is called off', () => changeSale({ member: undefined }), () => on_cancel_return_product_click()],
])(
  'gives a sale back to %s, with their own discounts and coupons, when another customer’s return %s',
  async (_, __, begin, leave) => {
    store.set('show_cart_data', { 'A-9': { item_qty: 1 } } as never)
    const discounts = { 0: { discount_type: '2', 'discount-percent': '10' } }
    const coupons = { 0: { coupon_code: 'GOLD', user_id: '204' } }
    changeSale({ discounts, coupons })
    begin()
    const { member } = sale
    await open('109005')
    tick(0)
    await return_product_add()
    expect(pos.addmyidfn).toHaveBeenLastCalledWith('128')
    // `addmyidfn` is a mock, so the test attaches the other customer and empties the discounts and
    // coupons itself.
    attach('128', '128')
    changeSale({ discounts: {}, coupons: {} })
    await leave()
    expect([sale.member, sale.discounts, sale.coupons]).toEqual([member, discounts, coupons])
    expect(pos.clean_meminfo).toHaveBeenCalledOnce()
  },
)

const gift = { d_1: { item_qty: 1, discount_product: 1 } }

// `own` is in the cart before the return and `left` comes in during it, while `A-9` leaves. Member
// 204 comes back if the cart was empty at first. If 204 had goods and these have left, the sale
// stays with 128: neither later goods nor a gift are a reason to go back.
it.each<[who: string, own: object, left: object, member: string]>([
  ['a member who had no goods yet', {}, {}, '204'],
  ['the same member, though goods were scanned since', {}, { 'A-8': { item_qty: 1 } }, '204'],
  ['nobody if their own goods have left', { 'A-9': { item_qty: 1 } }, {}, '128'],
  ['nobody if only goods are left that came since', { 'A-9': { item_qty: 1 } }, { 'A-8': { item_qty: 1 } }, '128'],
  ['nobody if only their gift is left', { 'A-9': { item_qty: 1 }, ...gift }, gift, '128'],
])('brings back, once a return is called off, %s', async (_, own, left, member) => {
  store.set('show_cart_data', own as never)
  attach('204', '66000204')
  await open('109005')
  tick(0)
  await return_product_add()
  attach('128', '128')
  changeCart((cart) => ({ ...cart, ...left }) as never)
  changeCart(({ 'A-9': _, ...others }) => others)
  await on_cancel_return_product_click()
  expect([currentCart(), memberId()]).toEqual([left, member])
})

it.each([
  ['calls it off', on_cancel_return_product_click],
  ['unticks its goods', untick],
])('keeps a return while there is money for new goods that were removed since, if somebody %s', async (_, leave) => {
  await open('109005')
  tick(0)
  await return_product_add()
  // A true answer stands for money already taken, and stops both ways of ending the return before
  // the cart changes.
  pos.warn_of_taken_money = () => true
  await leave()
  expect([sale.returnOf, Object.keys(currentCart())]).toEqual(['109005', ['B-11011']])
})

it('leaves a sale that began with a return to the member who returned the goods', async () => {
  await open('109005')
  tick(0)
  await return_product_add()
  attach('128', '128')
  // These goods came after the return, into a sale that had none before. So member 128 keeps the
  // sale, unlike one in which goods were waiting first.
  changeCart((cart) => ({ ...cart, 'A-9': { item_qty: 1 } as never }))
  await on_cancel_return_product_click()
  expect([memberId(), Object.keys(currentCart())]).toEqual(['128', ['A-9']])
})

it.each([
  ['was not paid', { payment_status: 'A' }, 'not fully paid'],
  ['was paid back', { payment_status: 'D' }, 'goods again'],
  ['another till has just cancelled', { order_status: 'C' }, ''],
  ['is paid', {}, ''],
] as const)('asks before money is paid back, or does nothing, for an order that %s', async (_, about, why) => {
  vi.mocked(window.confirm).mockReturnValue(false)
  await pos.viewhistory('109005')
  // The order changes after it was shown, so the click must not go by what is on the screen.
  change(findOrder(desk.shop, '109005')!, about)
  await on_return_product_click(el('return_product'))
  expect(vi.mocked(window.confirm).mock.calls.join()).toContain(why)
  expect(vi.mocked(window.alert).mock.calls.join().includes('cancelled')).toBe('order_status' in about)
  expect(el<HTMLDialogElement>('orderproductModal').open).toBe(!Object.keys(about).length)
})

it('calls what comes back in English as the catalogue does, and what that has no more in Chinese', async () => {
  items.main = new Map(stock(new Shop(), '11').map((item) => [item.id, item]))
  // The cup from the tea gift box has no item now, so its name has to come from the order.
  items.main.delete('12021')
  await open('109018')
  all('.select_return_product_checkbox').forEach((_, at) => void tick(at))
  await return_product_add()
  put(document.body, html`${Object.entries(currentCart()).map(([key, line]) => cart_row(key, line))}`)
  expect(all('.name, .more').map(({ textContent }) => textContent?.replace(/\s+/g, ' ').trim())).toEqual([
    'Bubble milk tea',
    '珍珠, 半糖',
    'Tea gift box',
    'Celadon teapot 350 ml x 1',
    '白瓷杯 素白 x 4',
  ])
})

type Goods = Record<string, object>
const giftFromThere = (goods: Goods) => ({ ...goods['A-11011'], stock_id: '21011', discount_product: '1' })

// A gift from another shop doesn't decide which shop sold the order, or this one could not take it
// back. If the order has nothing else, both shops may.
it.each<[string, (goods: Goods) => Goods, here: boolean, there: boolean]>([
  ['and has a gift from there', (goods) => ({ ...goods, d_1: giftFromThere(goods) }), true, false],
  // A gift that came back is no longer marked as a gift.
  [
    'in exchange for a gift',
    (goods) => ({ ...goods, 'B-d_1': { ...giftFromThere(goods), discount_product: '0', item_qty: '-1' } }),
    true,
    false,
  ],
  ['with nothing but the gift in it', (goods) => ({ d_1: giftFromThere(goods) }), true, true],
])('takes an order back in the shop that sold it: %s', async (_, sold, ...isSoldHere) => {
  const { fields } = findOrder(desk.shop, '109005')!
  fields.cart_list = sold(fields.cart_list as Goods) as never
  for (const [at, isHere] of isSoldHere.entries()) {
    // The first flag is for shop 11, the second for shop 12. The order is opened again for each,
    // as what the dialog shows depends on the shop.
    const warehouse = ['11', '12'][at]!
    store.set('warehouse_id', warehouse)
    await open('109005')
    expect([el('return_product_btn').parentElement!, all('.return_err_area')[0]!].map(({ hidden }) => hidden)).toEqual([
      !isHere,
      isHere,
    ])
  }
})

it('sells another shop’s order again from the own stock', async () => {
  // The catalogue has the other shop's stock ids, so the order's 11011 has to become 21011, or
  // stock would be sold that this shop doesn't have.
  items.main = new Map(stock(new Shop(), '12').map((item) => [item.id, item]))
  await pos.viewhistory('109005')
  await add_order_product()
  expect(Object.entries(currentCart()).map(([key, { stock_id }]) => [key, stock_id])).toEqual(
    ['21011', '22011', '25011'].map((id) => [`A-${id}`, id]),
  )
})

it.each(['sold', 'uploaded'])(
  'sells an order again as it was %s, but for what has to be chosen anew, in the cart as it is by then',
  async (how) => {
    const { fields } = findOrder(desk.shop, '109018')!
    // The values alone make an array, so the keys under which the lines were sold are lost. The
    // package's key then has to come from the line itself.
    if (how === 'uploaded') fields.cart_list = Object.values(fields.cart_list!) as never
    items.main = new Map([
      ['12011', { id: '12011', cs_id: '7', shop_price0: '220' } as Item],
      ['13011', { id: '13011', cs_id: '7', shop_price0: '260' } as Item],
    ])
    await pos.viewhistory('109018')
    // Not awaited yet: goods come into the cart while the order is worked on, and `A-9` must
    // outlast it.
    const again = add_order_product()
    store.set('show_cart_data', { 'A-9': { item_qty: 1 } } as never)
    await again
    const [own, sold] = Object.entries(currentCart())
    expect([own![0], sold![0], sold![1].cs_id]).toEqual(['A-9', 'A-13011_12011_12021', '7'])
    expect(el('add_order_product_html').textContent).toContain('No longer in the catalogue')
  },
)

it('sells an order again at the price that its goods have when they are scanned, special quantity prices too', async () => {
  const told = stock(new Shop(), '11').map((item) => ({ ...item, super_wholesale_price: '1' }))
  items.main = new Map(told.map((item) => [item.id, item]))
  await pos.viewhistory('109005')
  await add_order_product()
  // The order has two pieces of `15011`, which reach `min_qty`, so each costs 40 and is marked as
  // a special price.
  const tiers = [{ item_id: '501', min_qty: '2', dc_type: '0', dc_val: '40' }]
  const pricing = { list: '', tiers, wholeDollars: false, points: { save_pt: '0', unit_price: '1' } } as const
  expect(reprice(currentCart(), items.main, pricing)['A-15011']).toMatchObject({ item_price: 40, super_price: 1 })
})
