import { dialog } from '../lib/dialog.ts'
import type { TextKey } from '../lib/keys.ts'
import { makeid } from '../lib/makeid.ts'
import { el, hide, open, show } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { type Key, resume, session, store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import { toast } from '../lib/toast.ts'
import { isEnter, op, pos, type Row } from '../pos.ts'

const saleTypes = ['0', '1', '2', '3']

/** What the reply says about the store: key, and the reply's field where its name is another. Role 2 has no store. */
const ofTheStore: (Key | [Key, string])[] = [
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

/** Keeps the store's profile, which every other feature reads. */
function keepProfile(reply: Reply): void {
  const keep = (row: Key | [Key, string]) => {
    const [key, field] = Array.isArray(row) ? row : [row, row]
    store.set(key as TextKey, reply[field] as string)
  }
  if (Number(reply.role_id) !== 2) {
    session.set('store_id', reply.store_id as string)
    ofTheStore.forEach(keep)
    store.set(
      'item_type_arr',
      saleTypes.map((type) => reply[`saletype${type}_text`] as string),
    )
    store.set(
      'item_type_arr_en',
      saleTypes.map((type) => reply[`saletype${type}_text_en`] as string),
    )
    store.set('mygoeasy', `${reply.store_name}${reply.my_id}_${makeid(3)}`)
    resume(store.get('store_id'))
  }
  for (const key of ofTheSession) session.set(key, reply[key] as string)
  ofTheStaff.forEach(keep)
}

function lock(pending: boolean): void {
  show('#login_btn', !pending)
  show('#login_load', pending)
  el('password').disabled = pending
}

export async function dologinpos(): Promise<void> {
  // A second sign-in would throw out the first.
  if (el('password').disabled) return
  const [txtUName, txtUPass] = [el('email').value, el('password').value]
  if (!txtUName) return toast.error(t('請輸入電郵', 'Please enter email '), 3000)
  if (!txtUPass) return toast.error(t('請輸入密碼', 'Please enter password '), 3000)
  lock(true)
  const reply = await service.post('poslogin', {
    txtUName,
    txtUPass,
    devicetoken: store.has('devicetoken') ? store.get('devicetoken') : null,
    devicePlatform: pos.getplatform(),
  })
  if (reply.ok) {
    keepProfile(reply)
    pos.init_role(Number(reply.role_id))
    open('index')
    return
  }
  if (reply.status === 500) dialog.alert(t('權限不足', 'This account may not use the sales screen'), 'error')
  else if (reply.status) dialog.alert(reply.message, 'error')
  lock(false)
  el('password').focus()
  el('password').select()
}

/** What a role may see. */
export function init_role(role: number): void {
  show('#tolvane_btn', role === 1)
  show('.pos_btn', [1, 4, 5, 6].includes(role))
  show('.Business', role !== 2)
  if (pos.getplatform() === 'browser') hide('.nobrowser')
  else show('.nobrowser')
}

/** A signed-in device has no use for the login page. */
export function forward_signed_in(): void {
  if (store.has('getToken')) open('index')
}

export const loginRows: Row[] = [
  ['keyup', '#email, #password', (_, event) => isEnter(event) && pos.dologinpos()],
  ['click', '#login_btn', op.dologinpos],
]
