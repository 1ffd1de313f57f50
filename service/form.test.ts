/*
 * Sends nested objects and a list through encode and then decode, and expects the same fields
 * back.
 */
import { expect, it } from 'vitest'
import { encode } from '../src/lib/service/service.ts'
import { decode } from './form.ts'

it('reads what the pages send, at any depth', () => {
  const fields = {
    todo: 'x',
    cart: { 'A-1:0:2_77': { item_qty: '2', parts: { '77': { qty: '1' } } } },
    ids: ['7', '8'],
  }
  expect(JSON.parse(JSON.stringify(decode(String(encode(fields)))))).toEqual(fields)
})
