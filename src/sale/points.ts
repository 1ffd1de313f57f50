import type { PointRules } from '../cart/cart-line.ts'
import { isOn } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { currentCart } from './cart.ts'
import { sale } from './sale.ts'
import type { CartLine } from './types.ts'

/** Some older sales screens don't round points, or base them on another price. */
export const giving: Pick<PointRules, 'exact' | 'priceOf'> = {}

/** Whether points are given line by line, instead of for the order's total. */
export const pointsPerLine = (): boolean => store.get('set_pt') === '1' && store.get('save_pt') === '1'

/** How the store gives points for a line. */
export const pointRules = () => ({
  // Screens that don't round points give none for a line while the store has points turned off.
  save_pt: giving.exact ? Number(pointsPerLine()) : store.get('save_pt'),
  unit_price: store.get('unit_price'),
  ...giving,
})

/**
 * Whether a line is a points redemption, which only members may buy. Its first step may cost 0 points.
 */
export const paidWithPoints = ({ item_ptu, item_ptu_total, pt_use_val }: CartLine): boolean =>
  item_ptu > 0 || item_ptu_total > 0 || isOn(pt_use_val)

export const tooFewPoints: Words = ['會員積分不足', 'Not enough membership points']

/** Whether the cart costs more points than the member has, or would with `points` for the line under `key`. */
export function lacksPoints(key = '', points = 0): boolean {
  const others = Object.entries(currentCart()).filter(([other]) => other !== key)
  const spent = others.reduce((sum, [, line]) => sum + (Number(line.item_ptu_total) || 0), points)
  return spent > Math.max(0, Number(sale.member?.now_pt ?? 0))
}

/** Whether the member has enough points when the line under `key` costs `points`. If not, staff are told. */
export function affordable(key: string, points: number): boolean {
  if (points <= 0 || !lacksPoints(key, points)) return true
  dialog.alert(t(...tooFewPoints))
  return false
}
