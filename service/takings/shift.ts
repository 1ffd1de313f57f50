/*
 * Books money that staff move by hand, and closes a drawer's shift. Both movement commands end in
 * `move`, which checks the request and books one taking without an order. `get_handover` shows
 * what is open in a drawer, and `handover` checks the counted cash against those same takings. It
 * then stores the handover and marks the takings with its number, so the next shift starts without
 * them and with the cash that was left.
 */
import { cents } from '../../src/lib/money.ts'
import { type Call, type Commands, command, refusal, refuse, text } from '../command.ts'
import { parsed } from '../orders/orders.ts'
import { drawers, paymentMethods, shops } from '../store.ts'
import { amountText, book, byMethod, cash, drawerOf, isCash, lastHandover, openTakings, sum } from './takings.ts'

/** The cents of an amount that staff typed; undefined if it isn't valid. */
const typed = (value: unknown): number | undefined => {
  const amount = text(value).trim()
  // Takes no sign and no zero: `20.1` gives 2010, while `-50` and `0` give undefined. The
  // direction comes from the type of movement instead.
  return /^\d+(\.\d{1,2})?$/.test(amount) && Number(amount) > 0 ? cents(amount) : undefined
}

/**
 * An empty id passes as well, which is what `drawerOf` returns when it finds no drawer.
 */
const isDrawer = (id: unknown) => id === '' || drawers.some((drawer) => drawer.id === id)

/** What a movement of each type does: the fields that tell of it, and whether the money goes out. */
const movements: Record<string, [amount: string, goesOut: boolean, way?: string, remark?: string]> = {
  '0': ['payout_amount', true, 'payout_way', 'payout_remark'],
  '3': ['payin_amount', false, 'payin_way', 'payin_remark'],
  '1': ['pay_out_cash_val', true],
  '2': ['pay_in_cash_val', false],
}

/**
 * Every check comes before `book`, so a refused movement leaves no trace. Types without a `way`
 * field move cash and get a fixed remark.
 */
function move({ fields, shop, by }: Call, drawer_id: string, [amount, goesOut, way, remark]: (typeof movements)['']) {
  const value = typed(fields[amount])
  const pay_name = way ? text(fields[way]) : cash
  const isKnown = fields.staff_mail === by.email && shops.some(({ shop_id }) => shop_id === fields.shop_id)
  if (!isKnown || !isDrawer(drawer_id)) return refusal('The staff member, the shop or its drawer is not known.')
  if (!value) return refusal('That is no amount.')
  if (!paymentMethods.includes(pay_name)) return refusal(`Nothing is paid by "${pay_name}".`)
  const reason = remark ? text(fields[remark]) : goesOut ? '提走現金 Cash taken out' : '存入現金 Cash put in'
  // Concerns the movements with a remark field, since the fixed remarks are never blank.
  if (!reason.trim()) return refuse('請輸入備註', 'A remark is missing')
  // Money that goes out is booked below zero: 20.1 taken out becomes -2010. Without an `order_no`,
  // it is listed among the moved money at the handover.
  book(shop, { drawer_id, staff: by.email, pay_name, cents: goesOut ? -value : value, remark: reason })
  return { status: 200 }
}

export const shift: Commands = {
  payout_record: command(
    'txtToken staff_mail shop_id payout_remark payout_way payout_amount payin_amount payin_remark payin_way pay_out_cash_val pay_in_cash_val drawer_id type',
    (call) => {
      const movement = movements[text(call.fields.type)]
      return movement ? move(call, text(call.fields.drawer_id), movement) : refusal('That is no type of movement.')
    },
  ),

  /** Money that was taken out for an expense, and is put back. */
  pay_return_record: command('txtToken staff_mail shop_id payout_remark payout_way payout_amount', (call) =>
    move(call, drawerOf(call.shop, call.by.email, call.fields.shop_id), [
      'payout_amount',
      false,
      'payout_way',
      'payout_remark',
    ]),
  ),

  get_handover: command('txtToken start_date drawer_id', ({ fields: { drawer_id }, shop }) => {
    if (!isDrawer(drawer_id)) return refuse('沒有此錢箱', 'No such drawer')
    const open = openTakings(shop, drawer_id)
    // Money moved by hand appears in the lists below, but counts neither in `total_amount` nor in
    // the totals by method.
    const [ordered, moved] = [open.filter(({ order_no }) => order_no), open.filter(({ order_no }) => !order_no)]
    const total_amount = amountText(sum(ordered.filter(({ pay_name }) => isCash(pay_name))))
    // Moved money comes first, then that of orders. Each row repeats the same `total_amount`, the
    // cash of orders, even in the list without cash.
    const list = (inCash: boolean) =>
      [...moved, ...ordered]
        .filter(({ pay_name }) => isCash(pay_name) === inCash)
        .map(({ order_no = 0, cents, remark = '', pay_name }) => ({
          order_id: Number(order_no),
          amount: amountText(cents),
          remark,
          pay_name,
          total_amount,
        }))
    const methods = [...byMethod(ordered)]
    return {
      status: 300,
      prev_shift_amount: amountText(lastHandover(shop, drawer_id)?.left ?? 0),
      cash_list: list(true),
      noncash_list: list(false),
      offline_payment_list: methods.length
        ? methods.map(([pay_name, takings]) => ({ pay_name, total_amount: amountText(sum(takings)), status: 0 }))
        : null,
    }
  }),

  handover: command(
    'txtToken drawer_id staffmail detail_json_cash detail_json_noncash detail_json_cash_en detail_json_noncash_en handover_balance_reason handover_balance remark handover_pay_val',
    ({ fields, shop, by }) => {
      const drawer_id = text(fields.drawer_id)
      if (fields.staffmail !== by.email || !isDrawer(drawer_id))
        return refusal('The staff member or drawer is not known.')
      for (const name of ['cash', 'noncash', 'cash_en', 'noncash_en']) parsed(fields[`detail_json_${name}`])
      const open = openTakings(shop, drawer_id)
      // Unlike `total_amount`, this includes cash moved by hand. With 500.00 left before, 100.10
      // from an order, 20.10 taken out and 50.00 put in, it is 63000 cents.
      const expected = sum(open.filter(({ pay_name }) => isCash(pay_name))) + (lastHandover(shop, drawer_id)?.left ?? 0)
      const counted = text(fields.handover_pay_val).trim()
      // Zero is allowed here, unlike in `typed`, because a drawer may be left empty.
      if (!/^\d+(\.\d{1,2})?$/.test(counted)) return refusal('The cash was not counted.')
      const balance = cents(fields.handover_balance)
      // The sent balance is counted minus expected: 62900 - 63000 is -100, sent as -1. If money
      // was booked after the figures were fetched, the two no longer agree and nothing is handed
      // over.
      if (cents(counted) - expected !== balance) {
        return refuse(
          '此錢箱的帳目剛有變動，請核對後再交班',
          'The drawer has just moved. Check its figures and hand over again',
        )
      }
      const reason = text(fields.handover_balance_reason)
      // A drawer that is exactly right needs no reason.
      if (balance && !reason) return refuse('請輸入誤差原因', 'The difference has no reason')
      const { handovers } = shop.kept
      const at = new Date().toISOString()
      // What was counted, not what was expected, is left for the next shift, so a difference isn't
      // carried on.
      handovers.push({ at, drawer_id, staff: by.email, left: cents(counted), reason, remark: text(fields.remark) })
      // The length after the push numbers the handover from 1, across all drawers. It can't be 0,
      // which `openTakings` would read as still open. The takings are the shop's own objects, so
      // the mark stays.
      for (const taking of open) taking.handover = handovers.length
      return { status: 300 }
    },
  ),
}
