/**
 * Gives a function that tells later whether a value is still the same as now. Staff go on while the service works: its
 * answer must not change the next sale, or appear on another order.
 */
export function still(value: () => unknown): () => boolean {
  const before = value()
  return () => value() === before
}

/** How often `newest` was called for each subject. */
const calls = new Map<string, number>()

/**
 * Call this when you send a request. It gives a function that tells later whether that is still the newest request about this
 * subject: an older answer must not replace a newer one.
 */
export function newest(about: string): () => boolean {
  calls.set(about, (calls.get(about) ?? 0) + 1)
  return still(() => calls.get(about))
}
