import { op, type Screen } from '../pos.ts'
import { staffOperations } from '../staff-page.ts'
import { loginRows } from './login.ts'

/** The page where staff sign in. An earlier screen has its own, so that its staff come back to it. */
export const signIn: Screen = {
  operations: staffOperations,
  handlers: loginRows,
  load: [op.leave_main_site, op.forward_signed_in, op.setdev, op.watch_network],
  ready: [op.checkConnection],
  deviceReady: [op.register_push],
}
