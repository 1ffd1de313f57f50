import type { Row } from '../pos.ts'

export const displayHandlers: Row[] = [['change', '#nowinput', 'on_nowinput_change']]
