/*
 * Joins the event rows of the drawer, report, entry edits, money movements and handover into one
 * exported table.
 */
import type { Row } from '../pos.ts'
import { drawerRows } from './drawer.ts'
import { entryEditsRows } from './entry-edits.ts'
import { handoverRows } from './handover.ts'
import { movementsRows } from './movements.ts'
import { reportRows } from './report.ts'

export const backofficeHandlers: Row[] = [
  ...drawerRows,
  ...reportRows,
  ...entryEditsRows,
  ...movementsRows,
  ...handoverRows,
]
