import { maskEmail, maskPhone } from '../display/masks.ts'
import type { Heard } from '../display/messages.ts'
import { now_currency_price } from '../lib/money.ts'
import { entriesIn, type Html, html, put, putList } from '../lib/page/html.ts'
import { el, hide, setText, show } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { session } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { ownChannel } from './link.ts'
import { paidBy } from './paid-by.ts'
import { label, parts, recalled } from './view.ts'

/** The cart as the sales screen drew it, kept for this display by the service. */
interface CartView {
  carthtml?: string
  price_option_area?: string
  discount_area_html?: string
  odiscount_area_html?: string
}

/** The index of the line that changed last. */
let newestLine = 0

export function drawLines(lines: Html[]): void {
  const before = entriesIn(el('cartarea'))
  newestLine = lines.reduce((last, { markup }, i) => (markup === before[i]?.markup ? last : i), newestLine)
  putList(el('cartarea'), lines)
}

const retry = 2000
let newest: Heard | undefined

/** Fetches the cart that a message announces, and tries again while no answer comes. A newer message ends that. */
export async function fetchCart(message: Heard): Promise<CartView | undefined> {
  newest = message
  // A till that no longer uses this display sends no quantity. Then there is no cart to fetch.
  if (!message.qtytotal) return {}
  while (newest === message) {
    const request = { hostname: session.get('mainchannelcode'), connentcode: ownChannel() }
    const reply = await service.post<CartView>('get_pos_cart', request, { quiet: true })
    if (newest !== message) return undefined
    show('#late', !!reply.lost)
    if (!reply.lost) return reply.ok ? reply : undefined
    await pause(retry)
  }
  return undefined
}

export const showNewest = (): void => el('cartarea').children[newestLine]?.scrollIntoView({ block: 'nearest' })

/** The banners have the whole screen until there is something to show beside them. */
export function makeRoom(message: Heard): void {
  const selling = Number(message.qtytotal) > 0 || !!el('cartarea').querySelector(':scope > :not(.empty)')
  const member = !!(message.mem_tel || message.mem_email)
  document.body.classList.toggle('selling', selling || member)
  document.body.classList.toggle('of-member', member)
  showNewest()
}

/** Shows the points, unless the text says that there are none: "0 積分". */
const points = (name: string, text = ''): void => {
  setText(`.a${name}_val`, text)
  show(`#${name}_area`, Number.parseInt(text, 10) !== 0)
}

/** Who buys, how it is paid, and how many pieces there are. `shown` is how many digits of the phone can be read. */
export function showBuyer(message: Heard, shown: number): void {
  for (const id of ['mem_name', 'lv_name', 'lv_off']) setText(`#${id}`, message[id])
  put(el('setpayment'), paidBy(message.setpayment ?? ''))
  setText('#mem_tel', maskPhone(message.mem_tel!, shown) || '未有電話 No phone')
  setText('#mem_email', maskEmail(message.mem_email!))
  setText('.total_item', `(${message.qtytotal})`)
}

function showPanel(message: Heard): void {
  showBuyer(message, 4)
  show('#credit', !!message.voucher_total)
  put(el('voucher_total_sum'), label(message.voucher_total))
  put(el('nowpt'), label(message.now_pt))
  put(el('grandtotal'), now_currency_price(message.grand_total))
  // Without points for the whole order, show those of its lines.
  points('gpt', message.order_pt_get || message.agpt)
  points('upt', message.order_pt_use)
  // Hide discounts and coupons until there are goods: a coupon may not count for the first product.
  if (!Number(message.qtytotal)) hide('#price_option_area .off')
  makeRoom(message)
}

/** The carts, by `view`, that `showLines` has drawn already. Their `cartupdate` brings nothing new. */
const ahead = new Set<string>()

/** Shows a changed cart before the service has it. If the display doesn't know one of its lines, `showSale` soon fetches all. */
export function showLines(message: Heard): void {
  // Ignore the till that used this display before. It may not know yet that another till does.
  if (message.channelcode !== session.get('mainchannelcode')) return
  parts(message.carthtml)
  const lines = recalled(message.lines!)
  if (!lines) return
  newest = message
  ahead.add(message.view!)
  show('#late', false)
  drawLines(lines)
  put(el('price_option_area'), html`${parts(message.price_option_area)}`)
  showPanel(message)
}

export async function showSale(message: Heard): Promise<void> {
  if (ahead.delete(message.view!)) return
  // What `showLines` drew leaves the screen now, so a later `cartupdate` about it must fetch it.
  ahead.clear()
  const view = await fetchCart(message)
  if (!view) return
  drawLines(parts(view.carthtml))
  put(el('price_option_area'), html`${parts(view.price_option_area || message.price_option_area)}`)
  put(el('odiscount_area'), label(view.odiscount_area_html))
  showPanel(message)
}
