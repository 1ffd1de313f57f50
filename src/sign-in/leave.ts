import { cartIsPaidInto } from '../charges/ledger.ts'
import { leaveField } from '../input/typing.ts'
import { atRest } from '../lib/one-at-a-time.ts'
import { dialog, holdPreloader } from '../lib/page/dialog.ts'
import { renewPages } from '../lib/page/kept-pages.ts'
import { goTo, page } from '../lib/page/leaving.ts'
import { agreedAllTheSame, fail, sure } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { pleaseWait } from '../lib/service/change.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import { endLogin } from './session.ts'
import { heldCartsAreSaved } from './unsettled.ts'

/** Goods that nobody has paid for are gone after a tap on the logo or a sign-out. */
const losesGoods = (): boolean => hasGoods(currentCart()) && !cartIsPaidInto()

/** Asks before the screen is left, and says what is lost. */
function sureToLeave(zh: string, en: string): Promise<boolean> {
  leaveField()
  if (!losesGoods()) return sure(zh, en)
  return agreedAllTheSame(t(`${zh}\n購物清單會清空。`, `${en}\nThis empties the cart.`))
}

/** Loads the newest pages. If they don't come, says so. */
async function loadPages(): Promise<boolean> {
  dialog.showPreloader()
  if (await renewPages()) return true
  dialog.hidePreloader()
  fail(
    t(
      '未能載入頁面，請檢查網絡。一切不變。',
      'The pages could not be loaded. Please check the network. Nothing has changed.',
    ),
  )
  return false
}

/** Loads the sales screen anew, even if saving settings or releasing printers fails. Without a network, nothing changes. */
async function on_reloadpage_click(): Promise<void> {
  // Clear only a cart with goods, as clearing also hides how much change the last customer gets.
  const loses = losesGoods()
  let isLeaving = false
  await pos.scan_for_next(
    async () => {
      isLeaving =
        (await sureToLeave('是否要重新載入系統？', 'Do you want to reload the system?')) && (await loadPages())
      if (isLeaving && !(await pos.leave_early_scans())) {
        isLeaving = false
        dialog.hidePreloader()
      }
      return isLeaving && loses
    },
    () => run([pos.cleancart]),
  )
  if (!isLeaving) return
  run([op.upload_tmp, op.release_printers])
  store.remove('btport')
  // The settings are still being saved, and the printer needs a moment to end its connection to this page.
  await Promise.all([atRest(), pause(2000)])
  goTo('login')
}

/**
 * Saves parked carts on the service before staff sign out: otherwise they would stay on this device for the next staff member.
 * Without an answer, the sign-out goes on.
 */
async function saveHeldCarts(): Promise<void> {
  dialog.showPreloader()
  const late = pause(10_000)
  const isFree = await Promise.race([atRest('settings').then(() => true), late])
  if (isFree && !heldCartsAreSaved()) await Promise.race([pos.upload_tmp().catch(console.error), late])
  dialog.hidePreloader()
}

/** Staff stay signed in until the service confirms the sign-out. A device that gets push messages keeps its token. */
async function on_logout_btn_click(): Promise<void> {
  if (page.signingOut || !(await sureToLeave('你是否登出系統嗎？', 'Have you logged out of the system?'))) return
  if (!(await pos.leave_early_scans())) return
  await saveHeldCarts()
  if (!(await pos.leave_stocktake())) {
    fail(t('盤點可能尚未儲存，所以你尚未登出。', 'The counts may not be saved, so you are not logged out yet.'))
    return
  }
  page.signingOut = true
  const uncover = holdPreloader(pleaseWait())
  const hasToken = store.has('devicetoken')
  const reply = await service.post('poslogout', {
    devicetoken: store.get('devicetoken'),
    devicePlatform: hasToken ? store.get('devicePlatform') : '',
  })
  uncover()
  page.signingOut = false
  page.mayBeSignedOut ||= !!reply.lost
  // An order or a held cart may still be on its way. Its result must be stored before the login is removed.
  dialog.showPreloader()
  await atRest()
  dialog.hidePreloader()
  // 200 means done if the device gets push messages, 300 if not.
  if (reply.status === (hasToken ? 200 : 300)) {
    await pos.sell_in_one_tab()
    endLogin(hasToken ? ['devicetoken', 'devicePlatform'] : [])
  } else if (reply.over) pos.replaced_login()
  else explain(reply)
}

export const leaveRows: Row[] = [
  ['click', '#reloadpage', on_reloadpage_click],
  ['click', '#logout_btn', on_logout_btn_click],
]
