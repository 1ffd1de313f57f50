/*
 * Joins the event rows of the offline modules, each an event, a selector and a function, into one
 * flat list. Rows from another module have to be spread here to be part of it.
 */
import type { Row } from '../pos.ts'
import { offlineCatalogueRows } from './catalogue.ts'
import { offlineCheckoutRows } from './checkout.ts'
import { offlineModeRows } from './mode.ts'
import { offlineOrderDetailRows } from './order-detail.ts'
import { offlineOrderListRows } from './order-list.ts'
import { offlineReceiptRows } from './receipt.ts'
import { offlineReportRows } from './report.ts'
import { uploadRows } from './upload.ts'

export const offlineHandlers: Row[] = [
  ...offlineModeRows,
  ...offlineCatalogueRows,
  ...offlineCheckoutRows,
  ...offlineOrderListRows,
  ...offlineOrderDetailRows,
  ...offlineReceiptRows,
  ...offlineReportRows,
  ...uploadRows,
]
