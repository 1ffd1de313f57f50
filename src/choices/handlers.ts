/*
 * Joins the event rows of all choice dialogs into one list, beginning with the row for a closed
 * dialog.
 */
import type { Row } from '../pos.ts'
import { addOnsRows } from './add-ons.ts'
import { choicesRows } from './choices.ts'
import { optionsRows } from './options.ts'
import { packagesRows } from './packages.ts'
import { redemptionRows } from './redemption.ts'

export const choicesHandlers: Row[] = [
  ...choicesRows,
  ...optionsRows,
  ...packagesRows,
  ...redemptionRows,
  ...addOnsRows,
]
