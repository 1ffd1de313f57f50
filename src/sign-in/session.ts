import { atRest } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { goTo, page } from '../lib/page/leaving.ts'
import { t } from '../lib/page/texts.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { service } from '../lib/service/service.ts'
import { screen, store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { writeCart } from '../sale/cart.ts'
import type { TextKey } from '../stored.ts'
import { init_role } from './login.ts'
import { wipe } from './unsettled.ts'

async function leave(): Promise<void> {
  await pos.sell_in_one_tab()
  pos.gologin()
}

/** This account signed in on another device. Several replies may say so; one notice is enough. */
export async function replaced_login(): Promise<void> {
  if (page.signingOut) return
  // A customer may be paying just now, or an order may be refused: both have to be stored before the login ends.
  await atRest()
  if (page.leaving) return
  if (page.mayBeSignedOut) return leave()
  const text = t('您已在其他設備登入', 'You have logged in on another device')
  dialog.alert(text, t('即將登出', 'About to log out'), leave)
}

/** Removes this login from the device. The named keys stay, the Bluetooth printer, and what `wipe` puts aside. */
export function endLogin(kept: readonly TextKey[]): void {
  pos.leave_display()
  pos.list_offline_orders()
  writeCart()
  wipe([...kept, 'had_printer', 'btprinter'])
  // Answers may still come before the page has gone. They must not reach the next login.
  page.storesNothing = true
  goTo('login')
}

export function gologin(): void {
  store.set('devicePlatform', pos.getplatform())
  endLogin(['devicetoken', 'devicePlatform'])
}

/**
 * When staff sign out in another tab, this one leaves as well: nobody may go on selling under their name, or see who the last
 * customer was.
 */
function leaveWithLogin({ key }: StorageEvent): void {
  if (key !== `${screen.mark}getToken`) return
  page.storesNothing = true
  goTo('login')
}

/** Only those who have signed in may use this page. All others belong on the login page. */
export function guard_page(): void {
  window.addEventListener('storage', leaveWithLogin)
  if (!store.has('getToken')) pos.gologin()
}

/** The staff of the parcel lockers have a page of their own. */
export function send_to_lockers(): void {
  if (store.get('role_id') === '10') goTo('tolvane')
}

export const show_role = (): void => init_role(Number(store.get('role_id')))

/** Asks whether this login is still valid. If it isn't, `service.post` itself calls `replaced_login`. */
export async function chk_mytoken(): Promise<void> {
  const { ok } = store.has('myToken') ? await service.post('checktoken', {}, { quiet: true }) : {}
  if (ok) page.mayBeSignedOut = false
}

function on_div_click(): void {
  // Later, so that the tap's own request is sent and answered first.
  if (!isOffline()) setTimeout(() => pos.chk_mytoken(), 500)
}

export const sessionRows: Row[] = [
  ['click', 'body', on_div_click],
  ['click', '#tolvane_btn', () => goTo('tolvane')],
]
