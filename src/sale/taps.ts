let count = 0
let allSettled = 0
const settled = new Map<string, number>()

/**
 * An add is answered late, and answers overtake one another; a quantity that someone types, a removal and a clearing
 * hold at once. So that the cart ends as it would have without any delay, what was added before one of those
 * no longer counts when its answer comes.
 */
export const taps = {
  next: (): number => ++count,
  settle: (key: string): void => void settled.set(key, ++count),
  settleAll(): void {
    allSettled = ++count
    settled.clear()
  },
  counts: (tap: number, key = ''): boolean => tap > Math.max(allSettled, settled.get(key) ?? 0),
}
