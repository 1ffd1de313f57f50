import type { Row } from '../pos.ts'

export const catalogueHandlers: Row[] = [['click', '.research_btn', 'download_product']]
