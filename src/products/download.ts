import type { VoucherPackage } from '../credit/packages.ts'
import { refusal } from '../lib/change.ts'
import { dialog } from '../lib/dialog.ts'
import type { Shop, Warehouse } from '../lib/keys.ts'
import { listed, present } from '../lib/lists.ts'
import { modal } from '../lib/modal.ts'
import { isOffline } from '../lib/offline.ts'
import { afterFrame, all, el } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { GiftRule, Numeric, StockRecord } from '../sale/types.ts'
import { networkIsLost } from '../shell/network.ts'
import { type AddonItem, emptyCatalogue, type Item, items, prepareSearch } from './items.ts'
import { showOffers } from './keywords.ts'
import { redraw } from './results.ts'

/** An offer of products at another price once the cart has reached a threshold. */
interface AddonOffer {
  id: string
  title: string
  /** JSON text: the stock records on offer, each with its price. */
  get_products: string
  max_qty: Numeric
  buyup: Numeric
  set_type: Numeric
  item_id_json: string
  item_type: Numeric
}

interface Catalogue {
  store_info: { kavo_default_item?: string }
  warehouse_id: string
  vela_warehouse_list: Warehouse[]
  vela_shop: Shop[]
  total_vela_product: Numeric
  product_list: StockRecord[]
  wholesale_price_list: { item_id: string }[]
  total_item_pt: Numeric
  item_pt_list: StockRecord[]
  store_addon_product_list: AddonOffer[]
  addon_stock_list: StockRecord[]
  total_store_voucher: Numeric
  store_voucher_list: VoucherPackage[]
  free_coupon_name: Record<string, string>
  store_discount_product_list: GiftRule[]
}

/** The first `total` records of a list by their ids. */
const byId = (records: readonly StockRecord[] | null | undefined, total: unknown): Map<string, Item> =>
  new Map((records ?? []).slice(0, Number(total)).map((record) => [record.id, record]))

/** The products of every offer, each at that offer's price. */
function offered(
  offers: readonly AddonOffer[] | null | undefined,
  stock: readonly StockRecord[] | null | undefined,
): Map<string, AddonItem> {
  const records = new Map((stock ?? []).map((record) => [record.id, record]))
  const found = new Map<string, AddonItem>()
  for (const { id: ap_id, title, get_products, item_type, ...terms } of offers ?? []) {
    for (const { stock_id, price } of listed<{ stock_id: string; price: Numeric }>(get_products)) {
      const record = records.get(String(stock_id))
      if (!record) continue
      const tile_id = found.has(record.id) ? `${record.id}_${ap_id}` : record.id
      found.set(tile_id, {
        ...record,
        ...terms,
        ap_id,
        tile_id,
        title,
        addon_product_price: price,
        offer_item_type: item_type,
      })
    }
  }
  return found
}

/** What a package is made of, for those who compose it without the service. */
function packageParts(products: readonly StockRecord[]): Record<string, unknown[]> {
  const parts: Record<string, unknown[]> = {}
  for (const { item_id, package_val, package_items } of products) {
    if (Number(package_val) === 1) parts[item_id] = listed(package_items)
  }
  return parts
}

/** The warehouse whose products these are. */
let place = ''
/** The service has told of them. What the device keeps is no newer. */
let downloaded = false

/** What lies in one warehouse can't be sold from another, however long the other's catalogue takes. */
function moveTo(warehouse: string): void {
  if (warehouse === place) return
  place = warehouse
  downloaded = false
  emptyCatalogue()
  redraw()
}

/** Catalogues that are on their way. */
let awaited = 0

async function ask(quiet = false) {
  awaited++
  const reply = await service.post<Catalogue>(
    'search_product2',
    { warehouse_id: store.get('warehouse_id') },
    { busy: t('正在下載商品庫...', 'Downloading product ...'), latest: true, long: true, unasked: !downloaded, quiet },
  )
  awaited--
  return reply
}

let asked: ReturnType<typeof ask> | undefined

/** It takes longest of all that a start waits for, so it is on its way before the page is set up. */
export function ask_for_catalogue(): void {
  asked = ask(true)
}

/** Fetches the catalogue of the chosen warehouse. */
export async function download_product(): Promise<void> {
  moveTo(store.get('warehouse_id'))
  const early = asked
  asked = undefined
  let reply = await (early ?? ask())
  // A device that wakes up has its network a moment after its page.
  if (early && reply.lost && !networkIsLost() && !isOffline()) reply = await ask()
  const lost = reply.lost || isOffline()
  if (reply.total_vela_product !== undefined) {
    downloaded = true
    pos.download_product_reply(reply)
    pos.keep_catalogue(reply)
  } else if (lost && !downloaded) {
    // By then staff may have asked for it themselves.
    await pos.use_kept_catalogue(() => awaited || pos.download_product())
  } else if (reply.status) dialog.alert(refusal(reply))
  // Else a newer request is under way.
  if (reply.status || lost) pos.sell_early_scans()
}

export function download_product_reply(reply: Reply<Catalogue>): void {
  const defaultItem = reply.store_info?.kavo_default_item ?? ''
  el('kavo_receiver_item_name').value = defaultItem
  el('kavo_default_item').dataset.val = defaultItem
  if (!present(reply.warehouse_id)) modal.open('settingModal')
  store.set('vela_warehouse', reply.vela_warehouse_list ?? [])
  store.set('vela_shop', reply.vela_shop ?? [])

  items.told = true
  items.main = byId(reply.product_list, reply.total_vela_product)
  items.points = byId(reply.item_pt_list, reply.total_item_pt)
  items.addons = offered(reply.store_addon_product_list, reply.addon_stock_list)
  items.tiered = new Set(reply.wholesale_price_list?.map(({ item_id }) => item_id))
  prepareSearch()
  showOffers((reply.store_addon_product_list ?? []).map(({ title }) => title))
  redraw()
  store.set('package_items', packageParts([...items.main.values()]))
  store.set('free_coupon_name', reply.free_coupon_name ?? {})
  store.set('store_discount_product_list', reply.store_discount_product_list ?? [])

  if (store.get('set_buy_voucher') !== '1') for (const button of all('.voucher_modal')) button.remove()

  // Without the service the prices are asked for once somebody pays.
  const later = () => saleWork.askAgain('prices', op.update_cart)
  run([networkIsLost() && !isOffline() ? later : op.update_cart])
  if (pos.getplatform() === 'browser') store.set('loadready_search_product', '0')
  if (pos.getplatform() === 'iOS') {
    store.set('loadready_search_product', '1')
    if (!networkIsLost()) pos.add_db('search_product_result_html', JSON.stringify([...items.main]))
  }
  // Staff can sell by now.
  const vouchers = Number(reply.total_store_voucher) > 0 ? (reply.store_voucher_list ?? []) : undefined
  afterFrame().then(() => run([op.setshopselect, () => vouchers && pos.show_voucher_list(vouchers)]))
}

export const downloadRows: Row[] = [['click', '.research_btn', op.download_product]]
