import type { Numeric, StockRecord } from '../sale/types.ts'

/** A product as the sales screen keeps it. */
export interface Item extends StockRecord {
  /** Written down by `searchKey` when it is first asked for. */
  search_key?: string
}

/** A product offered at another price once the cart has reached a threshold. */
export interface AddonItem extends Item {
  ap_id: string
  /** The stock id; where several offers have the product, the later ones add their own id. */
  tile_id: string
  /** The offer's name. */
  title: string
  addon_product_price: Numeric
  max_qty: Numeric
  buyup: Numeric
  set_type: Numeric
  item_id_json: string
  /** The sale type that the offer's threshold counts. */
  offer_item_type: Numeric
}

/**
 * The catalogue of the chosen warehouse, by stock id. The page holds tiles only for what a search has found;
 * whoever needs a product's data asks here.
 */
export const items = {
  main: new Map<string, Item>(),
  points: new Map<string, Item>(),
  addons: new Map<string, AddonItem>(),
  /** The products that have quantity tiers, by item id. */
  tiered: new Set<string>(),
  /** A catalogue has come, were it empty. */
  told: false,
}

/** Until there is a catalogue, nobody knows that a product isn't there. */
export const hasCatalogue = (): boolean => items.told || items.main.size > 0

const lists = ['main', 'points', 'addons'] as const
export type ListName = (typeof lists)[number]

/** All that the catalogue holds of a product, which may stand in each list, and among the add-ons several times. */
export const entriesOf = (id: string): Item[] =>
  lists.flatMap((list) => [...items[list].values()].filter((item) => item.id === id))

/** What lay in another warehouse isn't for sale here. */
export function emptyCatalogue(): void {
  for (const list of lists) items[list] = new Map()
  items.told = false
}

const has = (text: string | null | undefined): text is string => !!text && text !== 'null'

function wordsOf(item: Item, list: ListName): string {
  const { item_id, sub_id } = item
  const words = [
    item.sub_barcode,
    item.item_name,
    item.item_name_en,
    item_id,
    item.sub_sku,
    item.item_category?.replaceAll('"', ''),
    item_id + sub_id,
    `${item_id}-${sub_id}`,
    item.sub_name,
    item.sub_name_en,
  ]
  if (list === 'addons') words.push('加購品 add-ons', (item as AddonItem).title)
  else {
    if (Number(item.package_val) === 1) words.push('商品組合 packages')
    if (Number(item.super_option_val) === 1) words.push('超級選項 options')
    if (list === 'points' && Number(item.pt_use_status) !== 0) words.push('積分換購 points')
  }
  return words.filter(has).join(' ').toLowerCase()
}

/** What a product is found by, in lower case; the last words say what kind of product it is. */
export function searchKey(item: Item, list: ListName): string {
  item.search_key ??= wordsOf(item, list)
  return item.search_key
}

/** Writes down what all products are found by, a few at a time: whoever wants to sell comes first. */
export async function prepareSearch(): Promise<void> {
  let count = 0
  for (const list of lists) {
    for (const item of items[list].values()) {
      if (count++ % 250 === 0) await new Promise((rested) => setTimeout(rested, 20))
      searchKey(item, list)
    }
  }
}
