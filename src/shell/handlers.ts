import { keyboardModeRows } from '../input/keyboard-mode.ts'
import { keypadRows } from '../input/keypad.ts'
import { scanTargetRows } from '../input/scan-target.ts'
import type { Row } from '../pos.ts'
import { preferencesRows } from '../settings/preferences.ts'
import { shopChoiceRows } from '../settings/shop-choice.ts'
import { staffStateRows } from '../settings/staff-state.ts'
import { leaveRows } from '../sign-in/leave.ts'
import { oneTabRows } from '../sign-in/one-tab.ts'
import { sessionRows } from '../sign-in/session.ts'
import { fullScreenRows } from './full-screen.ts'
import { navigationRows } from './navigation.ts'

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
