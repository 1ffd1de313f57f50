import { alone } from '../lib/one-at-a-time.ts'
import { goTo, page } from '../lib/page/leaving.ts'
import { el } from '../lib/page/page.ts'
import { fail } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'
import { type Kept, keepFields } from '../sign-in/profile.ts'
import { wipe } from '../sign-in/unsettled.ts'
import { atSalesScreen, merchant } from './merchant.ts'

/** The fields of the reply that are stored: about the merchant, and about the staff member. */
const ofTheStore: Kept[] = [
  ['banner_list', 'pos_banner_list'],
  ...(['storelogo', 'store_id', 'store_url', 'store_name', 'store_showname'] as const),
  ['store_category', 'newcategory'],
  'pos_qronly',
]
const ofTheStaff: Kept[] = ['my_email', 'role_id', 'avatar', 'display_name', 'email', 'id']

/** Signs this display in. It gets no token, since it may only show things. */
async function signIn(): Promise<void> {
  const [txtUName, txtUPass] = [el('email').value, el('password').value]
  if (!txtUName) return toast.error(t('請輸入電郵', 'Please enter email'), 3000)
  if (!txtUPass) return toast.error(t('請輸入密碼', 'Please enter password'), 3000)
  const device = atSalesScreen(() => ({
    devicetoken: store.get('devicetoken'),
    devicePlatform: store.get('devicePlatform'),
  }))
  const reply = await service.post('poslogin_c', { txtUName, txtUPass, ...device }, { busy: true })
  if (!reply.ok) return explain(reply)
  if (Number(reply.role_id) !== 2) keepFields(reply, ofTheStore)
  keepFields(reply, ofTheStaff)
  if (merchant().id) return goTo('index')
  fail(
    t(
      '此帳號不屬於任何店舖，不能登入客戶顯示設備。',
      'This account belongs to no shop, so it cannot sign in to a customer display.',
    ),
  )
}

const signInDisplay = (): Promise<void> => alone(signIn)

const signedOut = '#signed-out'

/** Removes only what the customers' pages have stored: a sales screen on the same device sells on. */
export function signOutDisplay(): void {
  wipe()
  page.leaving = true
  location.replace(`login_c.html${signedOut}`)
}

/** Beside a sales screen that is signed in, the display needs no sign-in, unless staff have just signed it out. */
export function forwardToDisplay(): void {
  const known = atSalesScreen(() => store.has('getToken') && store.has('store_id'))
  if (known && location.hash !== signedOut) goTo('index')
}

export const signInRows: Row[] = [
  ['click', '#login_btn', signInDisplay],
  ['Enter', '#password', signInDisplay],
]
