import type { Screen } from '../../pos.ts'
import { controls, laterThanFirst } from '../classic/later.ts'
import { clearAndDownload } from '../fourth/fresh-stock.ts'
import { olderDisplay, useOlderKey } from './display-link.ts'
import { second } from './index.ts'
import { requests, unread } from './service.ts'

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
  without: controls(laterThanFirst),
  operations: { ...second.operations, ...olderDisplay, cleancart: clearAndDownload },
  load: [useOlderKey, ...second.load],
} satisfies Screen
