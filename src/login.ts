import { enterApp } from './devices/bridge.ts'
import { type Screen, start } from './pos.ts'
import { loginHandlers } from './shell/handlers.ts'
import * as shell from './shell/index.ts'

await enterApp()
start({
  operations: shell as Screen['operations'],
  handlers: loginHandlers,
  load: ['leave_main_site', 'forward_signed_in', 'setdev', 'watch_network'],
  ready: ['checkConnection'],
  deviceReady: ['register_push'],
})
