import { display } from './customer/screen.ts'
import { forward_to_display, signInRows } from './customer/sign-in.ts'
import { enterApp } from './devices/bridge.ts'
import { start } from './pos.ts'

await enterApp()
start({ ...display, handlers: signInRows, load: [...display.load, forward_to_display] })
