import { points } from '../checkout/amounts.ts'
import { payment_text } from '../checkout/checkout.ts'
import { listMarkup } from '../lib/html.ts'
import { isOffline } from '../lib/offline.ts'
import { el } from '../lib/page.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'

const textOf = (id: string) => el(id).textContent ?? ''
const markupOf = (id: string) => el(id).innerHTML

let changed = false
let sending = false

/**
 * Shows the customer the sale as it is once the last tap has its price. One view is under way at a time, so that none
 * overtakes a newer one; what changes meanwhile is in the next.
 */
export async function mirror_cart(): Promise<void> {
  changed = true
  if (sending) return
  sending = true
  try {
    while (changed) {
      await saleWork.settled()
      // The cashier's own screen comes first.
      await new Promise((painted) => setTimeout(painted, 20))
      changed = false
      await send()
    }
  } finally {
    sending = false
  }
}

/** Leaves the cart with the service for the customer display, and tells a paired one to fetch it. */
async function send(): Promise<void> {
  if (isOffline() || !sale.totals) return
  const connentcode = store.get('myipad')
  const view = {
    carthtml: listMarkup(el('cartarea')),
    hostname: store.get('mygoeasy'),
    connentcode,
    discount_area_html: markupOf('discount_area_0'),
    odiscount_area_html: markupOf('odiscount_area'),
    price_option_area: markupOf('price_option_area'),
  }
  const { ok } = await service.post('pos_cart', view, { quiet: true })
  if (!ok || !connentcode) return
  const { net, sold } = currentSums()
  const { discount, coupon_discount, grand } = sale.totals
  const { earned: agpt, spent: aupt } = points()
  const texts = ['order_pt_get', 'order_pt_use', 'lv_name', 'lv_off', 'mem_name', 'mem_tel', 'mem_email']
  pos.publish_to_display({
    type: 'cartupdate',
    subtotal: String(net.subtotal),
    discount,
    coupon_discount,
    qtytotal: String(sold.qty),
    grand_total: grand,
    agpt,
    aupt,
    setpayment: payment_text(),
    ...Object.fromEntries(texts.map((id) => [id, textOf(id)])),
    now_pt: markupOf('nowpt'),
    voucher_total: markupOf('voucher_total_sum'),
  })
}
