/*
 * Gathers the rows of event handlers for the sale.
 */
import type { Row } from '../pos.ts'
import { priceListRows } from './price-list.ts'

export const saleHandlers: Row[] = [...priceListRows]
