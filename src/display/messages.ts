import { parsed } from '../lib/lists.ts'

const sale = [
  ...['subtotal', 'discount', 'coupon_discount', 'qtytotal', 'grand_total', 'agpt', 'aupt'],
  ...['order_pt_get', 'order_pt_use', 'lv_name', 'lv_off', 'mem_name', 'mem_tel', 'mem_email', 'setpayment'],
  ...['now_pt', 'voucher_total', 'view'],
]

/** All that sales screens and customer displays say to each other: each kind with its fields in their order. */
const kinds = {
  connention: ['channelcode'],
  connentionok: ['codeno'],
  /** Older sales screens send the sums as well, since their service keeps only the lines. */
  cartupdate: [...sale, 'price_option_area'],
  /**
   * Comes before the service has the cart: with the codes of all lines, and the markup of the new ones. Older displays ignore
   * it.
   */
  cartlines: [...sale, 'channelcode', 'lines', 'carthtml', 'price_option_area'],
  cleanmsg: [],
  clean_member: [],
  member: [],
  voucher: [],
  success_msg: ['msgtext'],
  /** Older sales screens send this in place of `success_msg`. */
  success: ['msgtext'],
  error: ['msgtext'],
  finish: ['msgtext', 'msgtext2'],
  conn_tel: ['email'],
  gotel: [],
  returnemail: ['maildata'],
  returnrandcode: ['randcode'],
} as const

export type Kind = keyof typeof kinds
export type Message = { type: Kind; [field: string]: unknown }

/** A message as it is read: a field that it lacks is empty. */
export type Heard = { type: Kind } & Record<string, string>

/** Outsiders might publish on the channel, so unknown messages are ignored. */
export function readMessage(content: string): Heard | undefined {
  const message = parsed<Record<string, unknown>>(content)
  if (typeof message?.type !== 'string' || !Object.keys(kinds).includes(message.type)) return undefined
  const type = message.type as Kind
  return { ...Object.fromEntries(kinds[type].map((field) => [field, String(message[field] ?? '')])), type } as Heard
}
