import { enterApp } from '../devices/bridge.ts'
import { start } from '../pos.ts'
import { signIn } from '../sign-in/screen.ts'
import { place } from './place.ts'

await enterApp()
start({ ...signIn, ...place })
