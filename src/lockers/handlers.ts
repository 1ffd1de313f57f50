/*
 * Joins the handler rows of the lockers modules into one list, which the screen puts after the
 * staff, device and supervisor rows.
 */
import type { Row } from '../pos.ts'
import { changesRows } from './changes.ts'
import { chooseRows } from './choose.ts'
import { contentsRows } from './contents.ts'
import { detailRows } from './detail.ts'
import { loadRows } from './load.ts'
import { oneOrderRows } from './one-order.ts'
import { printRows } from './print.ts'
import { topUpRows } from './top-up.ts'

export const lockersHandlers: Row[] = [
  ...loadRows,
  ...chooseRows,
  ...changesRows,
  ...oneOrderRows,
  ...contentsRows,
  ...topUpRows,
  ...printRows,
  ...detailRows,
]
