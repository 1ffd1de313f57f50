/*
 * Passes on the click rows for the notice about open charges.
 */
import type { Row } from '../pos.ts'
import { openChargesRows } from './open-charges.ts'

export const chargesHandlers: Row[] = [...openChargesRows]
