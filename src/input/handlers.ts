/*
 * Joins the rows of four input modules into one list, from typed numbers to scan targets.
 */
import type { Row } from '../pos.ts'
import { keyboardModeRows } from './keyboard-mode.ts'
import { keypadRows } from './keypad.ts'
import { scanTargetRows } from './scan-target.ts'
import { typedNumbersRows } from './typed-numbers.ts'

export const inputHandlers: Row[] = [...typedNumbersRows, ...keyboardModeRows, ...keypadRows, ...scanTargetRows]
