import { cents, now_currency_price } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html } from '../lib/page/html.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { items } from '../products/items.ts'
import { measure } from '../promotions/gift-rules.ts'
import { currentCart } from '../sale/cart.ts'

/**
 * Sells an add-on. If the cart hasn't reached the offer's threshold, staff are asked whether to sell it all the same.
 */
export function on_addtoclass_addon_click({ id }: HTMLElement): void {
  const offer = items.addons.get(id.replace('ap_', ''))!
  const { set_type, buyup, item_id_json, offer_item_type: item_type } = offer
  const add = () => pos.add_product(id, { asAddon: true })
  const reached = measure({ set_type, item_type, item_id_json }, currentCart())
  if (cents(reached) >= cents(buyup)) return void add()
  const threshold = Number(set_type) < 3 ? now_currency_price(buyup) : buyup
  dialog.confirm(
    html`${t('注意,未達到加購條件', 'Note that the additional purchase conditions ')}[${threshold}]${t('', ' have not been met')}`,
    t('是否要繼續加購？', 'Do you want to continue to purchase more'),
    add,
  )
}

export const addOnsRows: Row[] = [['click', '.addtoclass_addon', on_addtoclass_addon_click]]
