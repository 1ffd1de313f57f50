import { atRest } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { goTo, page } from '../lib/page/leaving.ts'
import { t } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { isOffline } from '../offline/is-offline.ts'
import { pos, type Row } from '../pos.ts'
import { writeCart } from '../sale/cart.ts'
import { taps } from '../sale/taps.ts'
import type { TextKey } from '../stored.ts'
import { init_role } from './login.ts'
import { wipe } from './unsettled.ts'

/** This account signed in on another device. Several replies may say so; one notice is enough. */
export async function replaced_login(): Promise<void> {
  if (page.signingOut) return
  // What is refused of a sale that others have accepted is kept first, and so is what a customer is just paying.
  await atRest()
  if (page.leaving) return
  dialog.alert(t('您已在其他設備登入', 'You have logged in on another device'), t('即將登出', 'About to log out'), () =>
    pos.gologin(),
  )
}

/** The next to sign in on this device finds nothing of this login but the keys that are named, and that there is a printer. */
export function endLogin(kept: readonly TextKey[]): void {
  pos.leave_display()
  pos.list_offline_orders()
  // What is still on its way is answered before the page has gone.
  taps.settleAll()
  writeCart()
  wipe([...kept, 'had_printer'])
  goTo('login')
}

export function gologin(): void {
  store.set('devicePlatform', pos.getplatform())
  endLogin(['devicetoken', 'devicePlatform'])
}

/** Whoever opens the sales screen without having signed in belongs on the login page. */
export function guard_page(): void {
  if (!store.has('getToken')) pos.gologin()
}

/** The staff of the parcel lockers have a page of their own. */
export function send_to_lockers(): void {
  if (store.get('role_id') === '10') goTo('tolvane')
}

/** The owner looks after the parcel lockers, too. */
export const show_role = (): void => init_role(Number(store.get('role_id')))

/** Asks whether this login still holds; only its replacement is acted on. */
export async function chk_mytoken(): Promise<void> {
  if (store.has('myToken')) await service.post('checktoken', {}, { quiet: true })
}

/** Bound to the page as a whole, so that a tap asks once, however deep the touched element lies. */
function on_div_click(): void {
  // What the tap is for comes first, its answer too.
  if (!isOffline()) setTimeout(() => pos.chk_mytoken(), 500)
}

export const sessionRows: Row[] = [
  ['click', 'body', on_div_click],
  ['click', '#tolvane_btn', () => goTo('tolvane')],
]
