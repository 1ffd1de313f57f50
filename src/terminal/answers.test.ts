import { expect, it } from 'vitest'
import { type Asked, askedFor } from './answers.ts'

const numbers = new Set(['1', '2', '3', '4'])
const [old, late] = [
  { id: '1', amount: '300.0' },
  { id: '2', amount: '50' },
]
const [sale, voids, balance]: Asked[] = [
  { id: '4', amount: '50', kind: 'macaupass' },
  { id: '4', amount: '50', kind: 'VOID' },
  { id: '4' },
]
const paid = (total: string) => ({ STATUS: 'A', INVOICENO: '7', TOTALAMT: total })

// A terminal that doesn't repeat the number of a command has one of its own: 77.
it.each([
  ['the number of an earlier command', { ...paid('50.00'), TXNNO: '1' }, sale, '1'],
  ['the amount of an earlier charge', { ...paid('300.00'), TXNNO: '77' }, sale, '1'],
  ['another amount, after a discount', { ...paid('45.00'), TXNNO: '77' }, sale, '4'],
  ['a coupon, whose invoice the service knows', { STATUS: 'A', COUPONSSUMAMT: '50.00', TXNNO: '77' }, sale, '4'],
  ['a balance', { STATUS: 'A', BALANCE1: '5', TXNNO: '77' }, balance, '4'],
  ['a refusal', { STATUS: 'R', TXNNO: '77' }, sale, '4'],
  ['nothing about a void', { STATUS: 'A', TXNNO: '77' }, voids, '4'],
  ['the number of a command that is over', { STATUS: 'A', BALANCE1: '5', TXNNO: '3' }, balance, undefined],
  ['a refusal of a command that is over', { STATUS: 'R', TXNNO: '3' }, sale, undefined],
  ['a balance, while a sale is waited for', { STATUS: 'A', BALANCE1: '50.00', TXNNO: '77' }, sale, undefined],
  ['a settlement, while a void is waited for', { STATUS: 'A', MSNUM: '0001', TXNNO: '77' }, voids, undefined],
  ['an amount without an invoice', { STATUS: 'A', TOTALAMT: '50.00', TXNNO: '4' }, sale, undefined],
  ['a payment, while a balance is waited for', { ...paid('45.00'), TXNNO: '77' }, balance, undefined],
])('finds the one command that an answer ends, from %s', (_, said, waited, id) => {
  expect(askedFor(said as never, numbers, [old, late], waited)?.id).toBe(id)
})
