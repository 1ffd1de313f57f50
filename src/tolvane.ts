import { enterApp } from './devices/bridge.ts'
import { op, type Screen, start } from './pos.ts'
import * as shell from './shell/index.ts'

await enterApp()
start({
  operations: shell as Screen['operations'],
  handlers: [['click', '#logout_btn', op.on_logout_btn_click]],
  load: [op.setdev, op.guard_page, op.watch_network],
  ready: [op.checkConnection, op.chk_mytoken],
  deviceReady: [],
})
