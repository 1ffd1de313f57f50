import type { Screen } from '../../pos.ts'
import { controls } from '../classic/later.ts'
import { clearAndDownload } from '../fresh-stock.ts'
import { olderDisplay, useOlderKey } from './display-link.ts'
import { lacks, second } from './index.ts'
import { requests, unread } from './service.ts'

/** What the second generation lacked at first, and the first one had neither. */
export const lackedAtFirst = {
  ...lacks,
  payingWithCredit: '.call_voucher_pay, #voucher_total_sum',
  expenses: '[data-dialog=r_ol_moneyout]',
  reportsOfOthers: '#staff_id',
  ordersToPickUp:
    '#actforpickup, #order_member_input, #order_member_pick, #order_member_qrcode_input, #order_member_qrcode',
}

/** The second generation as it was first, with the older customer display. */
export const atFirst = {
  ...second,
  pages: { ...second.pages, display: 'display' },
  service: {
    ...second.service,
    request: requests({
      ...unread,
      checkout_pos_v2: 'voucher_array',
      getshoporderlist: `${unread.getshoporderlist} ship_tel qrcode`,
      getreport2: 'drawer_id getall',
    }),
  },
  without: controls(lackedAtFirst),
  operations: { ...second.operations, ...olderDisplay, cleancart: clearAndDownload },
  load: [useOlderKey, ...second.load],
} satisfies Screen
