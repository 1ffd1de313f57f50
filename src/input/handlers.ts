import type { Row } from '../pos.ts'
import { keyboardModeRows } from './keyboard-mode.ts'
import { keypadRows } from './keypad.ts'
import { scanTargetRows } from './scan-target.ts'

export const inputHandlers: Row[] = [...keyboardModeRows, ...keypadRows, ...scanTargetRows]
