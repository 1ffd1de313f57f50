import { enterApp } from '../../devices/bridge.ts'
import { start } from '../../pos.ts'
import { atFirst } from '../earliest/at-first.ts'

await enterApp()

start(atFirst)
