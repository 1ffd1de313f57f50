/*
 * Starts a variant of the `index_v10` screen by laying its own settings over the shared ones.
 * Later spreads win, so the operations named here replace those of `index_v10`, while the rest
 * stay. The first load steps change objects that other modules share, such as `printers` and
 * `settings`, and the load steps of `index_v10` run after them.
 */
import './print-status.css'
import { printers } from '../../devices/printers.ts'
import { greeting, language } from '../../devices/star/older-plugin.ts'
import { index_v10 } from '../../index_v10.ts'
import { settings } from '../../installation.ts'
import { paymentStatus } from '../../orders/statuses.ts'
import { start } from '../../pos.ts'
import { open_drawer, print_voucher_receipts } from '../one-paper.ts'
import { place } from '../place.ts'
import { useOlderStar } from '../star-link.ts'
import { storedPlatform } from '../stored-platform.ts'
import { readAnswer } from './answers.ts'
import { printerWithStatus } from './print-status.ts'
import { print_order_receipts } from './receipts.ts'

const { operations, load } = index_v10
/**
 * Stands in for operations that this screen leaves out, and for `told` in `print_out` when the
 * caller gives none.
 */
const nothing = async () => {}

/** The screen for trying out printers: it tells how far the receipts are, and prints through the app's earlier plug-in. */
start({
  ...index_v10,
  ...place,
  service: { ...place.service, read: readAnswer },
  without: '#sunmi_area',
  operations: {
    ...operations,
    getplatform: storedPlatform,
    sunmi_dom_ready: nothing,
    show_version: nothing,
    open_drawer,
    print_order_receipts,
    print_voucher_receipts,
    // `printerWithStatus` tells staff when the receipts are printed.
    print_out: (plan, told = nothing, printed) => operations.print_out(plan, told, printed),
  },
  load: [
    () => Object.assign(printers, { star: printerWithStatus }),
    () => Object.assign(language, { ofReceipts: greeting }),
    () => Object.assign(settings, { couponTypeStores: [] }),
    () => Object.assign(paymentStatus, { C1: paymentStatus.C }),
    useOlderStar,
    ...load,
  ],
})
