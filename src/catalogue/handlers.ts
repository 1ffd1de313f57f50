import type { Row } from '../pos.ts'

export const catalogueHandlers: Row[] = []
