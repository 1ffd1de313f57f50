import { cartIsPaidInto } from '../charges/ledger.ts'
import { isOn, present } from '../lib/lists.ts'
import { numeric } from '../lib/money.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { agreedAllTheSame } from '../lib/page/sure.ts'
import { both, t } from '../lib/page/texts.ts'
import { pleaseWait } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { lineName } from '../orders/detail/order-line.ts'
import { shownOrder } from '../orders/detail/shown-order.ts'
import { isSoldAgain, type OrderLine } from '../orders/order.ts'
import { pos, type Row } from '../pos.ts'
import { items } from '../products/items.ts'
import { itemPicture } from '../products/pictures.ts'
import { listPrice } from '../products/prices.ts'
import { changeCart, currentCart, hasGoods } from '../sale/cart.ts'
import { priceList } from '../sale/price-list.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { CartLine, StockRecord } from '../sale/types.ts'
import { mayBecome } from '../sale/unplaced.ts'
import { soldKey } from './return-line.ts'

const number = (value: unknown) => numeric(value) || 0

/** The product of a line in this shop's catalogue: each shop has a stock of its own. */
const itemOf = ({ stock_id, item_id, item_subid }: OrderLine): StockRecord | undefined =>
  items.main.get(stock_id) ??
  [...items.main.values()].find((item) => item.item_id === String(item_id) && item.sub_id === String(item_subid))

/** A line of a past order as a new cart line. It gets today's price when the cart is repriced. */
const soldAgain = (line: OrderLine, item: StockRecord): CartLine =>
  ({
    itemtype: line.item_type,
    item_type: line.item_type,
    item_id: line.item_id,
    stock_id: item.id,
    real_id: item.id,
    sub_sku: line.itemsub_skucode,
    sub_barcode: line.sub_barcode,
    item_subid: line.item_subid,
    item_name: line.item_name,
    item_name_en: item.item_name_en,
    sub_name: line.item_subname,
    sub_name_en: item.sub_name_en,
    item_subname: line.item_subname,
    item_subname_en: item.sub_name_en,
    item_o_price: number(line.item_o_price),
    item_price: number(line.item_price),
    price_change: 0,
    nowprice: line.item_price,
    item_qty: number(line.item_qty),
    item_ptu: 0,
    item_ptu_total: 0,
    item_pt: Math.trunc(number(line.item_pt)),
    item_pt_total: Math.trunc(number(line.item_pt_total)),
    item_img: line.item_thumb,
    item_inStock: Math.trunc(number(line.stock_qty)),
    item_subtotal: number(line.item_subtotal),
    item_subototal: number(line.item_subototal),
    super_price: line.super_price,
    super_wholesale_price: item.super_wholesale_price,
    super_option_total: number(line.super_option_total),
    super_option_text: present(line.super_option_text) ? line.super_option_text : '',
    super_option_json: line.super_option_json,
    super_option_val: line.super_option_val,
    package_val: line.package_val,
    package_items: (present(line.package_items) ? line.package_items : {}) as unknown,
    package_items_chk: line.package_items_chk,
    oversale: line.oversale,
    cs_id: item.cs_id,
    box_id: item.box_id,
  }) as CartLine

interface Checked extends OrderLine {
  /** 1: the same choices are still possible. 0: they have to be made again. */
  package_status: unknown
  super_option_status: unknown
}

const given = (value: unknown) => present(value) && Number(value)

/** Shows the products whose options have to be chosen again, and those that are no longer sold. */
function offer(lines: readonly OrderLine[]): void {
  const rows = lines.map((line) => {
    const item = itemOf(line)
    return html`<li>
      <img src="${itemPicture(line.item_thumb)}" alt="">
      <div class="what">${lineName(line)}<small class="num">$${line.item_price}</small></div>
      ${
        item
          ? html`<button class="add_order_product_addtocart" data-stock_id="${item.id}">${both('加入購物車', 'Add to the cart')}</button>`
          : html`<span class="label bad">${both('商品庫已沒有此商品', 'No longer in the catalogue')}</span>`
      }
    </li>`
  })
  put(el('add_order_product_html'), html`${rows}`)
  if (rows.length) modal.open('addorderproductModal')
}

async function addAgain(): Promise<void> {
  const order = shownOrder()
  if (!order) return
  const fields = { order_product: order.lines, order_date: order.date, store_id: store.get('store_id') }
  const reply = await service.post<{ order_product: Record<string, Checked> }>('check_change_product', fields, {
    busy: pleaseWait(),
  })
  if (!reply.ok) return explain(reply)
  const open: OrderLine[] = []
  const sold: Record<string, CartLine> = {}
  const take = (line: OrderLine, key?: string) => {
    const item = itemOf(line)
    // The keys of options and packages contain stock ids, which another shop doesn't have.
    const isHere = item && (!key || (item.id === line.stock_id && key.startsWith('A-')))
    if (isHere && listPrice(item, priceList()) !== undefined) sold[key ?? `A-${item.id}`] = soldAgain(line, item)
    else open.push(line)
  }
  const composed = (line: OrderLine) => isOn(line.super_option_val) || isOn(line.package_val)
  for (const line of Object.values(order.lines)) {
    if (isSoldAgain(line) && !composed(line)) take(line)
  }
  for (const [key, line] of Object.entries(reply.order_product ?? {})) {
    if (!isSoldAgain(line) || !composed(line)) continue
    const states = [given(line.package_status), given(line.super_option_status)]
    if (states.includes(0)) open.push(line)
    else if (states.includes(1)) take(line, soldKey(key, line))
  }
  offer(open)
  if (!Object.keys(sold).length || !(await mayBecome({ ...currentCart(), ...sold }))) return
  pos.forget_change()
  changeCart((cart) => ({ ...cart, ...sold }))
  panels.toCart()
  await pos.update_cart()
}

/** Puts the goods of the open order into the cart again, at today's prices. */
export const add_order_product = (): Promise<void> => saleWork.add(addAgain())

async function on_add_order_product_click(): Promise<void> {
  const [zh, en] = ['是否要清空購物車的內容嗎？', 'Do you want to clear the contents of your shopping cart?']
  // Goods in the cart that are paid for must stay.
  const mayClear = hasGoods(currentCart()) && !cartIsPaidInto()
  if (mayClear) {
    await pos.scan_for_next(() => agreedAllTheSame(t(zh, en)), pos.cleancart)
    // Money was taken for the old cart meanwhile, so it stays. The order's goods are for another customer.
    if (cartIsPaidInto()) return
  }
  await add_order_product()
}

/** Opens the choices of a product, as a tap on its tile does. */
function on_add_order_product_addtocart_click({ dataset }: HTMLElement): void {
  const item = items.main.get(dataset.stock_id!)
  if (!item) return
  if (isOn(item.package_val)) pos.show_packack_item(item.item_id, item.id)
  else if (isOn(item.super_option_val)) pos.show_super_option(item.item_id, item.id)
  else pos.add_product(item.id)
}

export const buyAgainRows: Row[] = [
  ['click', '#add_order_product', on_add_order_product_click],
  ['click', '.add_order_product_addtocart', on_add_order_product_addtocart_click],
]
