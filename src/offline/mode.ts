import { cartIsPaidInto } from '../charges/ledger.ts'
import { html, put } from '../lib/page/html.ts'
import { all, el, enter, show } from '../lib/page/page.ts'
import { openTab } from '../lib/page/panels.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { service } from '../lib/service/service.ts'
import { removeLevelDiscount } from '../members/level.ts'
import { op, pos, type Row, run } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import { currentSums } from '../sale/cart-sums.ts'
import { changeSale, memberName, sale } from '../sale/sale.ts'
import { networkIsLost } from '../shell/network.ts'
import { show_placeholders } from './pictures.ts'
import { isUploaded, numberOf, offlineOrders } from './queue.ts'

/** Leaves the tabs that need the service. Otherwise scanned codes would still go to their hidden fields. */
function leaveTabs(): void {
  for (const tab of all('[data-tab].offline_hide')) {
    if (!el(tab.dataset.tab!).hidden) openTab(tab.parentElement!.querySelector('[data-tab]')!)
  }
}

/** Switches between the device's answers and the service's. */
export function on_offline_mode_change(): void {
  document.body.classList.toggle('offline', isOffline())
  // Once any money was taken, a sale keeps its member and prices. With returned goods it keeps the member, whose points are taken
  // back. Any other sale loses its member, since points and level can't be checked now. Discounts that staff have typed stay.
  const isPaidInto = cartIsPaidInto()
  if (!isPaidInto && !currentSums().returns) {
    if (sale.member) {
      const name = memberName(sale.member)
      const en = `${name} and the member discounts have left this sale.`
      toast.warning(t(`會員「${name}」和會員優惠已離開此單。`, en), 10_000)
    }
    pos.clean_meminfo(1, removeLevelDiscount)
  }
  changeSale({ keptPrices: isPaidInto ? Object.keys(currentCart()) : [] })
  show_placeholders(isOffline())
  if (isOffline()) leaveTabs()
  run([op.update_cart, op.show_offline_state, op.show_open_charges])
  if (isOffline()) pos.leave_display()
  // The service can now store the parked carts, and look up the level of a member who returns goods.
  if (!isOffline()) run([op.upload_tmp, op.record_charges, op.renew_member])
}

/** Tries whether the service is back. Until it answers, the till goes on selling offline. */
async function go_back_online(): Promise<void> {
  if ((await service.post('checktoken', {}, { busy: true })).ok) enter('offline_mode', '0')
}

/** A notice, and the button for the next step. */
interface Notice {
  text: Words
  next: 'sell_offline' | 'sell_online' | 'upload_waiting'
}

function noticeFor(waiting: number): Notice | undefined {
  if (isOffline()) {
    const en = 'Offline mode: orders are kept on this device, to be uploaded later.'
    return { text: ['離線模式：訂單保存在此裝置，稍後上傳。', en], next: 'sell_online' }
  }
  if (networkIsLost()) {
    const zh = '🌐 網絡已中斷，請檢查您的連線。你可以離線繼續銷售。'
    const en = '🌐 Network connection failed. Please check your network connection! You can continue to sell offline.'
    return { text: [zh, en], next: 'sell_offline' }
  }
  if (!waiting) return undefined
  return {
    text: [`有 ${waiting} 張離線訂單未上傳。`, `Offline orders not uploaded yet: ${waiting}`],
    next: 'upload_waiting',
  }
}

/** Shows whether the till is offline, how many sales wait for the upload, and the button for the next step. */
export function show_offline_state(): void {
  const orders = offlineOrders()
  const waiting = orders.filter((order) => !isUploaded(order)).length
  const notice = noticeFor(waiting)
  show('#offline_state', !!notice)
  put(el('offline_text'), html`${notice && both(...notice.text)}`)
  for (const id of ['sell_offline', 'sell_online', 'upload_waiting']) show(`#${id}`, id === notice?.next)
  el('sell_online').classList.toggle('primary', !networkIsLost())

  const last = orders.length - 1
  show('#print_last_offline', isOffline() && last >= 0 && pos.getplatform() === 'browser')
  if (last >= 0) {
    const number = numberOf(orders[last]!, last)
    put(el('print_last_offline'), both(`打印收據 ${number}`, `Print receipt ${number}`))
    el('print_last_offline').dataset.key = String(last)
  }
  el('get_orderdetail_offline').hidden = !isOffline() && last < 0
  el('get_orderdetail_offline').dataset.count = String(waiting || '')
}

/** Shows the progress of an upload. Staff can sell meanwhile. */
export function show_upload(at: number, of: number): void {
  show('#offline_state')
  put(el('offline_text'), both(`正在上傳訂單 ${at} / ${of}`, `Uploading order ${at} of ${of}`))
  show('#upload_waiting', false)
}

export const offlineModeRows: Row[] = [
  ['change', '#offline_mode', on_offline_mode_change],
  ['network', 'body', op.show_offline_state],
  ['click', '#sell_offline', () => enter('offline_mode', '1')],
  ['click', '#sell_online', go_back_online],
]
