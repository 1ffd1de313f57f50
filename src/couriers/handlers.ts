import type { Row } from '../pos.ts'
import { labelsRows } from './labels.ts'
import { waybillsRows } from './waybills.ts'

export const couriersHandlers: Row[] = [...waybillsRows, ...labelsRows]
