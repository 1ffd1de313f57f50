import type { Adding } from '../cart/add-to-cart.ts'
import { modal } from '../lib/page/modal.ts'
import { afterFrame } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { pos, type Row } from '../pos.ts'
import { tellNotAdded } from '../products/added.ts'
import { itemOf } from '../products/items.ts'
import { kindClass } from '../products/tile.ts'
import { saleWork } from '../sale/sale-work.ts'
import { taps } from '../sale/taps.ts'
import type { Numeric } from '../sale/types.ts'

/** A product that members get for points, or that is cheaper beside other goods: its tile, its price, and how it is sold. */
export interface Offer {
  id: string
  price: Numeric
  how: Adding
}

/** How many requests for choices are under way, and the products with choices that were tapped or scanned meanwhile. */
let asked = 0
let waiting: { choose: () => void; tap: number }[] = []

/** Whether staff still have to choose something for this customer. */
export const isChoosing = (): boolean => asked > 0 || modal.isOpen('superoptionModal') || modal.isOpen('packageModal')

function waitForChoice(choose: () => void): boolean {
  const waits = isChoosing()
  if (waits) waiting.push({ choose, tap: taps.next() })
  return waits
}

/** Codes can be scanned while a choice is open. If one is, keeps the code for later, and gives true. */
export const wait_for_choice = (text: string, isScanned?: boolean): boolean =>
  waitForChoice(() => pos.searchproduct(text, isScanned))

/** The product whose choices were asked for last, and how it is sold. */
let chosen = ''

/** Opens the choices of a tapped product once those of earlier products are made. A second tap does nothing. */
export function chooseFrom(tile: HTMLElement, open: typeof pos.show_super_option, offer?: Offer): void {
  // Read now: one button sells all goods for points, and the next tap changes its ids.
  const { item_id, stock_id } = tile.dataset
  const choose = () => open(item_id!, stock_id!, offer)
  const tapped = JSON.stringify([stock_id, offer])
  if (tapped === chosen && isChoosing()) return
  chosen = tapped
  if (!waitForChoice(choose)) choose()
}

/**
 * Sells a tapped product at the price of its offer. Its options come first: otherwise nobody would know which drink to make.
 */
export function sellOffer(tile: HTMLElement, offer: Offer): void {
  const kind = kindClass(itemOf(tile.dataset.stock_id!)!, 'main')
  if (kind === 'package_modal') chooseFrom(tile, pos.show_packack_item, offer)
  else if (kind === 'super_option_modal') chooseFrom(tile, pos.show_super_option, offer)
  else pos.add_product(offer.id, offer.how)
}

function choose_next(): void {
  if (waiting.length && !isChoosing()) waiting.shift()!.choose()
}

export const choicesRows: Row[] = [['closed', '#superoptionModal, #packageModal', choose_next]]

/**
 * Asks for the choices of a product. Gives undefined if that fails, or if the cart was cleared meanwhile. Staff can't pay or
 * park the cart before the answer: the product would be missing, and its choices would open for the next customer.
 */
export async function askForChoices<Own extends { vela_product_list: object }>(
  stock_id: string,
  todo: string,
  fields: Fields,
  busy: string | true = true,
) {
  asked++
  const tap = taps.next()
  const request = service.post<Own>(todo, fields, {
    busy,
    latest: true,
    quiet: true,
    otherwise: t('未能讀取商品的選項，請再試一次。', 'The choices could not be read. Please try again.'),
  })
  saleWork.add(request.then(() => {}))
  const reply: Reply<Own> = await request
  const isWanted = taps.counts(tap)
  if (!isWanted) waiting = waiting.filter((one) => taps.counts(one.tap))
  // This product's dialog opens before the next frame. Only then can the next tapped product tell that it has to wait.
  afterFrame().then(() => {
    asked--
    choose_next()
  })
  if (!isWanted) return undefined
  if (reply.ok && reply.vela_product_list) return reply as unknown as Own
  tellNotAdded(itemOf(stock_id), reply)
  return undefined
}
