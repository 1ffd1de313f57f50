import { op, type Screen } from '../pos.ts'
import { withoutSale } from '../staff-page.ts'
import { forward_signed_in, loginRows } from './login.ts'

/** The page where staff sign in. An older sales screen has its own, so that its staff come back to it. */
export const signIn: Screen = {
  operations: withoutSale,
  handlers: loginRows,
  load: [op.leave_main_site, forward_signed_in, op.setdev, op.watch_network],
  ready: [op.checkConnection],
  deviceReady: [op.register_push],
}
