import { type Html, html } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { both } from '../../lib/page/texts.ts'
import type { Fields } from '../../lib/service/service.ts'
import { nameOf, orderStatus } from '../statuses.ts'

/** The words of a button of the search. */
function wordsOn(button: string): Html {
  const { lang = '', lang_en = '' } = el(button).dataset
  return both(lang, lang_en)
}

/** The days as people write them: the service takes some without their zeros. */
const days = ({ start_date, end_date }: Fields): Html[] =>
  [...new Set([start_date, end_date])]
    .filter(Boolean)
    .map((day, at) => html`${at > 0 && ' ~ '}<span class="num">${String(day).replace(/-(?=\d\b)/g, '-0')}</span>`)

/** What each kind of list is called. */
export const names: Record<string, (query: Fields) => Html> = {
  1: () => wordsOn('todaylist'),
  0: () => wordsOn('reloadlist'),
  '-1': () => wordsOn('comfirmlist'),
  88: () => wordsOn('actforpickup'),
  89: ({ ship_tel }) => html`${wordsOn('actforpickup')} ${String(ship_tel)}`,
  90: () => html`${wordsOn('actforpickup')} QRCODE`,
  100: ({ orderid }) => html`${both('訂單履歷', 'Order history')} ${String(orderid)}`,
  '-2': ({ orderid }) => html`${both('訂單號', 'Order')} ${String(orderid)}`,
  200: (query) => {
    const [status, dates] = [nameOf(orderStatus, String(query.order_status)), days(query)]
    return html`${both(...status)} ${dates.length ? dates : both('所有時間範圍', 'All timeframes')}`
  },
}

/** The heading of the list, so that staff don't miss an order that only another list has. */
export const listName = (query: Fields): Html => names[String(query.gettype)]!(query)
