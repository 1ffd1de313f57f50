import { printable } from '../../lib/page/texts.ts'

/** As much of a text as fits into `columns`. Signs outside Latin are two columns wide. */
function cutForDisplay(text: string, columns: number): string {
  let [taken, end] = [0, 0]
  for (const sign of text) {
    taken += sign.charCodeAt(0) > 0xff ? 2 * sign.length : 1
    if (taken > columns) break
    end += sign.length
  }
  return text.slice(0, end)
}

/** A product on the two lines of the display that faces the customer. */
export const productLines = (name: unknown, price: unknown, currency = 'HKD'): [string, string] => [
  cutForDisplay(printable(name), 18),
  `${currency || 'HKD'} ${(Number.parseFloat(String(price)) || 0).toFixed(2)}`,
]
