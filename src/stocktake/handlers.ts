import type { Row } from '../pos.ts'
import { completingRows } from './completing.ts'
import { countingRows } from './counting.ts'
import { openingRows } from './opening.ts'
import { sheetsRows } from './sheets.ts'
import { stockEditRows } from './stock-edit.ts'

export const stocktakeHandlers: Row[] = [
  ...sheetsRows,
  ...openingRows,
  ...countingRows,
  ...completingRows,
  ...stockEditRows,
]
