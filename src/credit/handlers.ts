/*
 * Joins the event rows for paying, undoing, packages and top-ups into one list.
 */
import type { Row } from '../pos.ts'
import { packagesRows } from './packages.ts'
import { payRows } from './pay.ts'
import { topUpRows } from './top-up.ts'
import { undoRows } from './undo.ts'

export const creditHandlers: Row[] = [...payRows, ...undoRows, ...packagesRows, ...topUpRows]
