import { fingerprints } from '../lib/store/fingerprint.ts'
import type { HeldCart } from '../sale/types.ts'

/** The marks by which parked carts are compared. One stays the same whatever code its sale goes on under. */
export const heldMarks = (carts: readonly HeldCart[]): string[] =>
  fingerprints(carts.map((held) => held && { ...held, later_code: undefined }))
