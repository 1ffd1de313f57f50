import type { Row } from '../pos.ts'

export const devicesHandlers: Row[] = []
