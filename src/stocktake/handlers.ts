import type { Row } from '../pos.ts'
import { completingRows } from './completing.ts'
import { countingRows } from './counting.ts'
import { sheetsRows } from './sheets.ts'
import { stockEditRows } from './stock-edit.ts'

export const stocktakeHandlers: Row[] = [...sheetsRows, ...countingRows, ...completingRows, ...stockEditRows]
