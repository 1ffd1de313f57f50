/*
 * Checks the arithmetic of counts and how they are merged, without a page or a service.
 */
import { expect, it } from 'vitest'
import {
  barcodes,
  difference,
  differs,
  isOdd,
  type Lines,
  mergeCounts,
  oneMore,
  type StocktakeLine,
  stillUnsaved,
} from './sheet.ts'

const line = (sub_barcode: string, item_qty: number, inventory_qty: string | number) =>
  ({ sub_barcode, item_qty, inventory_qty }) as StocktakeLine

it.each([
  ['', 1],
  ['3.7', 4],
  [4, 5],
  ['many', 1],
])('counts %j to %i', (counted, next) => {
  expect(oneMore(counted)).toBe(next)
})

it('compares a count with the stock', () => {
  expect([line('', 3, ''), line('', 3, '3'), line('', 3, 5)].map(difference)).toEqual([-3, 0, 2])
  expect(differs(line('', 3, 'x'))).toBe(true)
  // Half a piece and a count below 0 are odd. An empty count gives -3, and 1.5 against 2.5 gives
  // -1: both whole.
  const odd = [line('', 3, '3.5'), line('', 3, '-3'), line('', 3, ''), line('', 2.5, '1.5')].map(isOdd)
  expect(odd).toEqual([true, true, false, false])
})

it('keeps the counts that were made while the sheet was saved', () => {
  const stored: Lines = { 1: line('a', 1, 7), 2: line('a', 1, 7) }
  const left = stillUnsaved({ 1: 8, 2: 7 }, { 1: 7, 2: 7 })
  expect(left).toEqual({ 1: 8 })
  // Key 9 isn't on the stored sheet, so its count is dropped.
  expect(Object.values(mergeCounts(stored, { ...left, 9: 1 })).map(({ inventory_qty }) => inventory_qty)).toEqual([
    8, 7,
  ])
  expect(barcodes(stored).get('a')).toBe('2')
})
