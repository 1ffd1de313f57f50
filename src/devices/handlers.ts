import type { Row } from '../pos.ts'
import { starHandlers } from './star/handlers.ts'
import { sunmiHandlers } from './sunmi/handlers.ts'

export const devicesHandlers: Row[] = [...starHandlers, ...sunmiHandlers]
