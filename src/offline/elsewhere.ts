import { isOn, listed, parsed } from '../lib/lists.ts'
import { html, put } from '../lib/page/html.ts'
import { el, show } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { screen, store } from '../lib/store/store.ts'
import type { OfflineOrder } from './order.ts'

/** How many of this merchant's sales wait on another sales screen. A sign-out on that screen stores them under another key. */
function waitingOn(mark: string): number {
  const id = store.get('store_id')
  const kept = (name: string) => localStorage.getItem(mark + name)
  const aside = parsed<{ order_data?: string }>(kept(`unsettled_${id}`))?.order_data
  const lists = [aside, kept('store_id') === id && kept('order_data')]
  return lists.flatMap((list) => listed<OfflineOrder>(list)).filter((order) => !isOn(order.offline_status)).length
}

/**
 * Tells staff about sales that wait on another screen of this device. Each screen uploads only its own, so they would
 * be forgotten.
 */
export function show_waiting_elsewhere(): void {
  const marks = new Set(Object.keys(localStorage).map((name) => /^x?index_\w+:/.exec(name)?.[0] ?? ''))
  marks.delete(screen.mark)
  const others = [...marks].map((mark) => [mark, waitingOn(mark)] as const).filter(([, count]) => count)
  const page = (mark: string) => `${(mark.slice(0, -1) || 'index').replace('index', 'login')}.html`
  const places = others.map(([mark, count]) => html` <a href="${page(mark)}">${page(mark)}</a> (${count})`)
  const [zh, en] = [
    '其他銷售畫面有離線訂單未上傳，請在該畫面登入並上傳：',
    'Offline orders wait on another sales screen. Log in there and upload them:',
  ]
  put(el('waiting_elsewhere_text'), html`${both(zh, en)}${places}`)
  show('#waiting_elsewhere', others.length > 0)
}
