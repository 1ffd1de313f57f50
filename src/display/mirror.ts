import { points } from '../checkout/amounts.ts'
import { payment_text } from '../checkout/checkout.ts'
import type { Totals } from '../checkout/totals.ts'
import { isOffline } from '../lib/offline.ts'
import { el } from '../lib/page.ts'
import { service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import { currentSums } from '../sale/cart-sums.ts'

const textOf = (id: string) => el(id).textContent ?? ''
const markupOf = (id: string) => el(id).innerHTML

let soon: ReturnType<typeof setTimeout> | undefined

/** The cashier's own screen comes first; of changes in quick succession the display gets the last. */
export function mirror_cart(result: Totals): void {
  clearTimeout(soon)
  soon = setTimeout(send, 100, result)
}

/** Leaves the cart with the service for the customer display, and tells a paired one to fetch it. */
async function send({ discount, coupon_discount, grand }: Totals): Promise<void> {
  if (isOffline()) return
  const connentcode = store.get('myipad')
  const { net, sold } = currentSums()
  const cart = { subtotal: String(net.subtotal), discount, coupon_discount, qtytotal: String(sold.qty) }
  const view = {
    carthtml: markupOf('cartarea'),
    hostname: store.get('mygoeasy'),
    connentcode,
    discount_area_html: markupOf('discount_area_0'),
    odiscount_area_html: markupOf('odiscount_area'),
    price_option_area: markupOf('price_option_area'),
  }
  const { ok } = await service.post('pos_cart', view, { quiet: true, latest: true })
  if (!ok || !connentcode) return
  const { earned: agpt, spent: aupt } = points()
  const texts = ['order_pt_get', 'order_pt_use', 'lv_name', 'lv_off', 'mem_name', 'mem_tel', 'mem_email']
  pos.publish_to_display({
    type: 'cartupdate',
    ...cart,
    grand_total: grand,
    agpt,
    aupt,
    setpayment: payment_text(),
    ...Object.fromEntries(texts.map((id) => [id, textOf(id)])),
    now_pt: markupOf('nowpt'),
    voucher_total: markupOf('voucher_total_sum'),
  })
}
