import { op, type Row } from '../pos.ts'

export const displayHandlers: Row[] = [['change', '#nowinput', op.on_nowinput_change]]
