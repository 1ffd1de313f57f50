import { points } from '../checkout/amounts.ts'
import { paymentInWords } from '../checkout/checkout.ts'
import type { Totals } from '../checkout/totals.ts'
import { makeid } from '../lib/makeid.ts'
import { entriesIn } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { fingerprint } from '../lib/store/fingerprint.ts'
import { store } from '../lib/store/store.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { maskEmail, maskPhone } from './masks.ts'
import type { Message } from './messages.ts'

const textOf = (id: string) => el(id).textContent ?? ''
const markupOf = (id: string) => el(id).innerHTML

/** A line of the cart for the display, without needless blanks. By its code, the display finds a line that it has already. */
interface Line {
  markup: string
  code: string
}

/** The line made for each entry on the sales screen. A tap mostly changes one entry; the other lines are used again. */
const known = new WeakMap<object, Line>()

function lineOf(entry: { readonly markup: string }): Line {
  const before = known.get(entry)
  if (before) return before
  const markup = entry.markup.replace(/\s+/g, ' ').trim()
  const line = { markup, code: fingerprint(markup) }
  known.set(entry, line)
  return line
}

const texts = ['order_pt_get', 'order_pt_use', 'lv_name', 'lv_off', 'mem_name']

/** The message about sums, member and payment. */
export function update({ discount, coupon_discount, grand }: Totals): Message {
  const { net, sold } = currentSums()
  const { earned: agpt, spent: aupt } = points()
  return {
    type: 'cartupdate',
    subtotal: String(net.subtotal),
    discount,
    coupon_discount,
    qtytotal: String(sold.qty),
    grand_total: grand,
    agpt,
    aupt,
    ...Object.fromEntries(texts.map((id) => [id, textOf(id)])),
    mem_tel: maskPhone(textOf('mem_tel')),
    mem_email: maskEmail(textOf('mem_email')),
    setpayment: paymentInWords(),
    now_pt: markupOf('nowpt'),
    voucher_total: markupOf('voucher_total_sum'),
  }
}

/** The amounts that the sales screen shows, and always the points: the display itself hides those if there are none. */
export const shownSums = (): string =>
  all('#price_option_area .sum')
    .filter(({ hidden, id }) => !hidden || id === 'gpt_area' || id === 'upt_area')
    .map(({ outerHTML }) => outerHTML)
    .join('')

/** All that a customer is to see at one moment. */
interface View {
  /** A new one for each change of the view. */
  name: string
  content: string
  lines: Line[]
  sums: string
}

let last: View | undefined

export function currentView(totals: Totals): View {
  const [lines, sums] = [entriesIn(el('cartarea')).map(lineOf), shownSums()]
  const codes = lines.map(({ code }) => code)
  const content = JSON.stringify([store.get('myipad'), store.get('mygoeasy'), update(totals), sums, codes])
  if (content !== last?.content) last = { name: makeid(8), content, lines, sums }
  return last
}

/** The part of a view that the service stores, for the display to fetch. */
export const forService = ({ lines }: View) => ({
  carthtml: lines.map(({ markup }) => markup).join(''),
  hostname: store.get('mygoeasy'),
  connentcode: store.get('myipad'),
  discount_area_html: markupOf('discount_area_0'),
  odiscount_area_html: markupOf('odiscount_area'),
  price_option_area: markupOf('price_option_area'),
})
