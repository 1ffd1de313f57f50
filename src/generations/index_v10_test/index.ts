import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { index_v10_test } from './screen.ts'

await enterApp()
start(index_v10_test)
