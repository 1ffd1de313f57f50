import type { Numeric, StockRecord } from './types.ts'

/** A product offered at another price once the cart has reached a threshold. */
export interface AddonItem extends StockRecord {
  ap_id: string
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
  main: new Map<string, StockRecord>(),
  points: new Map<string, StockRecord>(),
  addons: new Map<string, AddonItem>(),
}
