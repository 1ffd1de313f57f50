/*
 * Checks that `readAnswer` drops arrival dates for `get_wholesale_price` alone, and accepts an
 * answer without products.
 */
import { expect, it } from 'vitest'
import { readAnswer } from './answers.ts'

/**
 * Built anew for each use, since `readAnswer` deletes in place.
 */
const products = () => ({ vela_product_list: [{ arr_date: '2027-04-12', package_val: 1 }] })

it.each([
  ['get_wholesale_price', products(), { vela_product_list: [{ package_val: 1 }] }],
  ['getshoporder', products(), products()],
  ['get_wholesale_price', {}, {}],
])('reads the answer to %s', (todo, answer, read) => {
  expect(readAnswer(answer, todo)).toEqual(read)
})
