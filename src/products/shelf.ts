import { isOn, present } from '../lib/lists.ts'
import { plainCode } from '../lib/plain-code.ts'
import { parse } from '../lib/service/exchange.ts'
import type { AddonItem, Item, ListName } from './items.ts'

/** Capitals and wide digits count like plain ones. */
export const plainWords = (text: string): string => text.normalize('NFKC').toLowerCase().trim()

/** A product's whole code, as it stands among its search words. */
export const wholeCode = (code: unknown): string => `=${plainCode(String(code)).toLowerCase()}=`

/** Blanks, hyphens, and what stands between a product's name and its size. */
const gap = '[\\s\\p{Pd}_]'

/**
 * Finds a text whichever blanks or hyphens staff type. They only matter between two digits, or "25" would find "2 5". Yet a
 * whole code may be typed in groups.
 */
export function acrossGaps(text: string): RegExp {
  const signs = [...text.matchAll(new RegExp(`(${gap}*)(?!${gap})(.)`, 'gsu'))].map(([, before, sign = '']) => ({
    before,
    isDigit: /\d/.test(sign),
    code: `\\u{${sign.codePointAt(0)!.toString(16)}}`,
  }))
  const pattern = signs.map(({ before, isDigit, code }, at) => {
    if (isDigit && signs[at - 1]?.isDigit) return `${before && `${gap}+`}${code}`
    return at ? `${gap}*${code}` : code
  })
  return new RegExp(`${pattern.join('')}|=${signs.map(({ code }) => code).join('')}=`, 'u')
}

/** The words by which the search finds a product. The last ones say whether it is a package, an add-on, or for points. */
export function wordsOf(item: Item, list: ListName): string {
  const { item_id, sub_id } = item
  const words = [
    ...[item.sub_barcode, item.sub_sku].filter(present).map(wholeCode),
    [item.item_name, item.sub_name].filter(present).join('_'),
    [item.item_name_en, item.sub_name_en].filter(present).join('_'),
    item_id,
    String(item.item_category ?? '').replace(/"/g, ''),
    item_id + sub_id,
    `${item_id}-${sub_id}`,
  ]
  if (list === 'addons') words.push('加購品 add-ons', (item as AddonItem).title)
  else {
    if (isOn(item.package_val)) words.push('商品組合 packages')
    if (isOn(item.super_option_val)) words.push('超級選項 options')
    if (list === 'points' && Number(item.pt_use_status) !== 0) words.push('積分換購 points')
  }
  return plainWords(words.filter(present).join('|'))
}

const [quote, backslash] = [34, 92]
const [opening, closing] = [new Set([91, 123]), new Set([93, 125])]

/** Finds where each record of each list begins and ends in an answer, by the name of the list. */
export function placesIn(json: Uint8Array): Record<string, number[]> {
  const lists: Record<string, number[]> = {}
  let name = ''
  let depth = 0
  for (let at = 0; at < json.length; at++) {
    const sign = json[at]!
    if (sign === quote) {
      const begin = at + 1
      while (json[++at] !== quote && at < json.length) if (json[at] === backslash) at++
      if (depth === 1) name = new TextDecoder().decode(json.subarray(begin, at))
    } else if (opening.has(sign)) {
      depth++
      if (depth === 2) lists[name] = []
      if (depth === 3) lists[name]!.push(at)
    } else if (closing.has(sign)) {
      if (depth === 3) lists[name]!.push(at + 1)
      depth--
    }
  }
  return lists
}

/** A list of products as a worker sends it to the page: ids and search words in lines, all else as the bytes of the answer. */
export interface Packed {
  ids: string
  words: string
  json: Uint8Array
  /** Where each record begins and ends in `json`. */
  places: readonly number[]
}

const inLines = (texts: readonly string[]): string => texts.map((text) => text.replace(/\n/g, ' ')).join('\n')

export const pack = (
  items: readonly Item[],
  list: ListName,
  json: Uint8Array,
  places: readonly number[] = [],
): Packed => ({
  ids: inLines(items.map(({ id }) => id)),
  words: inLines(items.map((item) => wordsOf(item, list))),
  json,
  places,
})

/** A long list of products by their ids. A product is parsed only when it is needed. */
export class Shelf extends Map<string, Item> {
  /** The search words of each product. */
  readonly words: Map<string, string>
  private readonly json: Uint8Array
  private readonly places: readonly number[]

  constructor({ ids, words, json, places }: Packed) {
    super()
    this.json = json
    this.places = places
    const known = ids ? ids.split('\n') : []
    const lines = words.split('\n')
    this.words = new Map(known.map((id, at) => [id, lines[at]!]))
    // Until a record is parsed, the map holds its index instead. So the products keep their order.
    for (const [at, id] of known.entries()) super.set(id, at as never)
  }

  override get(id: string): Item | undefined {
    const held = super.get(id) as Item | number | undefined
    if (typeof held !== 'number') return held
    const record = this.json.subarray(this.places[2 * held], this.places[2 * held + 1])
    const item = parse(new TextDecoder().decode(record)) as Item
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
