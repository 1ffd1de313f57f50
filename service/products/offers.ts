import type { GiftRule } from '../../src/sale/types.ts'
import { levels } from '../members/members.ts'
import { warehouses } from '../store.ts'
import { stockId } from './catalogue.ts'

const listed = (...items: [id: string, name: string][]) =>
  JSON.stringify(items.map(([item_id, item_name]) => ({ item_id, item_name })))
const teaware = listed(['201', '青瓷茶壺'], ['202', '白瓷杯'], ['203', '宜興紫砂壺'], ['204', '玻璃公道杯'])
const biscuits = listed(['501', '杏仁餅'], ['502', '花生糖'], ['503', '手工蛋卷'])

/** A lower price from a number of pieces on. `dc_type` 0: the unit price; 1: per cent off; 2: an amount off. The first that fits holds. */
export const tiers = [
  { item_id: '101', min_qty: '10', dc_type: '1', dc_val: '20' },
  { item_id: '101', min_qty: '5', dc_type: '1', dc_val: '10' },
  { item_id: '105', min_qty: '10', dc_type: '0', dc_val: '30' },
  { item_id: '501', min_qty: '3', dc_type: '2', dc_val: '5' },
]

/**
 * What the shop gives away once a cart reaches `buyup`. `set_type` 0: the amount of listed products; 1: of a sale
 * type; 2: of its goods without a special price; 3: the pieces in the cart; 4: of listed products.
 * `parents_id` 1 heads a group; the others of the group are what staff may give instead. Gifts leave the main warehouse,
 * whichever shop grants them.
 */
export function giftRules(): GiftRule[] {
  const gift = (product: string, name: string) =>
    JSON.stringify([{ stock_id: stockId(warehouses[0]!.id, product), qty: '1', name }])
  const rule = (id: string, title: string, set_type: string, buyup: string, gifts: string, more = {}) => ({
    id,
    title,
    set_type,
    buyup,
    item_type: '0',
    sale_type: '2',
    obj_user: '1',
    use_times: '0',
    eash_type: '1',
    get_products: gifts,
    item_id_json: '[]',
    parents_id: '1',
    ...more,
  })
  return [
    rule('11', '滿 $500 送試飲茶包', '1', '500', gift('509', '試飲茶包')),
    rule('12', '滿 $500 送明信片', '1', '500', gift('507', '老街明信片'), { parents_id: '11' }),
    rule('21', '茶具滿 $300 送茶巾', '0', '300', gift('209', '茶巾'), { item_id_json: teaware }),
    rule('31', '正價貨品滿 $1000 送帆布袋', '2', '1000', gift('506', '帆布袋')),
    rule('41', '滿 12 件送禮品紙袋', '3', '12', gift('306', '禮品紙袋')),
    rule('51', '餅食 6 件送磁石貼', '4', '6', gift('508', '花磚磁石貼'), { item_id_json: biscuits }),
  ]
}

/** Products that a cart may add at another price; the canvas tote is in two offers. */
export function addonOffers(warehouse: string) {
  const products = (...list: [product: string, price: string][]) =>
    JSON.stringify(list.map(([product, price]) => ({ stock_id: stockId(warehouse, product), price })))
  const offer = { item_type: '0', item_id_json: '[]' }
  return [
    {
      ...offer,
      id: '61',
      title: '滿 $200 加購',
      set_type: '1',
      buyup: '200',
      max_qty: '2',
      get_products: products(['506', '15'], ['210', '12'], ['507', '10']),
    },
    {
      ...offer,
      id: '62',
      title: '茶具加購',
      set_type: '0',
      buyup: '150',
      max_qty: '1',
      item_id_json: teaware,
      get_products: products(['205', '12'], ['209', '10'], ['606', '6']),
    },
    {
      ...offer,
      id: '63',
      title: '正價滿 $500 加購',
      set_type: '2',
      buyup: '500',
      max_qty: '1',
      get_products: products(['207', '68'], ['506', '5']),
    },
  ]
}

/** Coupon id to name. */
export const couponNames = { 801: '九折優惠券', 802: '滿 $200 減 $20' }

/** The stored credit that members can buy. */
export const voucherPackages = [
  { id: '1', voucher_val: '500', voucher_price: '480', get_pt: '0', get_coupon: '[]' },
  { id: '2', voucher_val: '1000', voucher_price: '920', get_pt: '100', get_coupon: '["801"]' },
  {
    id: '3',
    voucher_val: '3000',
    voucher_price: '2700',
    get_pt: '300',
    get_coupon: '["801","802"]',
    member_lv: '1',
    member_lv_json: JSON.stringify({ lv_name: levels.gold.name }),
    rv_setting: '1',
  },
].map((entry, i) => ({
  voucher_img: `gift-${i + 2}.svg`,
  member_lv: '0',
  member_lv_json: '{}',
  rv_setting: '0',
  pt_setting: '0',
  ...entry,
}))
