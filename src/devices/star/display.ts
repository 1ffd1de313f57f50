import { printable } from '../../lib/page/texts.ts'

/** The beginning of a text that fits. Signs outside Latin take two places. */
function cutForDisplay(text: string, places: number): string {
  let [taken, end] = [0, 0]
  for (const sign of text) {
    taken += sign.charCodeAt(0) > 0xff ? 2 * sign.length : 1
    if (taken > places) break
    end += sign.length
  }
  return text.slice(0, end)
}

/** A product on the two lines of the display that faces the customer. */
export const productLines = (name: unknown, price: unknown, currency = 'HKD'): [string, string] => [
  cutForDisplay(printable(name), 18),
  `${currency || 'HKD'} ${(Number.parseFloat(String(price)) || 0).toFixed(2)}`,
]
