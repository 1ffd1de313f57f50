/*
 * Adds up booked takings into sales reports, as data or as printed slips, and corrects single
 * entries. Both report commands pass their fields to `reported`, which picks the takings by
 * period, drawer and staff member, and then group them by payment method. The corrections go
 * through `edit`, which finds a taking by its id and changes it in place in the shop's own list,
 * so the next report shows it. Where the entry belongs to an order, that order is changed along
 * with it.
 */
import { cents } from '../../src/lib/money.ts'
import { type Answer, type Call, type Commands, command, refusal, text } from '../command.ts'
import { findOrder, written } from '../orders/order-book.ts'
import { slips } from '../orders/receipt.ts'
import { drawers, paymentMethods, pictured } from '../store.ts'
import { allTakings, amountText, byMethod, isCash, sum, type Taking } from './takings.ts'

/**
 * Cut to ten characters just as `reported` cuts a taking's time, so that both can be compared as
 * text.
 */
const daysAgo = (days: number): string => written(new Date(Date.now() - days * 86_400_000)).slice(0, 10)

/** The first and the last day of each kind of report. */
const periods: Record<string, (fields: Call['fields']) => [from: unknown, to: unknown]> = {
  '0': () => [daysAgo(0), daysAgo(0)],
  '1': () => [daysAgo(1), daysAgo(1)],
  '7': () => [daysAgo(6), daysAgo(0)],
  '-1': ({ dcstart, dcend }) => [dcstart, dcend],
}

/** What a report covers: a period, or all that isn't handed over yet; of one drawer; of all staff or one of them. */
function reported({ fields, shop }: Call): Taking[] | undefined {
  // An unknown type has no period and ends here; `inventory` has none either, but means the
  // takings without a handover.
  const period = periods[text(fields.gettype)]?.(fields)
  if (!period && fields.gettype !== 'inventory') return undefined
  const isMeant = ({ at, handover }: Taking) => {
    if (!period) return !handover
    const day = written(new Date(at)).slice(0, 10)
    // Both ends count. Days compare as text, so the same first and last day, say 2026-01-02, keeps
    // that one day.
    return day >= text(period[0]) && day <= text(period[1])
  }
  // The filters make a new array, so sorting leaves the shop's own list in the order of booking.
  return allTakings(shop)
    .filter((taking) => taking.drawer_id === fields.drawer_id && isMeant(taking))
    .filter(({ staff }) => fields.getall === '1' || staff === fields.staff_mail)
    .sort((a, b) => a.at.localeCompare(b.at))
}

/** Payment methods without a key here get one that is made from their name. */
const keys: Record<string, string> = {
  ...pictured,
  現金支付找續: 'cash2',
  現金購物禮券: 'voucher',
  購物禮券: 'voucher2',
}
/**
 * The hex of the name's bytes keeps different names apart: 信用卡 has no key above and becomes
 * `ZZZZe4bfa1e794a8e58da1`.
 */
const keyOf = (pay_name: string) => keys[pay_name] ?? `ZZZZ${Buffer.from(pay_name).toString('hex')}`

/**
 * Money moved by hand has no order, so its three order fields hold 0. For order 110001, `oid` is a
 * number and the other two stay text.
 */
const entry = ({ id, at, cents, order_no, remark = '' }: Taking) => ({
  id,
  up_date: written(new Date(at)),
  order_total: amountText(cents),
  oid: Number(order_no ?? 0),
  orderid: order_no ?? 0,
  order_id: order_no ?? 0,
  mpecr_inv_no: null,
  remark,
})

/** Changes one entry, which must be there. */
const edit = (needs: string, change: (taking: Taking, call: Call) => Answer | undefined) =>
  command(`txtToken clang offline_payment_id ${needs}`, (call) => {
    // Checked before the lookup, so these roles get the same reply whether or not the entry
    // exists.
    if ([7, 8].includes(call.by.role_id)) return { status: 400, message: '沒有權限\nNot allowed' }
    const taking = allTakings(call.shop).find(({ id }) => id === call.fields.offline_payment_id)
    // A `change` that returns nothing has worked and is answered with 300; an answer that it
    // returns is passed on instead.
    return taking ? (change(taking, call) ?? { status: 300 }) : { status: 404, message: '沒有此記錄\nNo such entry' }
  })

/**
 * Callers must allow for no order, as with money that was moved by hand.
 */
const orderOf = ({ shop }: Call, { order_no }: Taking) => findOrder(shop, order_no)

const query = 'txtToken gettype dcstart dcend staff_mail getall drawer_id'

export const report: Commands = {
  getreport2: command(query, (call) => {
    const takings = reported(call)
    // An empty list is still a report, with zero totals and `offpay` null; undefined alone means
    // an unknown type.
    if (!takings) return refusal('That is no kind of report.')
    const groups = [...byMethod(takings)].map(([pay_name, list]) => [
      keyOf(pay_name),
      { total: amountText(sum(list)), pay_name, list: list.map(entry) },
    ])
    return {
      status: 200,
      totalprice: amountText(sum(takings)),
      total_offline_payment_list: takings.length,
      total_price_voucher: amountText(sum(takings.filter(({ pay_name }) => pay_name === '現金購物禮券'))),
      offpay: groups.length ? Object.fromEntries(groups) : null,
    }
  }),

  getreport2_print: command(query, (call) => {
    const { gettype, drawer_id } = call.fields
    // The printing command has two more spellings: empty means today and 10 means the typed
    // period. Other types stay as they are.
    const kind = { '': '0', '10': '-1' }[text(gettype)] ?? text(gettype)
    const takings = reported({ ...call, fields: { ...call.fields, gettype: kind } })
    if (!takings) return refusal('That is no kind of report.')
    const drawer = drawers.find(({ id }) => id === drawer_id)
    const [from, to] = periods[kind]?.(call.fields) ?? ['未交班 Not handed over', '']
    // The set drops a repeated day, so a report of one day prints a single date, and the filter
    // drops the empty second part when there is no period.
    const [print_mpos, print_mpos1] = slips(drawer?.shop_id, '銷售報表 Sales report', [
      ['錢箱 Drawer', drawer?.drawer_name ?? ''],
      ['日期 Date', [...new Set([from, to])].filter(Boolean).join(' ~ ')],
      ['店員 Staff', call.fields.getall === '1' ? '所有 All' : text(call.fields.staff_mail)],
      ...[...byMethod(takings)].map(([name, list]): [string, string] => [
        `${name} (${list.length})`,
        `$${amountText(sum(list))}`,
      ]),
      ['總計 Total', `$${amountText(sum(takings))}`],
    ])
    return { status: 200, print_mpos, print_mpos1 }
  }),

  save_offlinepaymtn_date: edit(
    'offlinepaymtn_date offlinepaymtn_date_checkbox offlinepaymtn_comp_date_checkbox',
    (taking, call) => {
      const typed = text(call.fields.offlinepaymtn_date)
      // With the T in place of the space, `2026-01-02 10:00:00` is read as local time.
      const date = /^\d{4}-\d\d-\d\d( \d\d:\d\d(:\d\d)?)?$/.test(typed) ? new Date(typed.replace(' ', 'T')) : undefined
      // The pattern lets a month 13 through; its date has no valid time and is refused here.
      if (!date?.getTime()) return { status: 400, message: '日期不正確\nThat is no date' }
      taking.at = date.toISOString()
      const order = orderOf(call, taking)
      if (order && call.fields.offlinepaymtn_date_checkbox === '1') order.order_date = taking.at
      return undefined
    },
  ),

  save_offline_payment_info: edit('offline_payment_pay_name offline_payment_pay_amount', (taking, call) => {
    const name = text(call.fields.offline_payment_pay_name)
    if (!paymentMethods.includes(name)) return refusal(`Nothing is paid by "${name}".`)
    // The amount can't be changed here. It must match the entry to the cent, or nothing is
    // altered.
    if (cents(call.fields.offline_payment_pay_amount) !== taking.cents) return refusal('The amount is another one.')
    const order = orderOf(call, taking)
    if (order) {
      // An order may name cash by the longer name while its taking has the short one, so the two
      // count as the same method.
      const isMeant = (paid: string) => paid === taking.pay_name || (isCash(paid) && isCash(taking.pay_name))
      const ways = Object.entries(order.fields.pay_array as Record<string, string>)
      // Say an order holds 現金支付 100.10 and 信用卡 50.00, and the cash entry becomes 信用卡. The cash is
      // left out here, and the card then gets 10010 + 5000 cents, written as 150.10.
      const others = Object.fromEntries(ways.filter(([paid]) => !isMeant(paid)))
      // The order may be partly paid by the new method already.
      order.fields.pay_array = { ...others, [name]: amountText(taking.cents + cents(others[name])) }
    }
    // Must come after the order's change, since `isMeant` still compares with the old name.
    taking.pay_name = name
    return undefined
  }),
}
