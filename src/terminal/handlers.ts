/*
 * Joins the rows of the terminal's modules into one list, each module keeping its own events,
 * selectors and handlers together.
 */
import type { Row } from '../pos.ts'
import { connectionRows } from './connection.ts'
import { logRows } from './log.ts'
import { payRows } from './pay.ts'
import { servicesRows } from './services.ts'
import { settlementRows } from './settlement.ts'
import { undoRows } from './undo.ts'

export const terminalHandlers: Row[] = [
  ...connectionRows,
  ...payRows,
  ...servicesRows,
  ...settlementRows,
  ...undoRows,
  ...logRows,
]
