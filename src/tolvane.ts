import { enterApp } from './devices/bridge.ts'
import { type Screen, start } from './pos.ts'
import * as shell from './shell/index.ts'

await enterApp()
start({
  operations: shell as Screen['operations'],
  handlers: [['click', '#logout_btn', 'on_logout_btn_click']],
  load: ['setdev', 'guard_page', 'watch_network'],
  ready: ['checkConnection', 'chk_mytoken'],
  deviceReady: [],
})
