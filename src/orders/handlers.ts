import type { Row } from '../pos.ts'
import { datesRows } from './dates.ts'
import { detailRows } from './detail.ts'
import { listRows } from './list.ts'
import { messagesRows } from './messages.ts'
import { searchRows } from './search.ts'
import { ticksRows } from './ticks.ts'

export const ordersHandlers: Row[] = [
  ...listRows,
  ...searchRows,
  ...datesRows,
  ...ticksRows,
  ...detailRows,
  ...messagesRows,
]
