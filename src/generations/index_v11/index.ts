import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { index_v11 } from './screen.ts'

await enterApp()
start(index_v11)
