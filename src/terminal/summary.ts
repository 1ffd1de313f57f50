/*
 * Turns an answer of the terminal into the text of a summary for staff. One table pairs the
 * answer's field names with labels in Chinese and English, and both exports read it: `isSummary`
 * looks for the first field of a row, and `summaryLines` writes the figures of the rows that count
 * something. Fields and labels belong together by position alone.
 */
import type { Said } from './frame.ts'
import { type Line, rule, write } from './results.ts'

/** A row of the summary: the answer's fields for it, its name in both languages, and the names of its figures. */
type Sums = readonly [fields: string, zh: string, en: string, figures: string]

/**
 * The Chinese names stand before the `|` and the English ones after it, with `/` between names.
 * Each side needs one name per field, in the order of the fields, so no name may contain either
 * sign.
 */
const sales = '消費次數/消費總額|Sales/Sales total'
/**
 * `reloads('HKD')` names its count `HKD充值次數` and `Recharges HKD`.
 */
const reloads = (currency = '') =>
  `${currency}充值次數/${currency}充值總額|Recharges ${currency}/Recharge total ${currency}`
const deductions = '扣值筆數/扣值金額|Payments/Paid'
const voids = '撤銷筆數/撤銷金額|Voids/Voided'
const refunds = '退貨筆數/退貨金額|Refunds/Refunded'
const offers = '優惠筆數/優惠金額|Discounts/Discounted'
/**
 * Four names, for the rows with four fields: count, sales, deposits, fees. `kind` goes into the
 * Chinese names only.
 */
const cardsSold = (kind: string) =>
  `${kind}數量/${kind}總額/${kind}按金總額/卡${kind}手續費總額|Cards sold/Card sales/Card deposits/Card fees`

/**
 * `as const` makes this a pair rather than an array of unknown length, so that spreading it fills
 * the two name places of a `Sums`.
 */
const quickPass = ['銀聯閃付卡', 'UnionPay QuickPass'] as const
const pass = ['澳門通卡', 'Macau Pass'] as const
const points = ['澳門通卡積分', 'Macau Pass points'] as const
const barcode = ['條碼', 'Payment code'] as const
const bankCard = ['銀行卡', 'Bank card'] as const
const unionPay = ['雲閃付', 'UnionPay app'] as const

/** The rows of the summary. A row is shown if its first field isn't 0. */
const sums: readonly Sums[] = [
  ['CSNUM CSAMT', ...quickPass, sales],
  ['CRNUM CRAMT', ...quickPass, reloads('MOP')],
  ['CRNUM_HKD CRAMT_HKD', ...quickPass, reloads('HKD')],
  ['CRNUM_RMB CRAMT_RMB', ...quickPass, reloads('RMB')],
  ['CANUM CAAMT CDEPOSIT CSCHAR', ...quickPass, cardsSold('售卡')],
  ['CFNUM CFAMT', ...quickPass, '退貨次數/退貨金額|Refunds/Refunded'],
  ['MSNUM MSAMT', ...pass, sales],
  ['MRNUM MRAMT', ...pass, reloads()],
  ['MANUM MAAMT MDEPOSIT MSCHAR', ...pass, cardsSold('售卡')],
  ['MCSNUM MCSAMT', ...points, sales],
  ['MCRNUM MCRAMT', ...points, reloads()],
  ['BCS_NUM BCS_AMT', ...barcode, '扣值次數/扣值總額|Payments/Paid'],
  ['BCV_NUM BCV_AMT', ...barcode, '撤銷次數/撤銷總額|Voids/Voided'],
  ['BCRF_NUM BCRF_AMT', ...barcode, '撤銷次數/撤銷總額|Voids/Voided'],
  ['MPR_NUM MPR_AMT', '澳門錢包', 'MPay', '充值筆數/充值金額|Recharges/Total'],
  ['BankCard_SaleNum BankCard_SaleAmt', ...bankCard, deductions],
  ['BankCard_UplanDiscNum BankCard_UplanDiscAmt', ...bankCard, offers],
  ['BankCard_VoidNum BankCard_VoidAmt', ...bankCard, voids],
  [
    'BankCard_UplanVoidDiscNum BankCard_UplanVoidDiscAmt',
    ...bankCard,
    '撤銷優惠筆數/撤銷優惠金額|Voided discounts/Total',
  ],
  ['BankCard_RefNum BankCard_RefAmt', ...bankCard, refunds],
  [
    'BankCard_UplanRefDiscNum BankCard_UplanRefDiscAmt',
    ...bankCard,
    '退貨優惠筆數/退貨優惠金額|Refunded discounts/Total',
  ],
  ['OCTOPUS_SaleNum OCTOPUS_SaleAmt', '八達通', 'Octopus', deductions],
  ['UnionPay_SaleNum UnionPay_SaleAmt', ...unionPay, deductions],
  ['UnionPay_UplanDiscNum UnionPay_UplanDiscAmt', ...unionPay, offers],
  ['UnionPay_OtherDiscNum UnionPay_OtherDiscAmt', ...unionPay, '其它優惠筆數/其它優惠金額|Other discounts/Total'],
  ['UnionPay_VoidNum UnionPay_VoidAmt', ...unionPay, voids],
  ['UnionPay_RefNum UnionPay_RefAmt', ...unionPay, refunds],
  ['Coupons_SaleNum Coupons_SaleAmt', '優惠券', 'Coupons', '核銷筆數/核銷金額|Used/Total'],
]

/** Whether an answer is a summary or a settlement: only those have these fields. */
export const isSummary = (said: Said): boolean => sums.some(([fields]) => fields.split(' ')[0]! in said)

/** The text of a summary: all payments since the last settlement. */
export function summaryLines(said: Said): string {
  // A missing count becomes NaN, which isn't above 0, so its row is left out like one with '0'.
  // With CSNUM '2' and CSAMT '50.00', the first row gives two lines: `UnionPay QuickPass: Sales`
  // with 2 and `UnionPay QuickPass: Sales total` with 50.00.
  const counted = sums.flatMap(([names, zh, en, figures]): Line[] => {
    const fields = names.split(' ')
    if (!(Number(said[fields[0]!]) > 0)) return []
    const [chinese, english] = figures.split('|').map((list) => list.split('/'))
    return fields.map((name, at) => [`${zh}->${chinese![at]}`, `${en}: ${english![at]}`, said[name] ?? ''])
  })
  // These lines are there even if nothing was counted; a field that the answer lacks is left
  // blank.
  return write([
    ['終端編號', 'Terminal', said.TERMINALID ?? ''],
    ['商戶編號', 'Merchant', said.MERCHANTID ?? ''],
    ['銀聯批次號', 'Batch', said.BATCHNO ?? ''],
    ['交易日期', 'Date', said.TXNDATE ?? ''],
    ['交易時間', 'Time', said.TXNTIME ?? ''],
    rule,
    ...counted,
  ])
}
