import { enterApp } from './devices/bridge.ts'
import { index_v10 } from './index_v10.ts'
import { service } from './lib/service.ts'
import { pos, start } from './pos.ts'

await enterApp()
service.replaced = () => pos.replaced_login()
start(index_v10)
