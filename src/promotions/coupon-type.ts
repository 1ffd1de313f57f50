/*
 * Lets staff move a coupon to another of the sale types it allows. Opening the dialog reads the
 * coupon and offers its types; saving sends the chosen type, then brings the sale and the member's
 * coupon list up to date. The coupon's id is handed from the first step to the second on the
 * confirm button, so `get_coupon_info` has to run before a save.
 */
import { listed } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { named, option, t } from '../lib/page/texts.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { memberId } from '../sale/sale.ts'
import { keepCouponFor } from '../sale/slots.ts'
import type { Numeric, SaleType } from '../sale/types.ts'
import type { Coupon } from './coupons.ts'

/** The sale types that a coupon can be used for. */
export const typesOf = ({ over_type }: Pick<Coupon, 'over_type'>): Numeric[] => listed(over_type)

interface Info {
  shop_coupon_list: Coupon
  /** The store's own names of the sale types. */
  store_info: Record<string, string>
}

const request = (coupon_id: string) => ({ now_domain: location.hostname, clang: store.get('clang'), coupon_id })

/** Asks staff for which sale type a coupon will count. */
export async function get_coupon_info(coupon_id: string): Promise<void> {
  el('coupon_over_type_btn').dataset.coupon_id = coupon_id
  const reply = await service.post<Info>('get_coupon_info', request(coupon_id), { latest: true })
  if (!reply.ok || !reply.shop_coupon_list) return explain(reply)
  const { shop_coupon_list: coupon, store_info: names = {} } = reply
  // For type 2, the names come from `saletype2_text` and `saletype2_text_en`.
  const choice = (type: Numeric) =>
    option(type, ...named(names[`saletype${type}_text`], names[`saletype${type}_text_en`]))
  put(el('over_type_option'), html`${typesOf(coupon).map(choice)}`)
  modal.open('coupon_over_type-modal')
}

export async function save_coupon_info(coupon_id: string): Promise<void> {
  const order_type = el('over_type_option').value as SaleType
  const reply = await service.post('save_coupon_info', { ...request(coupon_id), order_type })
  if (!reply.ok) return explain(reply)
  dialog.toast(t('已成功更改!', 'Changed!'))
  modal.close('coupon_over_type-modal')
  // Reached only when the service has accepted the change. A refusal returns earlier, with the
  // dialog still open and the sale untouched.
  keepCouponFor(order_type, coupon_id)
  pos.updateAmount()
  // The coupons kept for the list still have the old `order_type`, and using one would apply it to
  // that type. Reading them again replaces them.
  pos.get_coupon_list(memberId())
}

export const couponTypeRows: Row[] = [
  ['click', '.change_coupon_type', ({ dataset }) => get_coupon_info(dataset.coupon_id!)],
  ['click', '#coupon_over_type_btn', ({ dataset }) => save_coupon_info(dataset.coupon_id!)],
]
