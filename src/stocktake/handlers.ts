/*
 * Joins the stock-take modules' rows of event, selector and handler into one flat list, sheets
 * first and stock edits last, adding none of its own.
 */
import type { Row } from '../pos.ts'
import { completingRows } from './completing.ts'
import { countingRows } from './counting.ts'
import { openingRows } from './opening.ts'
import { savingRows } from './saving.ts'
import { sheetsRows } from './sheets.ts'
import { showingRows } from './showing.ts'
import { stockEditRows } from './stock-edit.ts'

export const stocktakeHandlers: Row[] = [
  ...sheetsRows,
  ...openingRows,
  ...showingRows,
  ...countingRows,
  ...savingRows,
  ...completingRows,
  ...stockEditRows,
]
