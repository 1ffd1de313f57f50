import { enterApp } from '../../devices/bridge.ts'
import { store } from '../../lib/store/store.ts'
import { start } from '../../pos.ts'
import { classic } from '../classic/index.ts'

await enterApp()

/** The seventh generation, the first that sold packages and listed a member's coupons. */
start({
  ...classic,
  // Staff pair the customer display anew each time.
  load: [() => store.remove('myipad'), ...classic.load],
})
