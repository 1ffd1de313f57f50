import { isListed } from '../backoffice/drawer.ts'
import { cartIsPaidInto } from '../charges/ledger.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el, show } from '../lib/page/page.ts'
import { warn } from '../lib/page/sure.ts'
import { both, option, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import type { Shop } from '../stored.ts'
import { namesOf } from './shops.ts'
import { keepChoice } from './staff-state.ts'

const chosen = () => el<HTMLSelectElement>('setshopname').selectedOptions?.[0]

/** The warehouse that serves a shop, as staff know it: its code and name. */
function warehouse({ warehouse_id }: Shop): string {
  const serving = store.get('vela_warehouse').find(({ id }) => String(id) === String(warehouse_id))
  return serving ? `[${serving.warehouse_code}-${serving.warehouse_name}]` : ''
}

function showShopName(): void {
  const { shop_name = '', shop_name_en = '' } = chosen()?.dataset ?? {}
  for (const label of all('.setshopname')) put(label, both(shop_name, shop_name_en))
  for (const label of all('.inventory_warehouse')) put(label, both(`(${shop_name})`, `(${shop_name_en})`))
}

/** Shows the stored shop and its cash drawers, or the shop that staff are just choosing in the settings. */
export function setshopselect(): void {
  const stored = store.get('shop_id')
  const choice = (modal.isOpen('settingModal') && el('setshopname').value) || stored
  const options = store.get('vela_shop').map((shop) => {
    const { shop_id, warehouse_id } = shop
    const [shop_name, shop_name_en] = namesOf(shop)
    const now = String(shop_id) === choice && html` selected`
    const [zh, en] = [shop_name + warehouse(shop), shop_name_en + warehouse(shop)]
    return html`<option class="clang_text" value="${shop_id}" data-warehouse_id="${warehouse_id}" data-shop_name="${shop_name}" data-shop_name_en="${shop_name_en}" data-lang="${zh}" data-lang_en="${en}"${now}>${zh}</option>`
  })
  put(el('setshopname'), html`${options}`)
  if (choice === stored) showShopName()
  pos.get_drawer(choice)
  show('#account_err', !store.has('warehouse_id') || store.has('shop_not_chosen'))
  pos.change_clang_active()
}

/**
 * Saves the choice of shop and drawer, and downloads the catalogue. Where the shop has another warehouse, its stock is another, and
 * the cart is cleared.
 */
function on_chgshopnow_click(): void {
  const shop = chosen()
  if (!shop) return
  const isOther = shop.value !== store.get('shop_id')
  if (isOther && cartIsPaidInto()) {
    modal.close('settingModal')
    warn(
      '已為購物車內的商品收款，請先完成落單或清空購物車，再更改店舖。',
      'The goods in the cart are paid for. Place the order or clear the cart before you change the shop.',
    )
    return
  }
  // The stored cash drawers are the last shop's.
  if (isOther) store.remove('drawers')
  const { warehouse_id } = shop.dataset
  const hasOtherWarehouse = warehouse_id !== store.get('warehouse_id')
  store.set('shop_id', shop.value)
  store.set('warehouse_id', warehouse_id)
  store.remove('shop_not_chosen')
  if (isListed()) keepChoice(el('drawer_id'))
  else pos.get_drawer(shop.value)
  showShopName()
  modal.close('settingModal')
  const clears = hasOtherWarehouse && !cartIsPaidInto()
  if (clears && hasGoods(currentCart())) toast.warning(t('購物車已清空。', 'The cart was emptied.'))
  run([op.upload_tmp, () => clears && pos.cleancart()])
  // With this setting, `cleancart` has downloaded the catalogue already.
  if (!clears || el('sync_stock').value !== '1') pos.download_product()
}

/** A shop that was chosen but not saved doesn't count: the dialog shows the present one again, with its drawers. */
function on_settings_closed(): void {
  if (!chosen() || chosen()!.value === store.get('shop_id')) return
  pos.setshopselect()
}

/** Whose sales a report covers: 0 everybody's, 1 the signed-in account's, or those of one e-mail address. */
export function setstaffsale(alone = Number(store.get('total_mystaff')) === 0 && store.get('role_id') === '7'): void {
  const before = store.get('set_staff_id')
  const choices: [value: string, zh: string, en?: string][] = alone
    ? [['1', '自己', 'myself']]
    : [
        ['0', '所有', 'All'],
        ['1', '管理員', 'admin'],
        ...store.get('mystaff_list').map(({ email }): [string, string] => [email, email]),
      ]
  put(el('staff_id'), html`${choices.map(([value, zh, en]) => option(value, zh, en, value === before))}`)
}

export const shopChoiceRows: Row[] = [
  ['click', '#chgshopnow', on_chgshopnow_click],
  ['closed', '#settingModal', on_settings_closed],
  ['change', '#staff_id', ({ value }) => store.set('set_staff_id', value)],
]
