import { makeid } from '../lib/makeid.ts'
import type { Reply } from '../lib/service/service.ts'
import { type Key, session, store } from '../lib/store/store.ts'
import { saleTypeNames } from '../sale/sale-types.ts'
import type { TextKey } from '../stored.ts'
import { resume } from './unsettled.ts'

/** A stored key, with the reply's field if that has another name. */
export type Kept = Key | readonly [key: Key, field: string]

/** What the reply says about the merchant. Accounts of role 2 have none. */
const ofTheStore: Kept[] = [
  'vela_shop',
  ['vela_warehouse', 'vela_warehouse_list'],
  'shop_id',
  ['banner_list', 'pos_banner_list'],
  'category',
  'supplier_list',
  'vela_category_list',
  'setpt',
  'set_pt',
  'save_pt',
  'pt_type',
  'unit_price',
  'get_pt',
  'set_pt_pay',
  'unit_pt',
  'sms_signup',
  'storelogo',
  'store_showname',
  'pos_qronly',
  'store_id',
  'store_url',
  'store_name',
  ['store_category', 'newcategory'],
  ['store_category_en', 'newcategory_en'],
  'my_id',
]

const ofTheSession: TextKey[] = ['role_id', 'avatar', 'getToken', 'display_name', 'email', 'id']

const ofTheStaff: Key[] = [
  'my_email',
  'myToken',
  'getToken',
  'role_id',
  'avatar',
  'display_name',
  'email',
  'id',
  'set_ecash',
  'pos_sync_stock',
  'set_buy_voucher',
  'total_mystaff',
  'mystaff_list',
  'payout_way',
  'addon_payment_way',
  'addon_payment_way_v2',
  'addon_payment_way_v2_en',
  'pos_chg_qty',
]

/** What a sign-in stores on the device as the reply has it. Some keys are in the tab's own storage, too. */
export const signedIn: Key[] = [...ofTheStore.map((row) => (typeof row === 'string' ? row : row[0])), ...ofTheStaff]

export function keepFields(reply: Reply, fields: readonly Kept[]): void {
  for (const row of fields) {
    const [key, field] = typeof row === 'string' ? [row, row] : row
    store.set(key as TextKey, reply[field] as string)
  }
}

/** Stores the shop's profile, which all other features read. */
export function keepProfile(reply: Reply): void {
  if (Number(reply.role_id) !== 2) {
    session.set('store_id', reply.store_id as string)
    keepFields(reply, ofTheStore)
    for (const language of ['', '_en'] as const) {
      const names = Object.keys(saleTypeNames).map((type) => reply[`saletype${type}_text${language}`] as string)
      store.set(`item_type_arr${language}`, names)
    }
    store.set('mygoeasy', `${reply.store_name}${reply.my_id}_${makeid(3)}`)
    resume(store.get('store_id'))
  }
  for (const key of ofTheSession) session.set(key, reply[key] as string)
  keepFields(reply, ofTheStaff)
}
