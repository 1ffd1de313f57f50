import { listed, present } from '../lib/lists.ts'
import { dialog } from '../lib/page/dialog.ts'
import { modal } from '../lib/page/modal.ts'
import { afterFrame, all, el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { type Reply, received, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { networkIsLost } from '../shell/network.ts'
import { add_db, keeping } from './cache.ts'
import { type Arranged, type Catalogue, offered } from './catalogue.ts'
import { emptyCatalogue, hasCatalogue, items } from './items.ts'
import { showOffers } from './keywords.ts'
import { redraw } from './results.ts'
import { sell_early_scans } from './scan.ts'
import { Shelf } from './shelf.ts'

/** The warehouse whose products are shown. */
let place = ''
/** Whether the service has sent this warehouse's catalogue, so that the copy on the device isn't needed. */
let downloaded = false

/** Removes the products of another warehouse at once: they can't be sold while the new catalogue is on its way. */
function moveTo(warehouse: string): void {
  if (warehouse === place) return
  place = warehouse
  downloaded = false
  emptyCatalogue()
  redraw()
}

declare global {
  /** The worker that the page's head has started already. */
  var earlyReader: Worker | undefined
}

export function catalogue_worker(): Worker {
  const early = globalThis.earlyReader
  globalThis.earlyReader = undefined
  return early ?? new Worker(new URL('./catalogue.worker.ts', import.meta.url), { type: 'module' })
}

/** How many requests for a catalogue are under way. */
let awaited = 0

/** The page is covered only while there is nothing to sell from, or while staff wait for what they have asked for. */
async function ask(byStaff = false, quiet = false) {
  const covers = byStaff || !hasCatalogue()
  awaited++
  items.outdated = false
  const reply = await service.post<Catalogue & Arranged>(
    'search_product2',
    { warehouse_id: store.get('warehouse_id') },
    {
      busy: covers ? t('正在下載商品庫...', 'Downloading product ...') : undefined,
      latest: true,
      worker: op.catalogue_worker,
      unasked: !byStaff,
      quiet,
    },
  )
  awaited--
  return reply
}

let asked: ReturnType<typeof ask> | undefined

/** Asks for the catalogue before the page is set up: of all that a start waits for, it takes longest. */
export function ask_for_catalogue(answer = ask(false, true)): void {
  asked = answer
}

export async function download_product(byStaff = false): Promise<void> {
  moveTo(store.get('warehouse_id'))
  const early = asked
  asked = undefined
  if (awaited && !early && !byStaff && hasCatalogue()) {
    // A sale has ended while the catalogue is on its way. One more download follows, however many sales end: a slow line has
    // no room for several.
    items.outdated = true
    return
  }
  let reply = await (early ?? ask(byStaff))
  // When a device wakes up, its network is ready a moment after the page.
  if (early && reply.lost && !networkIsLost() && !isOffline()) reply = await ask()
  const lost = reply.lost || isOffline()
  if (reply.total_vela_product !== undefined) {
    downloaded = true
    pos.download_product_reply(reply)
    pos.keep_catalogue(reply)
  } else if (lost && !downloaded) {
    // When the network is back, staff may already be loading the catalogue.
    await pos.use_kept_catalogue(() => awaited || pos.download_product())
  } else if (reply.reason && !lost) dialog.alert(reply.reason)
  // If a newer request is under way, its answer will sell the waiting codes.
  if (!reply.over || lost) sell_early_scans()
  if (items.outdated && !awaited) await pos.download_product()
}

export function download_product_reply(answer: Reply<Catalogue & Arranged>): void {
  // Without a worker, the lists still have to be prepared.
  const reply = answer.main ? (answer as Catalogue & Arranged) : pos.arrange_catalogue(answer)
  const defaultItem = reply.store_info?.kavo_default_item ?? ''
  const [contents, usual] = [el('kavo_receiver_item_name'), el('kavo_default_item').dataset]
  // The usual contents of a parcel are filled in, unless staff have typed others.
  if (contents.value === (usual.val ?? '')) contents.value = defaultItem
  usual.val = defaultItem
  if (!present(reply.warehouse_id)) modal.open('settingModal')
  else if (!store.has('warehouse_id')) {
    // Until staff choose a shop, they sell from the warehouse that the service has named, and returned goods go there.
    place = String(reply.warehouse_id)
    store.set('warehouse_id', place)
    store.set('shop_not_chosen', 1)
    // The settings name the warehouse, too. If they weren't saved now, this device's settings would seem newer than the service's
    // at the next start.
    run([op.upload_tmp])
  }
  store.set('vela_warehouse', listed(reply.vela_warehouse_list))
  store.set('vela_shop', listed(reply.vela_shop))

  items.isLoaded = true
  items.main = new Shelf(reply.main)
  items.points = new Shelf(reply.points)
  items.addons = offered(reply)
  items.tiered = new Set(listed(reply.wholesale_price_list).map(({ item_id }) => item_id))
  showOffers(listed(reply.store_addon_product_list).map(({ title }) => title))
  redraw()
  store.set('package_items', reply.package_items)
  store.set('free_coupon_name', reply.free_coupon_name ?? {})
  store.set('store_discount_product_list', listed(reply.store_discount_product_list))

  if (store.get('set_buy_voucher') !== '1') for (const button of all('.voucher_modal')) button.remove()

  // Without a network, the prices are asked for when the customer pays.
  run([networkIsLost() && !isOffline() ? op.ask_prices_again : op.update_cart])
  if (pos.getplatform() === 'browser') store.set('loadready_search_product', '0')
  // The rest can wait until staff see the products.
  const vouchers = Number(reply.total_store_voucher) > 0 ? listed(reply.store_voucher_list) : undefined
  const keeps = received.has(answer) && keeping.on.includes(pos.getplatform())
  const keepTiles = () => add_db('search_product_result_html', JSON.stringify([...items.main]))
  afterFrame().then(() =>
    run([op.setshopselect, () => vouchers && pos.show_voucher_list(vouchers), () => keeps && keepTiles()]),
  )
}

export const downloadRows: Row[] = [['click', '.research_btn', () => pos.download_product(true)]]
