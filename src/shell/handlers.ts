import type { Row } from '../pos.ts'
import { fullScreenRows } from './full-screen.ts'
import { navigationRows } from './navigation.ts'

export const shellHandlers: Row[] = [...navigationRows, ...fullScreenRows]
