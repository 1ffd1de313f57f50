import { listed } from '../../lib/lists.ts'

/** The ways to pay, by the pictures that older sales screens have of them. */
const pictured: Record<string, string> = {
  cash: '現金支付',
  cash2: '現金支付找續',
  bocpay: '中銀智慧付',
  alipay: '支付寶',
  wechatpay: '微信支付',
  macaupass: '澳門通',
  mpay: 'MPay',
  tfpay: '豐付寶',
  visa: 'VISA',
  master: 'Mastercard',
  unpay: '銀聯信用卡',
  unpaydb: '銀聯扣賬卡',
  unqp: '銀聯雲閃付',
  applepay: 'Applepay',
  gov: '電子消費卷',
  icbcepay: '工銀e支付',
  whcp: '永亨信用卡禮品換購',
  amex: 'AMEX',
  uepay: 'UePay',
  voucher: '現金購物禮券',
  voucher2: '購物禮券',
}

/** By the picture: what was paid in this way, and for which orders. */
type Payments = Record<string, { total: string; list: { order_id: string }[] | null }>

/** Before the sixth generation, a report names each way to pay by its picture alone. Ways that the shop has added have none. */
export const readReport = ({ offpay, ...report }: { offpay?: Payments | null }): object => ({
  ...report,
  offpay: Object.entries(offpay ?? {}).map(([picture, { total, list }]) => ({
    total,
    pay_name: pictured[picture] ?? '其他支付方式',
    list: listed(list).map((entry) => ({ oid: 1, orderid: entry.order_id, ...entry })),
  })),
})
