/*
 * Starts the current sales screen as it is, with nothing replaced.
 */
import { index_v10 } from './index_v10.ts'
import { start } from './pos.ts'

start(index_v10)
