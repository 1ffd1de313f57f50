import type { Row } from '../pos.ts'
import { fullScreenRows } from './full-screen.ts'
import { keyboardModeRows } from './keyboard-mode.ts'
import { keypadRows } from './keypad.ts'
import { leaveRows } from './leave.ts'
import { navigationRows } from './navigation.ts'
import { oneTabRows } from './one-tab.ts'
import { preferencesRows } from './preferences.ts'
import { scanTargetRows } from './scan-target.ts'
import { sessionRows } from './session.ts'
import { shopChoiceRows } from './shop-choice.ts'
import { staffStateRows } from './staff-state.ts'

export const shellHandlers: Row[] = [
  ...navigationRows,
  ...sessionRows,
  ...scanTargetRows,
  ...keyboardModeRows,
  ...keypadRows,
  ...fullScreenRows,
  ...leaveRows,
  ...oneTabRows,
  ...shopChoiceRows,
  ...preferencesRows,
  ...staffStateRows,
]
