import { enterApp } from './devices/bridge.ts'
import { lockers } from './lockers/screen.ts'
import { start } from './pos.ts'

await enterApp()
start(lockers)
