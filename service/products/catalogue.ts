import type { StockRecord } from '../../src/sale/types.ts'
import type { Shop } from '../shop.ts'
import { warehouses } from '../store.ts'
import { offersAlone, options, packages, pointSteps, products as shelves } from './shelves.ts'

interface Variant {
  product: string
  /** 1 for a product's first variant. */
  number: number
  names: [zh: string, en: string, subZh: string, subEn: string]
  category: string
  picture: string
  qty: number
  prices: number[]
  more: Record<string, string>
}

function listed(): Variant[] {
  let product: string[] = []
  let number = 0
  const variants: Variant[] = []
  const fields = (text = '') => Object.fromEntries(text.split(' ').map((field) => field.split('=')))
  for (const line of shelves.split('\n').filter(Boolean)) {
    const cells = line.split('|').map((cell) => cell.trim())
    if (!line.startsWith(' ')) {
      product = cells
      number = 0
      continue
    }
    const [id, zh, en, category, picture, ofProduct] = product as [string, string, string, string, string, string?]
    const [subZh, subEn, qty, prices, ofVariant] = cells as [string, string, string, string, string?]
    number += 1
    variants.push({
      product: id,
      number,
      names: [zh, en, subZh, subEn],
      category,
      picture,
      qty: Number(qty),
      prices: prices.split(' ').map(Number),
      more: { ...(ofProduct && fields(ofProduct)), ...(ofVariant && fields(ofVariant)) },
    })
  }
  return variants
}

const pairs = (text: string) => text.split(' ').map((pair) => pair.split('/') as [zh: string, en: string])
const hills = pairs(
  '武夷山/Wuyi 安溪/Anxi 阿里山/Alishan 鳳凰山/Phoenix 黃山/Huangshan 廬山/Lushan 勐海/Menghai 宇治/Uji 霍山/Huoshan',
)
const leaves = pairs(
  '水仙/Narcissus 肉桂/Cassia 毛尖/Maojian 牡丹/Peony 金針/Needle 奇蘭/Qilan 雀舌/Sparrow 雲霧/Mist 春芽/Springbud',
)

/** Teas without end, for a shop as large as one likes: every second one in bags, every 81st from the same hill and bush. */
const teas = (count: number): Variant[] =>
  Array.from({ length: Math.max(0, count) }, (_, i) => {
    const [hill, hillEn] = hills[i % 9]!
    const [leaf, leafEn] = leaves[Math.floor(i / 9) % 9]!
    const price = 30 + ((i * 7) % 190)
    return {
      product: String(1001 + i),
      number: 1,
      names: [
        `${hill}${leaf} ${i + 1} 號`,
        `${hillEn} ${leafEn} no. ${i + 1}`,
        ...((i % 2 ? ['茶包 20 入', '20 bags'] : ['罐裝 100g', 'Tin 100 g']) as [string, string]),
      ],
      category: `c1${1 + (i % 4)}`,
      picture: `${['leaf', 'jar', 'bag', 'cup'][i % 4]}-${i % 8}`,
      qty: (i * 13) % 90,
      prices: [price, price - 4, price - 8],
      more: {},
    }
  })

/** A thirteen-digit barcode with its check digit. */
function barcode({ product, number }: Variant): string {
  const digits = `489${product.padStart(7, '0')}${String(number).padStart(2, '0')}`
  const sum = [...digits].reduce((sum, digit, i) => sum + Number(digit) * (i % 2 ? 3 : 1), 0)
  return `${digits}${(10 - (sum % 10)) % 10}`
}

/** The id of a variant's stock: 11012 is the second variant of product 101 in the first warehouse. */
export const stockId = (warehouse: string, product: string, number = 1): string =>
  `${warehouses.findIndex(({ id }) => id === warehouse) + 1}${product}${number}`

const optionGroups = (product: string): string =>
  JSON.stringify(
    options[product]?.map(([cate_title, min_select, over_select, ...choices]) => ({
      cate_title,
      min_select,
      over_select,
      cate_option_list: choices.map(([option_name, option_name_en, option_price]) => ({
        option_name,
        option_name_en,
        option_price,
        option_select: 0,
      })),
    })) ?? [],
  )

const packageParts = (warehouse: string, product: string, all: Variant[]): string =>
  JSON.stringify(
    packages[product]?.map(([item_id, qty, setprice, fixed]) => {
      const [name, name_en] = all.find((variant) => variant.product === item_id)!.names
      const product_stock_id = fixed ? stockId(warehouse, item_id, fixed) : '0'
      return { item_id, name, name_en, qty, setprice, product_stock_id, sub_id: String(fixed ?? 0) }
    }) ?? {},
  )

/** A stock record as the service sends it: every value a text. */
function record(warehouse: string, variant: Variant, all: Variant[]): StockRecord {
  const { product, number, names, category, picture, qty, prices, more } = variant
  const [web, shop, exported = -1, special = -1] = prices
  const fields = {
    id: stockId(warehouse, product, number),
    item_id: product,
    sub_id: number,
    item_name: names[0],
    item_name_en: names[1],
    sub_name: names[2],
    sub_name_en: names[3],
    sub_sku: `T${product}-${number}`,
    sub_barcode: barcode(variant),
    item_category: JSON.stringify(category.length > 2 ? [category.slice(0, 2), category] : [category]),
    main_photo: `${picture}.svg`,
    // The first warehouse has the stock that `shelves.ts` lists, the others have half of it.
    item_qty: warehouse === warehouses[0]!.id || qty > 10000 ? qty : Math.floor(qty / 2),
    oversale: 0,
    item_type: 0,
    item_o_price: web,
    now_price: web,
    shop_price0: shop,
    shop_price1: exported,
    shop_price2: special,
    super_shopprice0: 0,
    super_shopprice1: 0,
    super_shopprice2: 0,
    pt_get: -1,
    pt_use: 0,
    pt_use_status: 0,
    pt_use_pay: 0,
    pt_use_json: JSON.stringify(pointSteps[product] ?? {}),
    super_option_val: options[product] ? 1 : 0,
    super_option_json: optionGroups(product),
    super_wholesale_price: 0,
    member_price: -1,
    member_lv_price: -1,
    package_val: packages[product] ? 1 : 0,
    package_items: packageParts(warehouse, product, all),
    cs_id: 0,
    box_id: 0,
    ppc: '',
    issetcost: 0,
    ...more,
  }
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value)])) as never
}

const built = new Map<string, Map<string, StockRecord>>()

/** What a warehouse had when it opened, by stock id; an unknown one has nothing. */
function opening(shop: Shop, warehouse: string): Map<string, StockRecord> {
  if (!warehouses.some(({ id }) => id === warehouse)) return new Map()
  const key = `${warehouse} ${shop.products}`
  if (!built.has(key)) {
    const own = listed()
    const all = [...own, ...teas(shop.products - own.length)].map((variant) => record(warehouse, variant, own))
    built.set(key, new Map(all.map((record) => [record.id, record])))
  }
  return built.get(key)!
}

const current = (shop: Shop, record: StockRecord): StockRecord => ({ ...record, ...shop.kept.stock[record.id] })

/** All that lies in a warehouse as it stands now, also what is sold for points or as an add-on alone. */
export const allStock = (shop: Shop, warehouse: string): StockRecord[] =>
  [...opening(shop, warehouse).values()].map((record) => current(shop, record))

/** All goods but those that are sold only for points or as an add-on. */
export const stock = (shop: Shop, warehouse: string): StockRecord[] =>
  allStock(shop, warehouse).filter(({ item_id }) => !offersAlone.includes(item_id))

/** A warehouse's goods by product, with the variants of each. */
export function products(shop: Shop, warehouse: string): Map<string, StockRecord[]> {
  const all = new Map<string, StockRecord[]>()
  for (const record of stock(shop, warehouse)) all.set(record.item_id, [...(all.get(record.item_id) ?? []), record])
  return all
}

/** The warehouse in which a stock record lies. */
export const warehouseOf = (id = ''): string => warehouses[Number(id[0]) - 1]?.id ?? ''

export function stockRecord(shop: Shop, id: string): StockRecord | undefined {
  const record = opening(shop, warehouseOf(id)).get(id)
  return record && current(shop, record)
}

/** Keeps what has changed about a stock record: its quantity, its barcode. */
export function changeStock(shop: Shop, id: string, changes: Partial<StockRecord>): void {
  shop.kept.stock[id] = { ...shop.kept.stock[id], ...changes }
}
