import type { Row } from '../pos.ts'
import { cartHandlers } from './cart-handlers.ts'

export const catalogueHandlers: Row[] = [['click', '.research_btn', 'download_product'], ...cartHandlers]
