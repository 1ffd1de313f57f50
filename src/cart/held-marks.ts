import { fingerprints } from '../lib/store/fingerprint.ts'
import type { HeldCart } from '../sale/types.ts'

/** The marks by which parked carts are compared. A cart keeps its mark when its sale gets a new code. */
export const heldMarks = (carts: readonly HeldCart[]): string[] =>
  fingerprints(carts.map((held) => held && { ...held, later_code: undefined }))
