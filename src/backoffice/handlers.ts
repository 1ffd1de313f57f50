import type { Row } from '../pos.ts'
import { drawerRows } from './drawer.ts'

export const backofficeHandlers: Row[] = [...drawerRows]
