import { op, type Screen } from '../pos.ts'
import { withoutSale } from '../staff-page.ts'
import { forward_signed_in, loginRows } from './login.ts'

/** The sign-in page. Older sales screens have the same one, with their own service. */
export const signIn: Screen = {
  operations: withoutSale,
  handlers: loginRows,
  load: [op.leave_main_site, forward_signed_in, op.setdev, op.watch_network],
  ready: [op.checkConnection],
  deviceReady: [op.register_push],
}
