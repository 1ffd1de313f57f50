import type { Row } from '../pos.ts'
import { starHandlers } from './star/handlers.ts'
import { terminalHandlers } from './sunmi/terminal.ts'

export const devicesHandlers: Row[] = [...starHandlers, ...terminalHandlers]
