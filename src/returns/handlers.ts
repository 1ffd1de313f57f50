/*
 * Joins the returns rows and the buy-again rows, returns first.
 */
import type { Row } from '../pos.ts'
import { buyAgainRows } from './buy-again.ts'
import { returnsRows } from './returns.ts'

export const returnsHandlers: Row[] = [...returnsRows, ...buyAgainRows]
