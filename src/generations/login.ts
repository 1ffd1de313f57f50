import { enterApp } from '../devices/bridge.ts'
import { start } from '../pos.ts'
import { signIn } from '../sign-in/screen.ts'
import { place } from './place.ts'
import { signIns } from './sign-ins.ts'

await enterApp()
const read = signIns[place.pages.index]
start({ ...signIn, ...place, service: { ...place.service, ...(read && { read }) } })
