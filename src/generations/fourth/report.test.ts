/*
 * Checks that `readReport` turns payments keyed by picture into a list with names and orders, also
 * where a list or all payments are null.
 */
import { expect, it } from 'vitest'
import { readReport } from './report.ts'

it('names the ways to pay of a report, and the orders that open from it', () => {
  const paid = { total: '68', list: [{ order_id: '10001', order_total: '68' }] }
  // `ZZZZ6f` isn't among the known pictures, so it gets the general name.
  const read = readReport({ offpay: { cash: paid, cash2: paid, ZZZZ6f: { ...paid, list: null } } })
  const order = { oid: 1, orderid: '10001', order_id: '10001', order_total: '68' }
  expect(read).toEqual({
    offpay: [
      { total: '68', pay_name: '現金支付', list: [order] },
      { total: '68', pay_name: '現金支付找續', list: [order] },
      { total: '68', pay_name: '其他支付方式', list: [] },
    ],
  })
  expect(readReport({ offpay: null })).toEqual({ offpay: [] })
})
