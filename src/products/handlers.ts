/*
 * Joins the event rows of the product modules into one list, in which each module's rows keep
 * their own order.
 */
import type { Row } from '../pos.ts'
import { arrowsRows } from './arrows.ts'
import { barcodeRows } from './barcode.ts'
import { downloadRows } from './download.ts'
import { keywordsRows } from './keywords.ts'
import { searchRows } from './search.ts'
import { tiersRows } from './tiers.ts'

export const productsHandlers: Row[] = [
  ...downloadRows,
  ...searchRows,
  ...arrowsRows,
  ...keywordsRows,
  ...barcodeRows,
  ...tiersRows,
]
