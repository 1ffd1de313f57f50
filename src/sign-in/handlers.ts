import type { Row } from '../pos.ts'
import { leaveRows } from './leave.ts'
import { oneTabRows } from './one-tab.ts'
import { sessionRows } from './session.ts'

export const signInHandlers: Row[] = [...leaveRows, ...oneTabRows, ...sessionRows]
