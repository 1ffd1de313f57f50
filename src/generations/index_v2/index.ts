import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { second } from '../earliest/index.ts'

await enterApp()

/** The second generation: the first with a cart on the device. */
start(second)
