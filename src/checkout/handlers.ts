import type { Row } from '../pos.ts'

export const checkoutHandlers: Row[] = []
