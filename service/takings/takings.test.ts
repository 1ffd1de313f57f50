// @vitest-environment node
import { beforeEach, expect, it } from 'vitest'
import { listed } from '../../src/lib/lists.ts'
import type { Fields } from '../form.ts'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'
import { book } from './takings.ts'

/**
 * Made anew before each test; the helpers below read it when they are called.
 */
let shop: Shop
const me = 'cashier@shop.test'
/**
 * The fields come last, so a test can name another drawer than 31.
 */
const ask = (todo: string, fields: Fields) => answer(shop, { todo, txtToken: 'T', drawer_id: '31', ...fields })

/**
 * Fields of all four movement types. `move` sends them empty, and a test fills in those that its
 * type reads.
 */
const none =
  'payout_remark payout_way payout_amount payin_amount payin_remark payin_way pay_out_cash_val pay_in_cash_val'
const move = (type: string, fields: Fields) =>
  ask('payout_record', {
    ...Object.fromEntries(none.split(' ').map((name) => [name, ''])),
    ...{ staff_mail: me, shop_id: '1', type },
    ...fields,
  }).status
const sheet = () => ask('get_handover', { start_date: '' })
/**
 * `handover_balance` is what staff claim as counted minus expected, so a shortage is below zero.
 */
const handOver = (counted: string, handover_balance: string, handover_balance_reason = '') =>
  ask('handover', {
    ...{ staffmail: me, detail_json_cash: '{}', detail_json_noncash: '{}', remark: '' },
    ...{ detail_json_cash_en: '{}', detail_json_noncash_en: '{}' },
    ...{ handover_pay_val: counted, handover_balance, handover_balance_reason },
  }).status

beforeEach(() => {
  shop = new Shop()
  // `ask` sends this same T as its token.
  shop.kept.signedIn[me] = { getToken: 'T', myToken: 'M' }
  // Drawer 31 has two open takings, one in cash with change and one by card. The 7.00 in drawer 41
  // shows whether drawers are kept apart.
  book(shop, { order_no: '110001', drawer_id: '31', staff: me, pay_name: '現金支付找續', cents: 10010 })
  book(shop, { order_no: '110002', drawer_id: '31', staff: me, pay_name: '信用卡', cents: 5000 })
  book(shop, { order_no: '110003', drawer_id: '41', staff: me, pay_name: '現金支付', cents: 700 })
})

it('hands a drawer over with what it took, and begins the next shift with what was left in it', () => {
  expect(move('0', { payout_amount: '20.1', payout_way: '現金支付', payout_remark: 'Ice' })).toBe(200)
  expect(move('2', { pay_in_cash_val: '50' })).toBe(200)
  // A signed amount is refused, so this books nothing and the sums below leave it out.
  expect(move('1', { pay_out_cash_val: '-50' })).toBe(999)
  const amounts = listed<{ amount: string }>(sheet().cash_list).map(({ amount }) => amount)
  // Moved money stands before that of orders, and the card's 50.00 is missing because this is the
  // cash list.
  expect(amounts).toEqual(['-20.10', '50.00', '100.10'])

  // The drawer should hold 500.00 - 20.10 + 50.00 + 100.10 = 630.00. With 629 counted, a balance
  // of 0 is wrong, and -1 is right but needs a reason.
  expect(handOver('629', '0')).toBe(400)
  expect(handOver('629', '-1')).toBe(400)
  expect(handOver('629', '-1', 'Lost a coin')).toBe(300)
  // The counted 629.00 carries over, not the expected 630.00, and no taking is open any more.
  expect(sheet()).toMatchObject({ prev_shift_amount: '629.00', cash_list: '', offline_payment_list: null })
  // Handing over drawer 31 leaves the taking of drawer 41 open.
  expect(ask('get_handover', { start_date: '', drawer_id: '41' }).cash_list).toHaveLength(1)
})

it('reports what a drawer took, and books an entry under another day and method', () => {
  const report = (gettype: string, days = '') =>
    ask('getreport2', { gettype, dcstart: days, dcend: days, staff_mail: me, getall: '0' })
  // 100.10 in cash and 50.00 by card; the 7.00 lies in another drawer.
  expect(report('0')).toMatchObject({ totalprice: '150.10', total_offline_payment_list: 2 })
  const entry = { clang: '', offline_payment_id: shop.kept.takings!.find(({ order_no }) => order_no === '110001')!.id }
  // The amount has to repeat the entry's own, as a correction changes just the method.
  const money = { offline_payment_pay_name: '信用卡', offline_payment_pay_amount: '100.10' }
  const day = { offlinepaymtn_date_checkbox: '0', offlinepaymtn_comp_date_checkbox: '0' }
  expect(ask('save_offline_payment_info', { ...entry, ...money }).status).toBe(300)
  expect(ask('save_offlinepaymtn_date', { ...entry, ...day, offlinepaymtn_date: 'soon' }).status).toBe(400)
  expect(ask('save_offlinepaymtn_date', { ...entry, ...day, offlinepaymtn_date: '2026-01-02 10:00:00' }).status).toBe(
    300,
  )
  // The corrected entry has left today, so the card payment of 50.00 remains.
  expect(report('0').totalprice).toBe('50.00')
  // Both days now hold one method, 信用卡, so today's single key must also be the key on the other
  // day. This saves writing out the key made from the name.
  expect(report('-1', '2026-01-02')).toMatchObject({
    totalprice: '100.10',
    offpay: { [Object.keys(report('0').offpay!)[0]!]: {} },
  })
})

it('books a cash reload once, and another one with the same invoice number too', () => {
  const reload = (TXNTIME: string) => {
    // Calls differ in `TXNTIME` alone; the invoice number and the amount stay the same.
    const return_data = { STATUS: 'A', INVOICENO: '000101', TOTALAMT: '50.00', TXNDATE: '20270101', TXNTIME }
    const kind = { cmd_paytype: 'macaupass_reload', macaupass_ecr_reload_type: '1' }
    const staff = { my_id: '101', shop_id: '1', staff_email: me }
    ask('use_macaupass_ecr', { ...kind, ...staff, return_data: JSON.stringify(return_data) })
    return shop.kept.takings!.filter(({ cents }) => cents === 5000).length
  }
  // The card payment booked before each test is 5000 cents too, so the counts are compared with
  // this one rather than with fixed numbers.
  const before = reload('100000')
  // The same time again adds nothing, while another time adds one taking.
  expect([reload('100000'), reload('110000')]).toEqual([before, before + 1])
})

// Each row gives a title, an order, the command to send with its own fields, and the takings
// expected afterwards, in the order of booking and in whole units rather than cents.
it.each<[string, string, todo: string, Fields, takings: [method: string, amount: number][]]>([
  [
    'a bank transfer is no cash',
    '109012',
    'order_order_status_pos2',
    { value: 'E', updatepayway: '0' },
    [['銀行轉賬', 202.18]],
  ],
  [
    'a part payment leaves the rest',
    '109006',
    'chgpayway2',
    { updatepayway: '信用卡' },
    [
      ['現金支付', 300],
      ['信用卡', 580],
    ],
  ],
  [
    'a refund takes out what came in',
    '109018',
    'refundpayway',
    { updatepayway: '現金支付' },
    [
      ['現金支付', 334.8],
      ['現金支付', -334.8],
    ],
  ],
])('books an order as it was paid: %s', (_, order_id, todo, fields, takings) => {
  // One set of staff and shop fields serves all three commands; a row's own fields are spread
  // after it and win.
  const staff = { staff_email: me, staffmail: me, sale_shop: '1', shop_id: '1', shop_name: '', my_id: '101' }
  expect(ask(todo, { order_id, ...staff, ...fields }).status).toBe(300)
  // Finds everything booked for the order, including what was there before the command. So a
  // refund shows as 334.8 followed by -334.8, not as an entry that vanished.
  const booked = shop.kept.takings!.filter(({ order_no }) => order_no === order_id)
  expect(booked.map(({ pay_name, cents }) => [pay_name, cents / 100])).toEqual(takings)
})
