import { isCash } from '../checkout/payment.ts'
import { listed } from '../lib/lists.ts'
import { amount_round, numeric, sumAmounts, tidyNumber } from '../lib/money.ts'
import type { Numeric } from '../sale/types.ts'

/** If `order_id` is 0, staff put money in or took it out without a sale. `total_amount` is the sum of all cash sales. */
type CashEntry = { order_id: Numeric; amount: Numeric; remark: string; total_amount: Numeric }
type NonCashEntry = { order_id: Numeric; amount: Numeric; remark: string; pay_name: string }
type OrderPayment = { pay_name: string; total_amount: Numeric; status: Numeric }

/** The figures of a drawer since its last handover. */
export interface HandoverFigures {
  prev_shift_amount: Numeric
  cash_list: CashEntry[] | null
  offline_payment_list: OrderPayment[] | null
  noncash_list: NonCashEntry[] | null
}

/** Amounts by their labels, as they are sent with the handover. */
type Details = Record<string, Numeric>

/** A row of the sheet: money that went out, came in, or was paid for orders. */
export interface SheetRow {
  kind: 'out' | 'in' | 'order'
  label: string
  amount: Numeric
}

interface Side {
  rows: SheetRow[]
  total: number
  /** Money that staff took out, as a negative amount. */
  out: number
  in: number
  orders: number
  details: Details
  /** In English, but without the sales: only money that staff put in or took out. */
  details_en: Details
}

export interface HandoverSheet {
  before: number
  cash: Side
  noncash: Side
  /** The cash that should be in the drawer. */
  expected: number
}

const isMoved = ({ order_id }: { order_id: Numeric }): boolean => Number(order_id) === 0

const add = (...amounts: Numeric[]): number => sumAmounts(amounts)

function note(details: Details, label: string, value: Numeric): void {
  details[label] = label in details ? add(details[label]!, value) : value
}

const side = (): Side => ({ rows: [], total: 0, out: 0, in: 0, orders: 0, details: {}, details_en: {} })

function move(to: Side, label: string, name: string, shown: Numeric, counted = shown): void {
  const kind = numeric(shown) < 0 ? 'out' : 'in'
  to[kind] = add(to[kind], counted)
  to.total = add(to.total, counted)
  to.rows.push({ kind, label, amount: shown })
  note(to.details, `${kind === 'out' ? '支出' : '存入'}: ${name}`, shown)
  note(to.details_en, `${kind === 'out' ? 'expenses' : 'revenue'}: ${name}`, shown)
}

/** Works out the handover sheet of a drawer: the cash, the other payments, and the cash that should be in it now. */
export function handoverSheet(figures: Partial<HandoverFigures>): HandoverSheet {
  const { prev_shift_amount = 0, cash_list, offline_payment_list, noncash_list } = figures
  const [cash, noncash] = [side(), side()]

  for (const entry of listed<CashEntry>(cash_list)) {
    cash.details.銷售款 = entry.total_amount
    if (isMoved(entry)) move(cash, entry.remark, entry.remark, entry.amount)
    else cash.orders = add(cash.orders, entry.amount)
  }
  cash.rows.push({ kind: 'order', label: '', amount: cash.orders })

  for (const { pay_name, total_amount, status } of listed<OrderPayment>(offline_payment_list)) {
    if (Number(status) !== 0) continue
    if (isCash(pay_name)) {
      cash.total = add(cash.total, total_amount)
      continue
    }
    // The total of payments other than cash has one decimal, like an order. Each row shows the exact amount.
    noncash.orders = add(noncash.orders, amount_round(total_amount))
    noncash.total = add(noncash.total, amount_round(total_amount))
    noncash.rows.push({ kind: 'order', label: pay_name, amount: total_amount })
    note(noncash.details, pay_name, total_amount)
  }
  for (const { remark, pay_name, amount } of listed<NonCashEntry>(noncash_list).filter(isMoved)) {
    move(noncash, `${pay_name}-${remark}`, `${remark}(${pay_name})`, amount, amount_round(amount))
  }

  const before = numeric(prev_shift_amount) || 0
  return { before, cash, noncash, expected: add(cash.total, before) }
}

/** The counted cash less the expected cash; undefined if the count isn't a number. */
export function balance(counted: string, expected: number): number | undefined {
  const amount = tidyNumber(counted)
  return /^\d+(\.\d{1,2})?$/.test(amount) ? add(amount, -expected) : undefined
}
