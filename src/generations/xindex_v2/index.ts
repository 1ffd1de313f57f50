import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { atFirst } from '../earliest/at-first.ts'

await enterApp()

/** The second generation as it was first. */
start(atFirst)
