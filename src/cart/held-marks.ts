import { fingerprints } from '../lib/store/fingerprint.ts'
import { store } from '../lib/store/store.ts'
import type { HeldCart } from '../sale/types.ts'

/** What a parked cart is known by on every till, however its sale went on there. */
export const heldNames = (carts: readonly HeldCart[]): string[] =>
  fingerprints(carts.map((held) => held && { ...held, later_code: undefined, paid: undefined, sent: undefined }))

/** These marks also tell how far the sale is. So they show whether the service has a parked cart as it is here. */
export const heldMarks = (carts: readonly HeldCart[]): string[] =>
  heldNames(carts).map((name, at) => `${name}${carts[at]?.paid ? '+' : carts[at]?.sent ? '!' : ''}`)

export const namesIn = (marks = ''): string[] => marks.split(' ').map((mark) => mark.replace(/[+!]$/, ''))

/** The parked carts that were removed here. The service may still have them, and must not bring them back. */
export const removedCarts = (): string[] => store.get('removed_carts').split(' ')
