import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { earlier } from '../second/earlier.ts'

await enterApp()

/** The second generation as it was first. */
start(earlier)
