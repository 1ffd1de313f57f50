/*
 * Joins the event rows of the cart's modules into one list, in the order in which they are spread
 * here, so that they can be registered together with a single import.
 */
import type { Row } from '../pos.ts'
import { addToCartRows } from './add-to-cart.ts'
import { clearCartRows } from './clear-cart.ts'
import { heldCartsRows } from './held-carts.ts'
import { lineDialogsRows } from './line-dialogs.ts'
import { lineEditsRows } from './line-edits.ts'
import { linePanelRows } from './line-panel.ts'
import { lineQuantityRows } from './line-quantity.ts'
import { newestLineRows } from './newest-line.ts'

export const cartHandlers: Row[] = [
  ...linePanelRows,
  ...lineEditsRows,
  ...lineQuantityRows,
  ...lineDialogsRows,
  ...heldCartsRows,
  ...addToCartRows,
  ...clearCartRows,
  ...newestLineRows,
]
