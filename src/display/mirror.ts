import { points } from '../checkout/amounts.ts'
import { payment_text } from '../checkout/checkout.ts'
import type { Totals } from '../checkout/totals.ts'
import { listMarkup } from '../lib/html.ts'
import { isOffline } from '../lib/offline.ts'
import { el } from '../lib/page.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { pause } from '../lib/wait.ts'
import { pos } from '../pos.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { sale } from '../sale/sale.ts'
import { type Message, readMessage } from './messages.ts'

const textOf = (id: string) => el(id).textContent ?? ''
const markupOf = (id: string) => el(id).innerHTML

/** What the service keeps for the display to fetch. */
const view = () => ({
  carthtml: listMarkup(el('cartarea')),
  hostname: store.get('mygoeasy'),
  connentcode: store.get('myipad'),
  discount_area_html: markupOf('discount_area_0'),
  odiscount_area_html: markupOf('odiscount_area'),
  price_option_area: markupOf('price_option_area'),
})

const texts = ['order_pt_get', 'order_pt_use', 'lv_name', 'lv_off', 'mem_name', 'mem_tel', 'mem_email']

/** What the display is told beside it. */
function update({ discount, coupon_discount, grand }: Totals): Message {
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
    setpayment: payment_text(),
    now_pt: markupOf('nowpt'),
    voucher_total: markupOf('voucher_total_sum'),
  }
}

let missed = false
let changed = false
let sending = false
let sent = ''
const retry = 2000

/** The cashier's own screen comes first. Without a display nobody looks, and the sale as it settles is enough. */
async function settled(): Promise<void> {
  do {
    changed = false
    await pause(store.has('myipad') ? 20 : 1000)
  } while (changed && !store.has('myipad'))
  changed = false
}

/**
 * Shows the customer the sale as it is. One view is under way at a time, so that none overtakes a newer one; what
 * changes meanwhile is in the next. `again`: the display may have missed the last.
 */
export async function mirror_cart(again = false): Promise<void> {
  changed = true
  if (again) missed = true
  if (sending) return
  sending = true
  try {
    while (changed) {
      await settled()
      await send()
    }
  } finally {
    sending = false
  }
}

/** Leaves the cart with the service for the customer display, and tells a paired one to fetch it. */
async function send(): Promise<void> {
  if (isOffline() || !sale.totals) return
  const fields = view()
  const now = JSON.stringify([fields, update(sale.totals)])
  const isKept = now === sent
  // Most answers only confirm what was shown already.
  if (isKept && !missed) return
  sent = now
  missed = false
  const { ok, lost } = isKept ? { ok: true } : await service.post('pos_cart', fields, { quiet: true })
  if (!ok) sent = ''
  // Else the name and the total of whoever has paid would stand there until the next customer's first product.
  if (lost && fields.connentcode) setTimeout(mirror_cart, retry)
  else if (ok && fields.connentcode && sale.totals && !isOffline()) pos.publish_to_display(update(sale.totals))
}

/** Tells the customer display that nobody is served here any more: an update without anything in it. */
export function leave_display(): void {
  sent = ''
  pos.publish_to_display({ type: 'cartupdate', ...readMessage('{"type":"cartupdate"}') })
}
