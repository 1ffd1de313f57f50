let count = 0
let allSettled = 0
const settled = new Map<string, number>()

/**
 * Numbers the taps on the cart. To add a product takes an answer of the service, while a typed quantity, a removal and
 * a cleared cart count at once. So if staff remove a line whose product is still on its way, the late answer must not
 * bring it back: each tap gets a number, and those before a removal no longer count.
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
