import { present } from '../../lib/lists.ts'
import { type Fields, type Reply, service } from '../../lib/service/service.ts'
import type { Screen } from '../../pos.ts'
import type { Member } from '../../sale/types.ts'
import { controls, laterThanFirst } from '../classic/later.ts'
import { clearAndDownload } from '../fourth/fresh-stock.ts'
import { olderDisplay, useOlderKey } from './display-link.ts'
import { second } from './index.ts'
import { markByProduct } from './products.ts'
import { answer_on_device, read, requests, unread } from './service.ts'

/** A member's phone, if there is one, and the name that they sign in with. Orders have one field for both. */
const withPhone = (answer: object): object => {
  const { info_tel, username } = answer as Member
  return present(info_tel) ? { ...answer, username: `${info_tel} (${username})` } : answer
}

/** This service has one command to change the status of one order or several. It can't change how several are paid. */
export const several = {
  order_order_status_pos2: (own: Fields): Promise<Reply> =>
    service.post('order_order_status_pos', own, { quiet: true }),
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
    read: (answer: object, todo: string) => read(todo === 'nqrc_myid' ? withPhone(answer) : answer, todo),
  },
  without: controls(laterThanFirst),
  operations: {
    ...second.operations,
    ...olderDisplay,
    cleancart: clearAndDownload,
    answer_on_device: () => answer_on_device(several),
  },
  load: [useOlderKey, ...second.load, markByProduct],
} satisfies Screen
