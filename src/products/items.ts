import { plainCode } from '../lib/plain-code.ts'
import type { Numeric, StockRecord } from '../sale/types.ts'
import { acrossGaps, plainWords, Shelf, wholeCode, wordsOf } from './shelf.ts'

export type Item = StockRecord

/** A product of an add-on offer, with the offer's price and threshold. */
export interface AddonItem extends Item {
  ap_id: string
  /** The stock id. If several offers have the product, the later ones add their own id. */
  tile_id: string
  title: string
  addon_product_price: Numeric
  max_qty: Numeric
  buyup: Numeric
  set_type: Numeric
  item_id_json: string
  /** With `set_type` 1 and 2, only goods of this sale type, such as pre-sale, count towards the threshold. */
  offer_item_type: Numeric
}

/**
 * The catalogue of the chosen warehouse, by stock id, and add-ons by `tile_id`. The page has tiles only for the products that a
 * search has found, so read a product's data here.
 */
export const items = {
  main: new Map<string, Item>(),
  points: new Map<string, Item>(),
  addons: new Map<string, AddonItem>(),
  /** The products that have quantity tiers, by item id. */
  tiered: new Set<string>(),
  /** Whether a catalogue is here, even an empty one, from the service or from the copy on the device. */
  isLoaded: false,
  /** Whether something was sold or changed since the catalogue was asked for. */
  outdated: false,
}

/** Whether there is a catalogue. Without one, a product that isn't found may still exist. */
export const hasCatalogue = (): boolean => items.isLoaded || items.main.size > 0

const lists = ['main', 'points', 'addons'] as const
export type ListName = (typeof lists)[number]

/** The entries of a product in one list. Several add-on offers may have the same product. */
const standingIn = (list: ListName, id: string): Item[] =>
  list === 'addons'
    ? [...items.addons.values()].filter((item) => item.id === id)
    : [items[list].get(id)].filter((item) => !!item)

export const entriesOf = (id: string): Item[] => lists.flatMap((list) => standingIn(list, id))

/** A product by its stock id. Some are sold for points or as an add-on alone, so the main list lacks them. */
export const itemOf = (id: string): Item | undefined =>
  items.main.get(id) ?? items.points.get(id) ?? standingIn('addons', id)[0]

/** Removes all products, for another warehouse. */
export function emptyCatalogue(): void {
  for (const list of lists) items[list] = new Map()
  items.isLoaded = false
}

/** Search words are composed once for each product. A `Shelf` brings its own. */
const composed = new WeakMap<Item, string>()

function wordsFor(list: ListName, id: string): string {
  const held = items[list]
  if (held instanceof Shelf) return held.words.get(id)!
  const item = held.get(id)!
  const words = composed.get(item) ?? wordsOf(item, list)
  composed.set(item, words)
  return words
}

const matching = (list: ListName, fits: (words: string) => boolean): string[] =>
  [...items[list].keys()].filter((id) => fits(wordsFor(list, id)))

/** The products whose search words contain the id of a category. */
export const findCategory = (list: ListName, id: string): string[] =>
  matching(list, (words) => words.includes(plainWords(id)))

/**
 * The ids of the products in a list that match a text: as it was typed, without blanks (for a pasted code), word by word (for a
 * name and a size), or with gaps left out.
 */
export function findItems(list: ListName, text: string): string[] {
  const typed = plainWords(text)
  for (const sought of [[typed], [plainCode(typed)], typed.split(/\s+/)]) {
    const found = matching(list, (words) => sought.every((word) => words.includes(word)))
    if (found.length) return found
  }
  const anyhow = acrossGaps(typed)
  return matching(list, (words) => anyhow.test(words))
}

/** The products that have a text as their whole code, or else all that match it: a longer code may have it as a part. */
export function findCode(list: ListName, text: string): string[] {
  const code = wholeCode(text)
  const found = matching(list, (words) => words.includes(code))
  return found.length ? found : findItems(list, text)
}

/**
 * Whether a text names one product, which is sold then. The product must have the words side by side, or staff may mean another.
 */
export const namesOne = (text: string, [id, ...others]: readonly string[]): boolean =>
  !!id && !others.length && acrossGaps(plainWords(text)).test(wordsFor('main', id))

/** Whether a text is the whole code of a product. The search finds products by a part of one, too. */
export function isProductCode(text: string): boolean {
  const isSame = (code: unknown) => plainCode(String(code ?? '')).toLowerCase() === plainCode(text).toLowerCase()
  return findItems('main', text).some((id) => {
    const { sub_barcode, sub_sku, item_no, item_sku2 } = items.main.get(id)!
    return [sub_barcode, sub_sku, item_no, item_sku2].some(isSame)
  })
}

/** Gives a product another barcode, so that the search finds it by that one. */
export function renameItem(id: string, sub_barcode: string): void {
  items.outdated = true
  for (const list of lists) {
    const held = items[list]
    for (const item of standingIn(list, id)) {
      item.sub_barcode = sub_barcode
      composed.delete(item)
      if (held instanceof Shelf) held.words.set(id, wordsOf(item, list))
    }
  }
}
