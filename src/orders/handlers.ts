import type { Row } from '../pos.ts'
import { changeStatusRows } from './change-status.ts'
import { customerRows } from './customer.ts'
import { datesRows } from './dates.ts'
import { detailRows } from './detail.ts'
import { listRows } from './list.ts'
import { messagesRows } from './messages.ts'
import { paymentRows } from './payment.ts'
import { reprintRows } from './reprint.ts'
import { searchRows } from './search.ts'
import { supervisorRows } from './supervisor.ts'
import { ticksRows } from './ticks.ts'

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
