import type { Row } from '../pos.ts'
import { leaveRows } from './leave.ts'
import { orderMessageRows } from './order-message.ts'
import { sessionRows } from './session.ts'

export const signInHandlers: Row[] = [...leaveRows, ...sessionRows, ...orderMessageRows]
