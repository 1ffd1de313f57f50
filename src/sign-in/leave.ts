import { cartIsPaidInto } from '../charges/ledger.ts'
import { atRest } from '../lib/one-at-a-time.ts'
import { dialog } from '../lib/page/dialog.ts'
import { goTo, page } from '../lib/page/leaving.ts'
import { sure } from '../lib/page/sure.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { currentCart, hasGoods } from '../sale/cart.ts'
import { endLogin } from './session.ts'

/** Empties the cart without a question, so only while no money was taken for it. */
export function leaveSale(): void {
  if (!cartIsPaidInto()) pos.cleancart()
}

/** Starts the sales screen afresh. Whatever becomes of the steps before, the page leaves. */
function on_reloadpage_click(): void {
  const empties = hasGoods(currentCart()) && !cartIsPaidInto()
  const [zh, en] = empties ? ['\n購物清單會清空。', '\nThis empties the cart.'] : ['', '']
  if (!sure(`是否要重新載入系統？${zh}`, `Do you want to reload the system?${en}`)) return
  // The change of the last sale stays in sight.
  run([op.upload_tmp, () => hasGoods(currentCart()) && leaveSale(), op.release_printers])
  store.remove('btport')
  dialog.showIndicator()
  setTimeout(() => goTo('login'), 2000)
}

/** The login ends when the service says so. A device that gets push messages stays known under its token. */
async function on_logout_btn_click(): Promise<void> {
  if (page.signingOut || !sure('你是否登出系統嗎？', 'Have you logged out of the system?')) return
  page.signingOut = true
  if (!(await pos.leave_stocktake())) {
    page.signingOut = false
    return
  }
  const known = store.has('devicetoken')
  const reply = await service.post(
    'poslogout',
    { devicetoken: store.get('devicetoken'), devicePlatform: known ? store.get('devicePlatform') : '' },
    { busy: true },
  )
  page.signingOut = false
  // An order that was on its way is dealt with first, and so are parked carts.
  dialog.showPreloader()
  await atRest()
  dialog.hidePreloader()
  if (reply.status === (known ? 200 : 300)) {
    endLogin(known ? ['devicetoken', 'devicePlatform'] : [])
  } else if (reply.over) pos.replaced_login()
  else explain(reply)
}

export const leaveRows: Row[] = [
  ['click', '#reloadpage', on_reloadpage_click],
  ['click', '#logout_btn', on_logout_btn_click],
]
