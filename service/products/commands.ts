/*
 * Serves the list of goods with all that the till shows beside it, the quantity prices of one
 * product, and the barcodes. The list joins a warehouse's stock with offers that are the same for
 * all shops, save that the add-ons are built for the warehouse. A new barcode is laid over the
 * stock record through `changeStock`, so later lookups in the same shop see it. Drawing a fresh
 * code stores nothing.
 */
import { type Commands, command, text } from '../command.ts'
import { shops, warehouses } from '../store.ts'
import { allStock, changeStock, stock, stockRecord } from './catalogue.ts'
import { addonOffers, couponNames, giftRules, tiers, voucherPackages } from './offers.ts'

export const catalogue: Commands = {
  search_product2: command('txtToken warehouse_id myToken', ({ fields, shop, by }) => {
    // Who works part-time gets the main shop's goods until they choose a shop.
    const usual = by.role_id === 7 ? warehouses[0]!.id : ''
    // An empty text falls back as well, which `??` would not do. Without a fallback the id stays
    // empty, the lists of goods are empty, and the reply names no warehouse.
    const warehouse_id = text(fields.warehouse_id) || usual
    // Two lists are needed: `stock` lacks 604, 605 and 606, yet the first two are sold for points
    // and the third is an add-on.
    const all = allStock(shop, warehouse_id)
    const product_list = stock(shop, warehouse_id)
    const item_pt_list = all.filter(({ pt_use_status }) => pt_use_status !== '0')
    const offers = addonOffers(warehouse_id)
    // The offers hold their products as JSON text. A set suits them because stock can be in two
    // offers: the tote, 15061 in the first warehouse, is in 61 and 63.
    const offered = new Set(
      offers.flatMap(({ get_products }) => JSON.parse(get_products)).map(({ stock_id }) => stock_id),
    )
    return {
      status: 200,
      store_info: { kavo_default_item: '茶葉' },
      warehouse_id: product_list.length ? warehouse_id : '',
      vela_warehouse_list: warehouses,
      vela_shop: shops,
      total_vela_product: product_list.length,
      product_list,
      wholesale_price_list: tiers,
      total_item_pt: item_pt_list.length,
      item_pt_list,
      store_addon_product_list: offers,
      addon_stock_list: all.filter(({ id }) => offered.has(id)),
      total_store_voucher: voucherPackages.length,
      store_voucher_list: voucherPackages,
      free_coupon_name: couponNames,
      store_discount_product_list: giftRules().filter(({ parents_id }) => parents_id === '1'),
    }
  }),

  get_wholesale: command('getToken txtToken clang item_id', ({ fields }) => {
    const wholesale_price_list = tiers.filter(({ item_id }) => item_id === fields.item_id)
    return { status: 300, total_wholesale_price: wholesale_price_list.length, wholesale_price_list }
  }),

  update_item_sku: command('txtToken id newsku', ({ fields, shop }) => {
    const id = text(fields.id)
    // The check has to come first, since `changeStock` would keep an entry for an id that has no
    // stock.
    if (!stockRecord(shop, id)) return { status: 404, message: '沒有此商品 No such product' }
    // The change is merged with what is already kept, so an altered quantity survives. It holds
    // for this stock id alone; the same variant in another warehouse keeps its own barcode.
    changeStock(shop, id, { sub_barcode: text(fields.newsku).trim() })
    return { status: 300 }
  }),

  grenewsku: command('txtToken', () => ({ status: 300, grencode: `2${String(Date.now()).slice(-12)}` })),
}
