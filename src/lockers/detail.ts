import { html, put } from '../lib/html.ts'
import { modal } from '../lib/modal.ts'
import { amount, cents, now_currency_price } from '../lib/money.ts'
import { el, setText } from '../lib/page.ts'
import { itemPicture } from '../lib/pictures.ts'
import { service } from '../lib/service.ts'
import { both, t } from '../lib/texts.ts'
import type { Row } from '../pos.ts'
import { resultOf } from './account.ts'
import { board } from './board.ts'
import { numberOf } from './order.ts'
import { changeBoard } from './show-board.ts'

interface Line {
  item_code: string
  item_thumb: string
  arr_date: string | null
  item_name: string
  item_style: string | null
  item_price: number | string
  item_qty: number | string
}

/** 3 at 19.90 are 59.70. */
export const lineAmount = ({ item_price, item_qty }: Pick<Line, 'item_price' | 'item_qty'>): number =>
  amount(cents(item_price) * Number(item_qty))

/** The host is the service's text: only what can be one leads anywhere. */
const pageOf = (host: string, code: string): string | false =>
  /^[\w.-]+(:\d+)?$/.test(host) && `https://${host}/items/${encodeURIComponent(code)}`

function lineRow(line: Line, host: string) {
  const page = pageOf(host, line.item_code)
  const name = `${line.item_name}${line.item_style ?? ''}`
  return html`<li>
    <img src="${itemPicture(line.item_thumb)}" width="60" height="60" alt="">
    <div>
      ${line.arr_date && html`<span class="label">＊${line.arr_date}＊</span>`}
      ${page ? html`<a href="${page}" target="_blank" rel="noopener">${name}</a>` : html`<b>${name}</b>`}
      <small class="soft">${line.item_code}</small>
      <span>${both('價格', 'Price')} $${line.item_price}　${both('數量:', 'Quantity:')} <b>${line.item_qty}</b></span>
    </div>
    <strong class="num">${now_currency_price(lineAmount(line))}</strong>
  </li>`
}

/** Shows the products of the tapped order. */
export async function gettolvaneorder({ dataset }: HTMLElement): Promise<void> {
  const order = board.orders.find(({ order_id }) => order_id === dataset.id)
  if (!order) return
  changeBoard({ opened: order.order_id })
  setText('#order_number', numberOf(order))
  put(el('orderdetaillist'), html``)
  modal.open('orderdetailarea')
  const reply = await service.post<{ order_product: Line[] | null; store_url: string }>(
    'gettolvaneorder',
    { order_id: order.order_id },
    { busy: true, latest: true },
  )
  if (!reply.status) return
  const missing = reply.status === 300 ? t('找不到此訂單', 'There is no such order') : resultOf(reply)?.why
  put(
    el('orderdetaillist'),
    reply.ok
      ? html`${(reply.order_product ?? []).map((line) => lineRow(line, reply.store_url ?? ''))}`
      : html`<li class="notice">${missing}</li>`,
  )
}

export const detailRows: Row[] = [['click', '.viewhistory', gettolvaneorder]]
