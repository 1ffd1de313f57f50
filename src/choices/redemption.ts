import { now_currency_price } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import type { Row } from '../pos.ts'
import { type Item, items } from '../products/items.ts'
import { productTitle } from '../products/names.ts'
import { lastStep, redemption } from '../products/prices.ts'
import { memberId } from '../sale/sale.ts'
import { sellOffer } from './choices.ts'

/** Sells a product for points. If money can be replaced by more points, the member's choice is asked first. */
export function on_item_pt_modal_click({ dataset: { item_id, stock_id } }: HTMLElement): void {
  if (!memberId()) {
    dialog.alert(t('只限會員換購!', 'Redemption for members only!'))
    return
  }
  const item = items.points.get(stock_id!)!
  Object.assign(el('item_pt_add').dataset, { item_id, stock_id })
  put(el('item_pt_name'), productTitle(item))
  if (Number(item.pt_use_status) === 1) redeem()
  else show_item_pt(item)
}

/** Lets a member choose how much to pay in points. At first, it is as little as possible. */
function show_item_pt({ pt_use_status, pt_use_pay, pt_use_json }: Item): void {
  if (Number(pt_use_status) !== 2) return
  const steps = lastStep({ pt_use_pay, pt_use_json })
  if (steps < 0) {
    dialog.alert(t('此商品未能以積分換購', 'This product cannot be redeemed with points'))
    return
  }
  put(
    el('item_pt_html'),
    html`<input type="range" class="slider" id="slider2" min="0" max="${steps}" value="0" ${!steps && 'hidden'}
      aria-label="${t('積分換購', 'Points redemption')}"
      data-pt_use_status="2" data-pt_use_pay="${pt_use_pay}" data-pt_use_json="${pt_use_json}">`,
  )
  show_redemption_step(el('slider2'))
  modal.open('pointModal')
}

function show_redemption_step({ value, dataset }: HTMLInputElement): void {
  const { price, points } = redemption(dataset, Number(value))
  el('now_step').value = value
  el('pt_use_html').textContent = points.toFixed(1)
  put(el('item_pt_price'), now_currency_price(price))
}

/** Sells the last tapped product. Each step replaces a part of its price by points. */
function redeem(step = 0): void {
  const id = el('item_pt_add').dataset.stock_id!
  const { price } = redemption(items.points.get(id)!, step)
  sellOffer(el('item_pt_add'), { id, price, how: { redeemed: true, step } })
}

function on_item_pt_add_click(): void {
  modal.close('pointModal')
  redeem(Number(el('now_step').value))
}

export const redemptionRows: Row[] = [
  ['click', '.item_pt_modal', on_item_pt_modal_click],
  ['input', '#slider2', show_redemption_step],
  ['click', '#item_pt_add', on_item_pt_add_click],
]
