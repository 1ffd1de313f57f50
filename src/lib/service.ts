import { settings } from '../settings.ts'
import { dialog } from './dialog.ts'
import { page } from './page.ts'
import { type Key, store } from './store.ts'
import { t } from './texts.ts'

/**
 * The fields that a command's request holds besides its own, and their order where it isn't the usual one.
 * `…` stands for the command's own fields.
 */
const requests: Record<string, string> = {
  checktoken: 'myToken todo',
  poslogout: 'myToken todo …',
  poslogin: 'txtUName txtUPass todo …',
  goEasyOTP: 'todo …',
  search_product2: 'todo txtToken warehouse_id myToken',
  get_wholesale_price: 'todo item_id qty stock_id chk_package_item warehouse_id txtToken …',
  check_stock: 'txtToken todo …',
  pos_cart: 'todo carthtml txtToken …',
  nqrc_myid: 'txtToken todo …',
  member_search: 'txtToken todo …',
  pt_auto_save_add: 'todo getToken txtToken …',
  get_coupon: 'coupon_code coupon_code_value token todo txtToken',
  get_coupon_list: 'todo getToken clang user_id txtToken',
  get_coupon_info: 'todo now_domain getToken clang coupon_id txtToken',
  save_coupon_info: 'todo now_domain getToken clang coupon_id order_type txtToken',
  get_drawer: 'getToken txtToken todo …',
  get_wholesale: 'getToken txtToken todo …',
  add_store_discount_product: 'getToken todo …',
  get_discount_product: 'getToken todo …',
  search_qrcode_v2: 'txtToken todo …',
  use_voucher_tel: 'txtToken todo …',
  checkout_voucher_v2: 'txtToken todo …',
  search_voucher_tel: 'txtToken todo …',
  check_voucher_user_qrcode: 'txtToken todo …',
  check_voucher_user_tel: 'txtToken todo …',
  add_voucher_user_qrcode: 'txtToken todo …',
  add_voucher_user_tel: 'txtToken todo …',
  use_macaupass_ecr: 'txtToken todo …',
  conn_tel: 'todo mem_id txtToken',
  chkuserfn: 'todo mem_id txtToken randcode',
}
const usual = 'todo txtToken …'

/** Where the stored tokens travel. */
const tokens: Record<string, Key> = { txtToken: 'getToken', getToken: 'getToken', myToken: 'myToken' }

export type Fields = Record<string, unknown>

/** The whole request of a command: its own fields, its name and the tokens it carries, in its order. */
export function request(todo: string, own: Fields = {}): Fields {
  const fields: Fields = {}
  for (const name of (requests[todo] ?? usual).split(' ')) {
    if (name === 'todo') fields.todo = todo
    else if (name in tokens) fields[name] = store.get(tokens[name] as 'getToken')
    else if (name !== '…') fields[name] = own[name]
    else for (const rest in own) if (!(rest in fields)) fields[rest] = own[rest]
  }
  return fields
}

/** Form encoding with nested fields: `cart_list[A-1][item_qty]=2`. An empty record leaves no field, a missing value an empty one. */
export function encode(fields: Fields): URLSearchParams {
  const form = new URLSearchParams()
  const add = (name: string, value: unknown): void => {
    if (value === null || typeof value !== 'object') form.append(name, String(value ?? ''))
    else
      for (const [member, inner] of Object.entries(value)) {
        const plain = Array.isArray(value) && (inner === null || typeof inner !== 'object')
        add(`${name}[${plain ? '' : member}]`, inner)
      }
  }
  for (const [name, value] of Object.entries(fields)) add(name, value)
  return form
}

/**
 * A reply's outcome. Status 0: there is nothing to act on, and the user has been told why.
 * `lost`: no answer came, so nobody knows whether the service did the work.
 */
export type Reply<Own = Record<string, unknown>> = Partial<Own> & {
  status: number
  message?: string
  msg?: string
  lost?: true
}

export interface Options {
  /** Shown until the answer is there: the title of a preloader, or `true` for the small indicator. */
  busy?: string | true
  /** Nobody is told when no answer comes: the caller does it, or it doesn't matter. */
  quiet?: boolean
  /** Only the newest request of this command counts: an overtaken reply gives status 0. */
  latest?: boolean
}

const newest = new Map<string, number>()

/** Which requests of `todo` are still the newest when their answer comes. */
function place(todo: string): () => boolean {
  const mine = (newest.get(todo) ?? 0) + 1
  newest.set(todo, mine)
  return () => newest.get(todo) === mine
}

/** Ids are texts here, as keys and attributes are; the service may write them as numbers. */
const parse = (reply: string) => JSON.parse(reply.replace(/"((?:\w+_)?id)":\s*(\d+)/g, '"$1":"$2"'))

let sent = 0
/** Status to the last request that had been sent when the user was told of it. */
const told = new Map<number, number>()

/** One tap may send several requests that all fail alike: it is told once. */
function failed(status: number, request: number): void {
  if (request <= (told.get(status) ?? 0)) return
  told.set(status, sent)
  dialog.alert(
    status
      ? t(
          `服務未能處理請求，請再試一次。（狀態 ${status}）`,
          `The service could not handle the request. Please try again. (Status ${status})`,
        )
      : t(
          '未能連接服務，請檢查網絡後再試。（狀態 0）',
          'The service cannot be reached. Please check the network and try again. (Status 0)',
        ),
  )
}

export const service = {
  /** What happens when this staff login was replaced by one on another device. */
  replaced: (): void => {},

  /** Sends a command. It never rejects: see `Reply`. */
  async post<Own = Record<string, unknown>>(
    todo: string,
    own: Fields = {},
    options: Options = {},
  ): Promise<Reply<Own>> {
    const isNewest = place(todo)
    const number = ++sent
    const { busy, quiet, latest } = options
    if (busy === true) dialog.showIndicator()
    else if (busy) dialog.showPreloader(busy)

    let status = 0
    let reply: Reply<Own> | undefined
    try {
      const answer = await fetch(settings.apiurl, { method: 'POST', body: encode(request(todo, own)) })
      status = answer.status
      const parsed = answer.ok ? parse(await answer.text()) : undefined
      if (parsed && typeof parsed === 'object') reply = { ...parsed, status: Number(parsed.status) || -1 }
    } catch (error) {
      // An answer that breaks off is none.
      if (!(error instanceof SyntaxError)) status = 0
    }
    if (busy === true) dialog.hideIndicator()
    else if (busy) dialog.hidePreloader()

    const nothing = { status: 0 } as Reply<Own>
    if (latest && !isNewest()) return nothing
    if (!reply) {
      if (!quiet && !page.leaving) failed(status, number)
      return { ...nothing, lost: true }
    }
    if (reply.status === 100) {
      service.replaced()
      return nothing
    }
    return reply
  },
}
