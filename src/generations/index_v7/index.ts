import { pairAnew } from '../../display/link.ts'
import { isOn } from '../../lib/lists.ts'
import { reword } from '../../lib/page/texts.ts'
import { start } from '../../pos.ts'
import { tags } from '../../promotions/coupon-list.ts'
import { classic } from '../classic/index.ts'
import { asListed, ofSeventh, shortLines } from '../classic/lines.ts'
import { requestWithout, unread, written } from '../classic/requests.ts'

/** When a package's quantity changes, this service takes only the package's stock id, without those of its parts. */
const withoutParts: typeof written = {
  ...written,
  ...shortLines(ofSeventh, asListed),
  get_wholesale_price: (own) => ({
    ...written.get_wholesale_price!(own),
    stock_id: String(own.stock_id).replace(/_.*/, ''),
  }),
}

/** The sales screen of the seventh generation, the first that sold packages and listed a member's coupons. */
start({
  ...classic,
  service: { ...classic.service, request: requestWithout(unread, withoutParts) },
  load: [
    pairAnew,
    () => reword({ 'Regular Priced Items (Except Special Offers)': '正價貨品(特價品除外)' }),
    () => tags.push([({ user_id, onetime }) => Number(user_id) === 0 && isOn(onetime), '一次性', 'One time']),
    ...classic.load,
  ],
})
