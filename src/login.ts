import { enterApp } from './devices/bridge.ts'
import { start } from './pos.ts'
import { signIn } from './sign-in/screen.ts'

await enterApp()
start(signIn)
