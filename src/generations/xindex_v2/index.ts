/*
 * Starts the screen from `atFirst` as it is, changing nothing.
 */
import { start } from '../../pos.ts'
import { atFirst } from '../earliest/at-first.ts'

start(atFirst)
