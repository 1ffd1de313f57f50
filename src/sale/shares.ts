import { cents } from '../lib/money.ts'
import type { Numeric } from './types.ts'

/** Works out what was paid for each line, in cents: what is taken off some lines is split among them by their amounts. */
export function sharing<Line extends { item_subtotal: Numeric }>(lines: readonly Line[]) {
  const paid = new Map(lines.map((line) => [line, cents(line.item_subtotal)]))
  const worth = (goods: readonly Line[]): number => goods.reduce((all, line) => all + paid.get(line)!, 0)
  return {
    paid,
    worth,
    takeOff(cents: number, goods: readonly Line[]): void {
      const whole = worth(goods)
      for (const line of goods) paid.set(line, paid.get(line)! * (whole > 0 ? Math.max(0, 1 - cents / whole) : 0))
    },
  }
}
