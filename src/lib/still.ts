/**
 * Gives a function that tells later whether a value is still the same as now. Staff go on while the service works: its
 * answer must not change the next sale, or appear on another order.
 */
export function still(value: () => unknown): () => boolean {
  const before = value()
  return () => value() === before
}
