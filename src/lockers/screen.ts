/*
 * Puts the lockers page together as one Screen: its operations, service address, handlers and
 * start-up steps. Locker functions are plugged in under the names of shared operations, so a
 * barcode goes to findScannedOrder. The last ready step waits for the first list before it opens
 * the order of a push message, so that the order's full number can be found on the board.
 */
import { devicesHandlers } from '../devices/handlers.ts'
import * as devices from '../devices/index.ts'
import { watch_wedge_reader } from '../input/wedge.ts'
import { settings } from '../installation.ts'
import { on_vcode_ok_click, supervisorRows } from '../orders/supervisor.ts'
import { op, pos, type Screen } from '../pos.ts'
import { staffHandlers, withoutSale } from '../staff-page.ts'
import { findScannedOrder } from './choose.ts'
import { openClickedOrder } from './detail.ts'
import { lockersHandlers } from './handlers.ts'
import { showFirstList } from './load.ts'
import { usePrinter } from './star.ts'

/** The page for the parcel lockers. It shares the sign-in, the dialogs and the printers with the sales screen. */
export const lockers: Screen = {
  operations: {
    ...withoutSale,
    ...devices,
    on_vcode_ok_click,
    // The entries written out here come after the two spreads, so they win over operations of the
    // same name in withoutSale and devices. Moved above the spreads, they could be replaced.
    receipt_roads: () => ['star', 'bluetooth'],
    handlePosBarcode: findScannedOrder,
    open_clicked_order: openClickedOrder,
  },
  service: { address: () => settings.api_url_old },
  // Locker slips are composed for Star and Bluetooth printers alone.
  without: '.class_localprint, .localprint_err, #sunmi_area',
  handlers: [...staffHandlers, ...devicesHandlers, ...supervisorRows, ...lockersHandlers],
  load: [
    op.leave_main_site,
    op.setdev,
    op.guard_page,
    op.remove_idle_controls,
    () => pos.restore_keyboard_mode(false),
    op.change_clang_active,
    op.watch_printer,
    op.watch_network,
    watch_wedge_reader,
    op.drop_stray_taps,
    usePrinter,
  ],
  ready: [
    op.checkConnection,
    op.restore_network_printer,
    op.restore_unprinted,
    () => showFirstList().then(openClickedOrder),
  ],
  deviceReady: [op.index_v10_dom_ready_star, op.offer_bluetooth, op.register_push],
}
