import { expect, it } from 'vitest'
import { readAnswer } from './answers.ts'

it.each([
  [
    'getshoporderlist',
    '{"vela_order_list":[{"id":7,"payment_status": "C1"}]}',
    { vela_order_list: [{ id: '7', payment_status: 'C' }] },
  ],
  [
    'get_wholesale_price',
    '{"vela_product_list":[{"arr_date":"2027-04-12","package_val":1}]}',
    { vela_product_list: [{ package_val: 1 }] },
  ],
  [
    'getshoporder',
    '{"vela_product_list":[{"arr_date":"2027-04-12"}]}',
    { vela_product_list: [{ arr_date: '2027-04-12' }] },
  ],
  ['get_wholesale_price', 'null', null],
])('reads the answer to %s: %s', (todo, text, answer) => {
  expect(readAnswer(text, todo)).toEqual(answer)
})
