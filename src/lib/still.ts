/**
 * Tells later whether a value is the same as now. Staff go on while the service works: an answer must not reach the next
 * sale, or stand above another order.
 */
export function still(value: () => unknown): () => boolean {
  const before = value()
  return () => value() === before
}
