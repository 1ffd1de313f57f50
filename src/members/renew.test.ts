/*
 * Tests how the sale's member is loaded again after a command that may have changed credit or
 * level, and when a new level has to wait. A test changes the member in `shop.kept`, posts a
 * command so that `service.done` plans a renewal, and lets saleWork run it. `saleWork.settled()`
 * leaves a renewal that was put off with `askAgain` waiting, while `saleWork.done()` runs that one
 * too. The entries in `fates` decide, in order, what becomes of the next requests.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { price_cart } from '../cart/update-cart.ts'
import type { Totals } from '../checkout/totals.ts'
import { moveCredit } from '../credit/requests.ts'
import { service } from '../lib/service/service.ts'
import { type Key, store } from '../lib/store/store.ts'
import { lost, signInToShop, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { type Item, items } from '../products/items.ts'
import { changeSale, sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { discountSlots } from '../sale/slots.ts'
import type { Cart, Member } from '../sale/types.ts'
import { renew_member, watch_member } from './renew.ts'

beforeEach(() => {
  pos.add_up = () => ({ grand: '95.0' }) as Totals
  // The real `price_cart` is needed, because the check for overpayment compares the cart's
  // subtotals before and after it. The other functions only have to be callable.
  Object.assign(pos, { price_cart }, silent('show_buyer', 'update_cart', 'updateAmount', 'ipadcleanmsg'))
  watch_member()
})

const goods = { 'A-1': { stock_id: '1', item_qty: 1, item_subtotal: 60 } } as unknown as Cart
/**
 * A charge without a final answer. Its sale `S` matches the `sale_code` set below, so its 118
 * counts as possibly paid.
 */
const silent118 = { T: { purpose: 'sale', sale: 'S', state: 'asked', amount: '118' } }

// At Gold the line falls from 60 to 58, so a total of 90 can come down to 88. Having paid 88 is
// not more than that, and Gold applies; 89 is more, and Silver stays. A total of -20 counts as 0,
// which a payment of nothing doesn't exceed. A refused order holds the level back whatever was
// paid.
it.each<[what: string, key: Key, value: unknown, costs: string, level: string]>([
  ['a part of the price is paid', 'voucher_array', { V1: '88' }, '90.0', 'Gold'],
  ['more is paid than the sale would cost then', 'voucher_array', { V1: '91' }, '90.0', 'Silver'],
  ['more is paid than it would cost at the level’s prices', 'voucher_array', { V1: '89' }, '90.0', 'Silver'],
  ['more may have been paid', 'open_charges', silent118, '90.0', 'Silver'],
  ['the customer gets money back for other goods', 'voucher_array', {}, '-20.0', 'Gold'],
  ['the order is sent again as it was paid', 'refused_order', { cart: goods }, '90.0', 'Silver'],
])('knows which price a member with another level pays if %s', async (_, key, value, costs, level) => {
  const { shop, fates } = signInToShop()
  // The refund's own answer is lost, yet the renewal must still follow, as the credit may have
  // moved.
  fates.push(lost)
  items.main = new Map([['1', { shop_price0: '60', member_lv_price: '58', item_type: '0' } as Item]])
  changeSale({ member: { user_id: '305', lv_name: 'Silver', lv_off0: 5 } as Member })
  // Renewing puts the new level into the sale before it adds up, so `costs` is the total seen
  // during that trial. If the level has to wait, the old member is put back and the total is 95
  // again.
  pos.add_up = () => ({ grand: sale.member?.lv_name === 'Gold' ? costs : '95.0' }) as Totals
  Object.assign(shop.kept.members.find(({ id }) => id === '305')!, { credit: 800, level: 'gold' })
  store.set('show_cart_data', goods)
  store.set('sale_code', 'S')
  store.set(key as 'voucher_array', value as never)
  await service.post('refund_voucher', {}, { quiet: true })
  await saleWork.settled()
  const shown = () => [sale.member?.total_sum, sale.member?.lv_name, discountSlots.read('0')['discount-percent']]
  expect(shown()).toEqual(['800.00', level, level === 'Gold' ? '10' : '5'])
  // With the obstacle gone, the renewal that was waiting can bring in Gold. Rows that already had
  // Gold must keep it.
  store.remove(key)
  await saleWork.done()
  expect(shown()).toEqual(['800.00', 'Gold', '10'])
})

it.each([
  ['the same customer', '305', ['305', '800.00', 'Gold']],
  ['nobody', '', [undefined, undefined, undefined]],
  ['the next customer', '204', ['204', '0.00', undefined]],
])('tells what a member has got by now, if the sale is still theirs: it is for %s', async (_, now, expected) => {
  const { shop, fates } = signInToShop()
  const buyer = (user_id: string) => ({ user_id, total_sum: '0.00' }) as Member
  changeSale({ member: buyer('305') })
  // Slots 0 and 2 hold typed values, and a typed 0 counts as well. Slot 1 is left alone, so only
  // there may the new level's 5 appear.
  discountSlots.write('0', { discount_type: '0', 'discount-percent': '20' })
  discountSlots.write('2', { discount_type: '0', 'discount-percent': '0' })
  Object.assign(shop.kept.members.find(({ id }) => id === '305')!, { credit: 800, level: 'gold' })
  // The refund's answer is lost, so the member's credit may have changed.
  fates.push(() => {
    throw new Error('lost')
  })
  await service.post('refund_voucher', {}, { quiet: true })
  // The customer changes after the renewal was planned for 305 but before it is checked, so its
  // result must not reach anyone else.
  changeSale({ member: now ? buyer(now) : undefined })
  await saleWork.settled()
  expect([sale.member?.user_id, sale.member?.total_sum, sale.member?.lv_name]).toEqual(expected)
  // What staff have typed stays, and the customer is welcomed once.
  const isRenewed = now === '305'
  expect([0, 1, 2].map((type) => discountSlots.read(type as never)['discount-percent'])).toEqual([
    '20',
    isRenewed ? '5' : '0',
    '0',
  ])
  expect([pos.update_cart, pos.ipadcleanmsg].map((done) => vi.mocked(done).mock.calls.length)).toEqual([+isRenewed, 0])
})

it('knows by the time of the payment which phone a member has added on the display', async () => {
  const { shop, fates } = signInToShop()
  changeSale({ member: { user_id: '305', username: '' } as Member })
  fates.push(() => ({ status: 300 }))
  await service.post('chkuserfn', {}, { quiet: true })
  // The phone is added only after the command has finished, so a renewal that ran right after
  // `chkuserfn` would miss it.
  shop.kept.members.find(({ id }) => id === '305')!.tel = '62223333'
  await saleWork.done()
  expect(sale.member?.username).toBe('62223333')
})

it('shows the credit as soon as the line is back, but changes no price while staff take money', async () => {
  const { shop, fates } = signInToShop()
  changeSale({ member: { user_id: '305', lv_name: 'Silver', lv_off0: 5, total_sum: '0.00' } as Member })
  Object.assign(shop.kept.members.find(({ id }) => id === '305')!, { credit: 800, level: 'gold' })
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // These are lost in turn: the refund, the first renewal, and the repeat after 3000 ms. The wait
  // then doubles to 6000 ms, so the repeat at 9000 ms is the first to get an answer.
  fates.push(lost, lost, lost)
  await service.post('refund_voucher', {}, { quiet: true })
  await saleWork.settled()
  const shown = () => [sale.member?.total_sum, sale.member?.lv_name]
  await vi.advanceTimersByTimeAsync(3000)
  expect(shown()).toEqual(['0.00', 'Silver'])
  await vi.advanceTimersByTimeAsync(6000)
  vi.useRealTimers()
  // The credit comes in, but a renewal started by the timer keeps the old level. Only
  // `saleWork.done()` below changes it.
  await vi.waitFor(() => expect(shown()).toEqual(['800.00', 'Silver']))
  expect(pos.update_cart).not.toHaveBeenCalled()
  await saleWork.done()
  expect(shown()).toEqual(['800.00', 'Gold'])
})

it('knows the new level though credit was refused while the member was being looked up', async () => {
  const { shop, fates } = signInToShop()
  pos.renew_member = renew_member
  changeSale({ member: { user_id: '305', lv_name: 'Silver', lv_off0: 5 } as Member })
  Object.assign(shop.kept.members.find(({ id }) => id === '305')!, { level: 'gold' })
  let arrive = () => {}
  // Holds an answer back until `arrive()` is called, and does the work only then.
  const late = (work: () => object) => new Promise((done) => (arrive = () => done(work())))
  // The first fate is for the lookup, the second refuses the credit command sent while that lookup
  // is still open.
  fates.push(late, () => ({ status: 400 }))
  renew_member()
  const lookup = saleWork.settled()
  await moveCredit('checkout_voucher_v2', {})
  arrive()
  await lookup
  await saleWork.settled()
  expect(sale.member?.lv_name).toBe('Gold')
})
