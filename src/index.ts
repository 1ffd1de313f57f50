import { enterApp } from './devices/bridge.ts'
import { index_v10 } from './index_v10.ts'
import { start } from './pos.ts'

await enterApp()
start(index_v10)
