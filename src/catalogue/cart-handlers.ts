import { pos, type Row } from '../pos.ts'

export const cartHandlers: Row[] = [['click', '.addtoclass', ({ id }) => pos.addtocart(id)]]
