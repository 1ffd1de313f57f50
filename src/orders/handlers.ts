/*
 * Joins the event rows of the order list, the order's details, status changes and the supervisor
 * into one array, so a further module's rows take part only once they are spread in here.
 */
import type { Row } from '../pos.ts'
import { changeStatusRows } from './change-status.ts'
import { customerRows } from './detail/customer.ts'
import { detailRows } from './detail/detail.ts'
import { messagesRows } from './detail/messages.ts'
import { paymentRows } from './detail/payment.ts'
import { reprintRows } from './detail/reprint.ts'
import { datesRows } from './list/dates.ts'
import { listRows } from './list/list.ts'
import { searchRows } from './list/search.ts'
import { ticksRows } from './list/ticks.ts'
import { supervisorRows } from './supervisor.ts'

/**
 * Spreading keeps every row in this sequence, and two rows for the same event and selector would
 * both stay.
 */
export const ordersHandlers: Row[] = [
  ...listRows,
  ...searchRows,
  ...datesRows,
  ...ticksRows,
  ...detailRows,
  ...messagesRows,
  ...customerRows,
  ...paymentRows,
  ...changeStatusRows,
  ...supervisorRows,
  ...reprintRows,
]
