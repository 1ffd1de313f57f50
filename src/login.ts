import { enterApp } from './devices/bridge.ts'
import { service } from './lib/service.ts'
import { pos, type Screen, start } from './pos.ts'
import { loginHandlers } from './shell/handlers.ts'
import * as shell from './shell/index.ts'

await enterApp()
service.replaced = () => pos.replaced_login()
start({
  operations: shell as Screen['operations'],
  handlers: loginHandlers,
  load: ['leave_main_site', 'forward_signed_in', 'setdev', 'watch_network'],
  ready: ['checkConnection'],
  deviceReady: ['register_push'],
})
