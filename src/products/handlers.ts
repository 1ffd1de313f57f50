import type { Row } from '../pos.ts'
import { barcodeRows } from './barcode.ts'
import { downloadRows } from './download.ts'
import { keywordsRows } from './keywords.ts'
import { searchRows } from './search.ts'
import { tiersRows } from './tiers.ts'

export const productsHandlers: Row[] = [...downloadRows, ...searchRows, ...keywordsRows, ...barcodeRows, ...tiersRows]
