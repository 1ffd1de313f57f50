import { inputHandlers } from './input/handlers.ts'
import * as input from './input/index.ts'
import { settingsHandlers } from './settings/handlers.ts'
import * as settings from './settings/index.ts'
import { shellHandlers } from './shell/handlers.ts'
import * as shell from './shell/index.ts'
import { signInHandlers } from './sign-in/handlers.ts'
import * as signIn from './sign-in/index.ts'

/** What every page has that staff work on: the frame, the sign-in, the keypads and the settings. */
export const staffOperations = { ...shell, ...signIn, ...input, ...settings }
export const staffHandlers = [...shellHandlers, ...signInHandlers, ...inputHandlers, ...settingsHandlers]

/**
 * The operations of a page that sells nothing. Signing out and push messages call the others on every page, but without a
 * sale they have nothing to do.
 */
export const withoutSale = {
  ...staffOperations,
  leave_display: (): void => {},
  leave_early_scans: async () => true,
  leave_stocktake: async () => true,
  list_offline_orders: (): void => {},
  open_clicked_order: (): void => {},
  upload_tmp: async () => {},
}
