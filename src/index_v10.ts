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
  },
  handlers: [...shellHandlers, ...catalogueHandlers, ...checkoutHandlers, ...devicesHandlers, ...displayHandlers],
  load: [
    'leave_main_site',
    'setdev',
    'guard_page',
    'send_to_lockers',
    'sell_in_one_tab',
    'remove_idle_controls',
    'restore_keyboard_mode',
    'restore_settings',
    'start_display_link',
    'jspm_wiring',
    'watch_printer',
    'connect_terminal',
    'watch_network',
    'watch_wedge_reader',
    'show_version',
  ],
  ready: [
    'sunmi_dom_ready',
    'index_v10_dom_ready_star',
    'checkConnection',
    'show_discount_html',
    'show_staff',
    'restore_price_list',
    'restore_network_printer',
    'chk_mytoken',
    'restore_eco_mode',
    'mark_held_carts',
    'show_open_top_ups',
    'setstaffsale',
    // Its answer starts the catalogue download, whose answer reprices the cart.
    'download_tmp',
    'show_category_tree',
    'show_keywords',
    'show_cart',
    'change_clang_active',
    'updateAmount',
  ],
  deviceReady: ['show_cached_tiles', 'watch_second_screen', 'register_push'],
}
