import type { Answer } from '../command.ts'

/** The shop composes what is to be mailed about an order; older sales screens have it sent. */
export function mails({ print_mpos }: Answer, customer: string): Record<string, Record<string, string>> {
  const orders = Object.keys(print_mpos as object)
  const each = (value: (order: string) => string) => Object.fromEntries(orders.map((order) => [order, value(order)]))
  return {
    mail_to: each(() => 'orders@shop.test'),
    mail_subject: each((order) => `新訂單 New order #${order}`),
    mail_msg: each((order) => `<p>訂單 Order #${order} & <b>100%</b></p>`),
    mail_toc: each(() => customer),
    mail_subjectc: each((order) => `多謝惠顧 Thank you #${order}`),
    mail_msgc: each((order) => `<p>您的訂單 Your order #${order}</p>`),
  }
}
