/*
 * Joins the event rows of the member prompt and of pairing into one list.
 */
import type { Row } from '../pos.ts'
import { memberPromptRows } from './member-prompt.ts'
import { pairingRows } from './pairing.ts'

export const displayHandlers: Row[] = [...memberPromptRows, ...pairingRows]
