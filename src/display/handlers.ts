import type { Row } from '../pos.ts'

export const displayHandlers: Row[] = []
