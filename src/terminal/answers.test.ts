/*
 * Checks which command an answer of the terminal is assigned to, by its number, its amount or its
 * kind. Each row pairs an answer with the command that is waited for, if any, while the earlier
 * commands stay the same. The result is a command's number, or undefined if none fits.
 */
import { expect, it } from 'vitest'
import { type Asked, askedFor } from './answers.ts'

/**
 * Number 3 was used but is neither waited for nor among the earlier commands, so it counts as
 * over. Settlement 5 is absent here, yet can still be found among the earlier ones.
 */
const numbers = new Set(['1', '2', '3', '4'])
const earlier = [
  { id: '1', amount: '300.0' },
  { id: '2', amount: '50' },
  { id: '5', kind: 'GETTOTAL' },
]
/**
 * They share the number 4, since a row waits for one of them at most.
 */
const [sale, voids, balance, logon, summary, settlement]: Asked[] = [
  { id: '4', amount: '50', kind: 'macaupass' },
  { id: '4', amount: '50', kind: 'VOID' },
  { id: '4', kind: 'BALANCE' },
  { id: '4', kind: 'LOGON' },
  { id: '4', kind: 'GETSUM' },
  { id: '4', kind: 'GETTOTAL' },
]
const totals = { STATUS: 'A', MSNUM: '0001' }
const paid = (total: string) => ({ STATUS: 'A', INVOICENO: '7', TOTALAMT: total })

// Some terminals don't repeat the command's number, but send one of their own: 77.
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
  ['a settlement, while a void is waited for', { ...totals, TXNNO: '77' }, voids, '5'],
  ['a settlement, while nothing is waited for', { ...totals, TXNNO: '77' }, undefined, '5'],
  ['a settlement, while the terminal is connected again', { ...totals, TXNNO: '77' }, logon, '5'],
  ['the totals before a summary that was asked for later', { ...totals, TXNNO: '77' }, summary, '5'],
  ['a summary with its number', { ...totals, TXNNO: '4' }, summary, '4'],
  ['one settlement of two', { ...totals, TXNNO: '77' }, settlement, '4'],
  ['an amount without an invoice', { STATUS: 'A', TOTALAMT: '50.00', TXNNO: '4' }, sale, undefined],
  ['a payment, while a balance is waited for', { ...paid('45.00'), TXNNO: '77' }, balance, undefined],
])('finds the one command that an answer ends, from %s', (_, said, waited, id) => {
  // A payment of 45.00 equals neither 300 nor 50, so it falls to the sale that is waited for. A
  // coupon of 50.00 fits both 2 and 4, and the later one wins.
  expect(askedFor(said as never, numbers, earlier, waited)?.id).toBe(id)
})
