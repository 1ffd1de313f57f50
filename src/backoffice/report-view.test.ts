/*
 * Draws report entries through reportView into the page and reads back each line's name and
 * buttons, then checks which request fields a staff choice becomes. Entries start from one that
 * pays no order, has no terminal number and takes 20 out, so a case states only what differs.
 */
import { expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { staffFilter } from './report.ts'
import { type ReportEntry, reportView } from './report-view.ts'

const entry = (fields: Partial<ReportEntry>): ReportEntry => ({
  ...{ id: '5', up_date: '2026-01-02', order_total: '-20', oid: 0, orderid: 0, order_id: 0 },
  ...fields,
})

const shown = (list: ReportEntry[], mayEdit: boolean, total: string | number = -20) => {
  const offpay = { cash: { total, pay_name: '現金支付', list } }
  put(
    document.body,
    reportView({ offpay }, mayEdit, (name) => html`${name}`),
  )
  // Methods are outer li elements and entries nested ones, so `li li` skips the headings. Names
  // are read as text, so '<b>Ice' matches only if the remark was escaped.
  return [...document.querySelectorAll('li li')].map((line) => [
    line.firstElementChild!.textContent,
    [...line.querySelectorAll<HTMLElement>('.tools button')].map(({ dataset }) => dataset.dialog),
  ])
}
const edits = ['edit_offlinepaymtn_date', 'edit_offline_payment_info']

it.each<[string, Partial<ReportEntry>, string, string[]]>([
  ["an order's payment", { oid: 7, orderid: '7', order_id: '1007', remark: 'x' }, '1007', edits],
  ['a payment made on the terminal', { mpecr_inv_no: '0042' }, '#0042', edits],
  ['an expense, which can come back', { remark: '<b>Ice', mpecr_inv_no: 'null' }, '<b>Ice', ['return_pay', ...edits]],
  ['a large expense', { remark: 'Rent', order_total: '-1,500.00' }, 'Rent', ['return_pay', ...edits]],
  ['an income', { remark: 'Deposit', order_total: 5 }, 'Deposit', edits],
])('shows %s', (_, fields, name, tools) => {
  expect(shown([entry(fields)], true)).toEqual([[name, tools]])
})

it('lets only some correct entries, and leaves out methods that come to nothing', () => {
  expect(shown([entry({ oid: 7, orderid: '7', order_id: '1007' })], false)).toEqual([['1007', []]])
  // The list does hold an entry of -20, but a total of '0.00' reads as 0 and drops the whole
  // method.
  expect(shown([entry({})], true, '0.00')).toEqual([])
})

// Choices 0 and 1 send the same address, and only getall tells them apart.
it.each([
  ['0', 'me@shop.test', 1],
  ['1', 'me@shop.test', 0],
  ['other@shop.test', 'other@shop.test', 0],
])('asks for the entries of staff choice %s', (choice, staff_mail, getall) => {
  expect(staffFilter(choice, 'me@shop.test')).toEqual({ staff_mail, getall })
})
