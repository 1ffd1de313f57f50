import { backofficeHandlers } from './backoffice/handlers.ts'
import { cartHandlers } from './cart/handlers.ts'
import { chargesHandlers } from './charges/handlers.ts'
import { checkoutHandlers } from './checkout/handlers.ts'
import { choicesHandlers } from './choices/handlers.ts'
import { couriersHandlers } from './couriers/handlers.ts'
import { creditHandlers } from './credit/handlers.ts'
import { devicesHandlers } from './devices/handlers.ts'
import { displayHandlers } from './display/handlers.ts'
import { keepPages } from './lib/page/kept-pages.ts'
import { afterFrame } from './lib/page/page.ts'
import { membersHandlers } from './members/handlers.ts'
import { offlineHandlers } from './offline/handlers.ts'
import { operations } from './operations.ts'
import { ordersHandlers } from './orders/handlers.ts'
import { op, pos, type Screen } from './pos.ts'
import { productsHandlers } from './products/handlers.ts'
import { promotionsHandlers } from './promotions/handlers.ts'
import { returnsHandlers } from './returns/handlers.ts'
import { saleHandlers } from './sale/handlers.ts'
import { openWaitingMessage } from './sign-in/order-message.ts'
import { staffHandlers } from './staff-page.ts'
import { stocktakeHandlers } from './stocktake/handlers.ts'
import { terminalHandlers } from './terminal/handlers.ts'

/** Staff need the catalogue first. Only then does the browser store the pages for times without a network. */
async function sellThenKeepPages(): Promise<void> {
  try {
    await pos.download_product()
  } finally {
    await afterFrame()
    keepPages()
  }
}

/** The current sales screen. Older sales screens are this one with some operations and handlers replaced. */
export const index_v10 = {
  operations,
  before: () => {
    // Staff may already scan: their codes wait until the catalogue is here.
    pos.watch_wedge_reader()
    return pos.sell_in_one_tab()
  },
  handlers: [
    // `staffHandlers` open dialogs, which the later handlers of the same tap fill.
    ...staffHandlers,
    ...productsHandlers,
    ...choicesHandlers,
    ...cartHandlers,
    ...saleHandlers,
    ...membersHandlers,
    ...promotionsHandlers,
    ...creditHandlers,
    ...ordersHandlers,
    ...couriersHandlers,
    ...returnsHandlers,
    ...checkoutHandlers,
    ...terminalHandlers,
    ...chargesHandlers,
    ...devicesHandlers,
    ...backofficeHandlers,
    ...stocktakeHandlers,
    ...displayHandlers,
    ...offlineHandlers,
  ],
  load: [
    op.leave_main_site,
    op.setdev,
    op.guard_page,
    op.keep_journal,
    op.send_to_lockers,
    op.ask_for_catalogue,
    op.remove_idle_controls,
    op.restore_keyboard_mode,
    op.restore_settings,
    op.restore_sheet,
    op.start_display_link,
    op.jspm_wiring,
    op.watch_printer,
    op.connect_terminal,
    op.watch_network,
    op.watch_member,
    op.answer_on_device,
    op.watch_pictures,
    op.dim_unsettled_amounts,
    op.drop_stray_taps,
    op.tap_with_both_hands,
    op.show_version,
  ],
  ready: [
    op.index_v10_dom_ready_star,
    op.checkConnection,
    // Draws the rows that `restore_sale` writes the discounts into.
    op.show_discount_html,
    op.restore_sale,
    op.restore_change,
    op.show_staff,
    op.show_role,
    op.restore_offline_orders,
    op.show_waiting_elsewhere,
    op.cache_placeholder,
    op.restore_price_list,
    op.restore_network_printer,
    op.restore_unprinted,
    op.chk_mytoken,
    op.restore_eco_mode,
    op.mark_held_carts,
    op.set_order_dates,
    op.show_open_charges,
    op.setstaffsale,
    op.download_tmp,
    op.show_category_tree,
    op.show_keywords,
    op.restore_cart,
    op.tell_refusal,
    // The catalogue reprices the cart, so the cart comes first.
    sellThenKeepPages,
    op.change_clang_active,
    openWaitingMessage,
  ],
  deviceReady: [op.sunmi_dom_ready, op.offer_bluetooth, op.show_cached_tiles, op.watch_second_screen, op.register_push],
} satisfies Screen
