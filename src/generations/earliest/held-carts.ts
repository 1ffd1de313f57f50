import { added } from '../../cart/cart-line.ts'
import { holding } from '../../cart/held-cart.ts'
import { opensetcart as open, on_save_cart_click as save } from '../../cart/held-carts.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { hasCatalogue, items } from '../../products/items.ts'
import { readCart } from '../../sale/cart.ts'
import { pointRules } from '../../sale/points.ts'
import { priceList } from '../../sale/price-list.ts'
import type { Cart, CartLine, StockRecord } from '../../sale/types.ts'
import { type OlderLine, olderCart } from './lines.ts'
import { codeWithStyle, stylesOf, withStyle } from './products.ts'

/** A product that has left the catalogue is sold as it was parked, under the same name. */
const unknown = (id: string, item_id: string, line: OlderLine) =>
  ({
    id,
    item_id,
    item_name: line.item_name,
    sub_name: '',
    sub_sku: line.item_code,
    sub_barcode: line.item_no,
    main_photo: line.item_img,
  }) as StockRecord

function presentLine(name: string, older: OlderLine): [key: string, line: CartLine] {
  const [, item_id = ''] = /^i([^s]*)/.exec(name)!
  // A download may have given `name` to another style, so search by code.
  const item =
    stylesOf(item_id, items.main.keys())
      .map((id) => items.main.get(id)!)
      // Some tills have left out the hyphen of a style without a name.
      .find(({ id, sub_sku, sub_name }) =>
        [codeWithStyle(id, sub_sku, sub_name), withStyle(sub_sku, sub_name)].includes(older.item_code),
      ) ?? unknown(name, item_id, older)
  const { item_code, item_no, item_name, item_ptu = 0, item_pt = 0, ...same } = older
  const known = { store_product_stock_list: [item] }
  const line = {
    ...added(undefined, older.item_qty, { item, list: priceList() }, known, pointRules()),
    ...same,
    nowprice: same.item_price,
    price_change: 'item_price_nochg' in same ? 1 : 0,
    item_pt,
    item_pt_total: item_pt,
    item_ptu: item_ptu / same.item_qty,
    item_ptu_total: item_ptu,
  }
  return [`A-${item.id}`, line as CartLine]
}

/** Parks carts in the form that older sales screens can read: staff find them on all their tills. */
export const holdOlderCarts = (): void =>
  void Object.assign(holding, {
    write: (cart: Cart) => olderCart(cart) as never,
    read: (cart: Cart) =>
      Object.fromEntries(
        Object.entries(readCart(cart)).map(([key, line]) =>
          /^i\d/.test(key) ? presentLine(key, line as never) : [key, line],
        ),
      ),
  } satisfies Partial<typeof holding>)

/** Only the catalogue tells how the service and other tills name the lines of a cart. Without it, staff are asked to wait. */
export function namesAreKnown(): boolean {
  if (!hasCatalogue()) toast.warning(t('商品庫尚未載入。', 'The catalogue is not loaded yet.'))
  return hasCatalogue()
}

export const opensetcart = (kvalue: number): void => void (namesAreKnown() && open(kvalue))

export const on_save_cart_click = async (): Promise<void> => void (namesAreKnown() && (await save()))
