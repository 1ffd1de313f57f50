import { methodName } from '../checkout/method-names.ts'
import { planText } from '../devices/receipts.ts'
import { amount, cents, now_currency_price, numeric } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { renewing } from '../lib/page/moved.ts'
import { notLoaded } from '../lib/page/not-loaded.ts'
import { el, keepFocus, setText, show } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { both, t } from '../lib/page/texts.ts'
import { explain } from '../lib/service/explain.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'
import { networkIsLost } from '../shell/network.ts'
import { drawerName, ownDrawer } from './drawer.ts'
import { type Report, reportView } from './report-view.ts'

/**
 * The time of a report: 0 today, 1 yesterday, 7 the last seven days, "inventory" since the last handover, -1 chosen
 * days.
 */
type Kind = 0 | 1 | 7 | 'inventory' | -1

interface Query {
  gettype: Kind
  dcstart: string | 0
  dcend: string | 0
  staff_mail: string
  getall: 0 | 1
  drawer_id: string
}

const labels: Record<Kind, (query: Query) => Html> = {
  0: () => both('今天', 'Today'),
  1: () => both('昨天', 'Yesterday'),
  7: () => both('最近七天', 'Last seven days'),
  inventory: () => both('未交班', 'Not handed over'),
  [-1]: ({ dcstart, dcend }) => html`${dcstart} ~ ${dcend}`,
}

/** The staff member of a report: "0" everybody, "1" the signed-in account, otherwise an email address. */
export const staffFilter = (choice: string, me: string): Pick<Query, 'staff_mail' | 'getall'> => ({
  staff_mail: ['0', '1'].includes(choice) ? me : choice,
  getall: choice === '0' ? 1 : 0,
})

/** The chosen staff member. If that person no longer works here, the first choice. */
function chosenStaff(wanted?: string): string {
  const choice = el<HTMLSelectElement>('staff_id')
  if (wanted !== undefined) choice.value = wanted
  if (choice.options && choice.selectedIndex < 0) choice.selectedIndex = 0
  return choice.value
}

/** The last request, so that it can be repeated. */
let last: { period: [Kind, string | 0, string | 0]; staff: string } = { period: [0, 0, 0], staff: '0' }
/** The request for the report on the screen, which is needed to print it. */
let shown: Query | undefined
/** A report was asked for, and isn't here yet. */
let isOnItsWay = false
/** The last answer was lost, so the report has to be loaded once the network is back. */
let isLost = false

const loading = () => t('讀取中...', 'Loading ...')

export async function getreport(
  gettype: Kind = 0,
  dcstart: string | 0 = 0,
  dcend: string | 0 = 0,
  busy: string | true = loading(),
): Promise<void> {
  const staff = chosenStaff()
  last = { period: [gettype, dcstart, dcend], staff }
  isOnItsWay = true
  const drawer_id = await ownDrawer()
  const query: Query = { gettype, dcstart, dcend, ...staffFilter(staff, store.get('my_email')), drawer_id }
  const scope = [drawerName(), el<HTMLSelectElement>('staff_id').selectedOptions?.[0]?.text].filter(Boolean)
  const answer = service.post<Report>('getreport2', { ...query }, { busy, quiet: true, latest: true })
  const reply = await renewing('report_summary', renewing('report_pay_list', answer))
  if (reply.over) return
  isOnItsWay = false
  isLost = !!reply.lost
  shown = query
  put(el('report_type'), labels[gettype](query))
  setText('#report_scope', scope.join(' · '))
  keepFocus(() => drawReport(reply))
}

/** The oldest services send the total as a finished text, not as a number. */
const shownTotal = (total?: Numeric) => (Number.isNaN(numeric(total)) ? html`${total}` : now_currency_price(total))

function drawReport(report: Reply<Report>): void {
  const { ok, totalprice, total_price_voucher, total_offline_payment_list } = report
  const mayEdit = !['7', '8'].includes(store.get('role_id'))
  put(el('report_totalprice'), ok ? shownTotal(totalprice) : html`-`)
  setText('#report_totalqty', ok ? `(${total_offline_payment_list ?? 0})` : '')
  show('#report_without_credit', cents(total_price_voucher) > 0)
  const withoutCredit = amount(cents(totalprice) - cents(total_price_voucher))
  put(el('report_without_credit_total'), now_currency_price(withoutCredit))
  const none = Number(total_offline_payment_list)
    ? both('收支相抵，每種付款方式的總額都是 0', 'Takings and refunds cancel out for every method')
    : both('未有記錄', 'There are no entries')
  const groups = reportView(report, mayEdit, methodName)
  const rest = ok ? html`<li class="soft">${none}</li>` : html`<li>${notLoaded(report)}</li>`
  put(el('report_pay_list'), groups.markup ? groups : rest)
}

/** Staff first choose the days of the report. The sales screens up to the ninth begin with today's. */
export const on_reportlist_click = (): void => modal.toggle('r_ol_setting')

/** Loads the last report again. Staff can go on meanwhile. */
export function repeat_report(): Promise<void> {
  chosenStaff(last.staff)
  return getreport(...last.period, true)
}

/** Shows an expense that was just paid back. */
export const show_paid_back = (): Promise<void> => pos.repeat_report()

const choose = (kind: Kind) => () => {
  modal.close('r_ol_setting')
  return getreport(kind)
}

function on_searchdate2_click(): Promise<void> | void {
  const [start, end] = [el('setdate2').value, el('setdate3').value]
  if (!start) return dialog.alert(t('請選取開始日期!', 'Please select a start date!'))
  if (!end) return dialog.alert(t('請選取結束日期!', 'Please select an end date!'))
  modal.close('r_ol_setting')
  return getreport(-1, start, end)
}

/** Prints the report on the screen. If there is none yet, prints today's. */
async function print_report(): Promise<void> {
  // The service prints the present figures of the drawer chosen now, so the screen has to show the same.
  if (shown) await pos.repeat_report()
  const now = { ...staffFilter(chosenStaff(), store.get('my_email')), drawer_id: el('drawer_id').value }
  const { gettype, dcstart, dcend, ...whose } = shown ?? { gettype: '', dcstart: '', dcend: '', ...now }
  const isRange = gettype === -1
  const reply: Reply<{ print_mpos: string; print_mpos1: string }> = await service.post(
    'getreport2_print',
    {
      gettype: isRange ? 10 : gettype,
      dcstart: isRange ? dcstart : '',
      dcend: isRange ? dcend : '',
      ...whose,
    },
    { busy: loading() },
  )
  const { print_mpos, print_mpos1 } = reply
  if (reply.ok) pos.print_out(planText((road) => (['network', 'star'].includes(road) ? print_mpos : print_mpos1)))
  else explain(reply)
}

export const reportRows: Row[] = [
  ['click', '#reportlist', op.on_reportlist_click],
  // Not while staff choose other days: they are about to load another report.
  ['opened', '#reportarea', () => shown && !isOnItsWay && !modal.isOpen('r_ol_setting') && pos.repeat_report()],
  // The report wasn't loaded while staff chose its days, and they may have chosen another shop or drawer in the settings.
  [
    'closed',
    '#r_ol_setting, #settingModal',
    () => shown && !isOnItsWay && panels.isOpen('reportarea') && pos.repeat_report(),
  ],
  ['click', '#report_pay_list .again', op.repeat_report],
  ['network', 'body', () => isLost && !networkIsLost() && pos.repeat_report()],
  ['click', '#r_todaylist', choose(0)],
  ['click', '#r_yestlist', choose(1)],
  ['click', '#r_7dayslist', choose(7)],
  ['click', '#inventory_report', choose('inventory')],
  ['click', '#searchdate2', on_searchdate2_click],
  ['click', '#print_report', print_report],
]
