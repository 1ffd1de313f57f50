import * as backoffice from './backoffice/index.ts'
import { catalogueHandlers } from './catalogue/handlers.ts'
import * as catalogue from './catalogue/index.ts'
import { checkoutHandlers } from './checkout/handlers.ts'
import * as checkout from './checkout/index.ts'
import { devicesHandlers } from './devices/handlers.ts'
import * as devices from './devices/index.ts'
import { displayHandlers } from './display/handlers.ts'
import * as display from './display/index.ts'
import * as offline from './offline/index.ts'
import * as orders from './orders/index.ts'
import type { Screen } from './pos.ts'
import { shellHandlers } from './shell/handlers.ts'
import * as shell from './shell/index.ts'
import * as terminal from './terminal/index.ts'

/** The current sales screen. An earlier generation is this one with some operations and tables replaced. */
export const index_v10: Screen = {
  operations: {
    ...shell,
    ...catalogue,
    ...checkout,
    ...devices,
    ...orders,
    ...backoffice,
    ...offline,
    ...terminal,
    ...display,
  } as Screen['operations'],
  handlers: [...shellHandlers, ...catalogueHandlers, ...checkoutHandlers, ...devicesHandlers, ...displayHandlers],
  load: ['guard_page', 'setdev', 'restore_keyboard_mode'],
  // The staff member's terminal state will start the download, once it is there.
  ready: ['download_product'],
}
