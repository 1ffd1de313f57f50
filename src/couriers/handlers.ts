/*
 * Joins the couriers' event rows into one list: waybill form, waybills, then labels.
 */
import type { Row } from '../pos.ts'
import { labelsRows } from './labels.ts'
import { waybillFormRows } from './waybill-form.ts'
import { waybillsRows } from './waybills.ts'

export const couriersHandlers: Row[] = [...waybillFormRows, ...waybillsRows, ...labelsRows]
