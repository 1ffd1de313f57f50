import { enterApp } from './devices/bridge.ts'
import { op, type Screen, start } from './pos.ts'
import * as shell from './shell/index.ts'
import { loginRows } from './shell/login.ts'

await enterApp()
start({
  operations: shell as Screen['operations'],
  handlers: loginRows,
  load: [op.leave_main_site, op.forward_signed_in, op.setdev, op.watch_network],
  ready: [op.checkConnection],
  deviceReady: [op.register_push],
})
