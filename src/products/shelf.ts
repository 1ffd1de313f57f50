import { present } from '../lib/lists.ts'
import type { AddonItem, Item, ListName } from './items.ts'

/** What a product is found by, in lower case; the last words say what kind of product it is. */
export function wordsOf(item: Item, list: ListName): string {
  const { item_id, sub_id } = item
  const words = [
    item.sub_barcode,
    item.item_name,
    item.item_name_en,
    item_id,
    item.sub_sku,
    String(item.item_category ?? '').replaceAll('"', ''),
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
  return words.filter(present).join(' ').toLowerCase()
}

/** A list of products as it travels from a worker to the page: three texts with a line for each product. */
export interface Packed {
  ids: string
  words: string
  records: Uint8Array
}

const inLines = (texts: readonly string[]): string => texts.map((text) => text.replaceAll('\n', ' ')).join('\n')

export const pack = (items: readonly Item[], list: ListName): Packed => ({
  ids: inLines(items.map(({ id }) => id)),
  words: inLines(items.map((item) => wordsOf(item, list))),
  records: new TextEncoder().encode(items.map((item) => JSON.stringify(item)).join('\n')),
})

/** A long list of products by their ids. Each is read once somebody asks for it: most of them never are. */
export class Shelf extends Map<string, Item> {
  /** What each product is found by. */
  readonly words: Map<string, string>
  readonly #records: Uint8Array
  /** Where each record begins. */
  readonly #begins: number[] = []

  constructor({ ids, words, records }: Packed) {
    super()
    this.#records = records
    const known = ids ? ids.split('\n') : []
    const lines = words.split('\n')
    this.words = new Map(known.map((id, at) => [id, lines[at]!]))
    // The place of a record stands there until it is read, so that the products keep their order.
    for (const [at, id] of known.entries()) super.set(id, at as never)
    for (let at = 0; at < records.length; at = records.indexOf(10, at) + 1 || records.length) this.#begins.push(at)
  }

  override get(id: string): Item | undefined {
    const held = super.get(id) as Item | number | undefined
    if (typeof held !== 'number') return held
    const end = this.#begins[held + 1] ?? this.#records.length
    const item: Item = JSON.parse(new TextDecoder().decode(this.#records.subarray(this.#begins[held], end)))
    super.set(id, item)
    return item
  }

  override *values(): MapIterator<Item> {
    for (const id of this.keys()) yield this.get(id)!
  }

  override *entries(): MapIterator<[string, Item]> {
    for (const id of this.keys()) yield [id, this.get(id)!]
  }

  override [Symbol.iterator] = this.entries

  override forEach(tell: (item: Item, id: string, shelf: Map<string, Item>) => void): void {
    for (const [id, item] of this) tell(item, id, this)
  }
}
