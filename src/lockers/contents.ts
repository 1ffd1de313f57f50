import { listed } from '../lib/lists.ts'
import { amount, cents, dollarRound } from '../lib/money.ts'
import { reasonFromService } from '../lib/page/foreign.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el, setText } from '../lib/page/page.ts'
import { both, type Words } from '../lib/page/texts.ts'
import { runBatch, tellAccount } from '../lib/service/batch.ts'
import { pleaseWait } from '../lib/service/change.ts'
import { type Options, type Reply, service } from '../lib/service/service.ts'
import type { Row } from '../pos.ts'
import { board } from './board.ts'
import { chosen } from './choose.ts'
import type { LockerOrder } from './order.ts'
import { goprnt } from './print.ts'

/** The products and lockers of the ticked orders, and the cost for the merchant. */
interface Contents {
  result: { item_name: string; item_style: string | null; item_qty: number | string }[] | null
  return_ship: { name: string; qty: number | string }[] | null
  store_id: string
  /** The merchant's balance. */
  credit: number | string
  /** The fee for collecting the goods from the merchant. */
  dfee: number | string
  print_mpos?: string
}

/** The merchant pays this many credits for each order in a locker. */
const rate = 10

/** An amount of credits, with decimals only if it has any. */
const credits = (value: unknown): string => {
  const exact = amount(cents(value))
  return Number.isInteger(exact) ? String(exact) : exact.toFixed(2)
}

const totalCredits = (orders: number, dfee: unknown): number => dollarRound(orders * rate + Number(dfee || 0))

/** The merchant whose balance the dialog shows and staff can top up, unless `store_id` is missing. */
export const payer: { store_id?: string | undefined; store_name: string; owes: number } = { store_name: '', owes: 0 }

export function showBalance(credit: number | string): void {
  setText('#store_credit', credits(credit))
  el('store_credit').classList.toggle('short', Number(credit) < payer.owes)
}

const quantity = (name: string, count: number | string, zh: string, en: string) =>
  html`<li><span>${name}</span><b class="num">${count} ${both(zh, en)}</b></li>`

const nameOfMerchant = (id: string): string =>
  board.merchants.find(({ store_id }) => store_id === id)?.store_name ?? `#${id}`

function showContents(orders: readonly LockerOrder[], contents?: Contents): void {
  payer.store_id = contents?.store_id
  payer.store_name = contents ? nameOfMerchant(contents.store_id) : ''
  for (const id of ['add_point', 'prnt_receipt', 'prnt_invoice', 'pickup']) el(id).disabled = !contents
  const { result, return_ship, dfee } = contents ?? {}
  const total = totalCredits(orders.length, dfee)
  payer.owes = total
  const others = new Set(orders.map(({ store_id }) => store_id)).size - 1
  setText('#pickup_total', contents ? `${total} Credits` : '')
  put(
    el('getB_itemlist'),
    html`${listed(result).map((item) => quantity(`${item.item_name} ${item.item_style ?? ''}`, item.item_qty, '件', 'pcs'))}`,
  )
  put(
    el('getB_shiplist'),
    html`${listed(return_ship).map(({ name, qty }) => quantity(name, qty, '單', Number(qty) === 1 ? 'order' : 'orders'))}`,
  )
  put(
    el('getB_paylist'),
    contents
      ? html`<p><span>${payer.store_name} ${both('餘額:', 'balance:')}</span> <strong class="num"><span id="store_credit"></span> Credits</strong></p>
        ${others > 0 && html`<p class="notice">${both(`所選訂單還屬於另外 ${others} 個商家；餘額和充值只屬於以上商家。`, `These orders belong to ${others} more merchants; the balance and the recharge apply to this merchant only.`)}</p>`}
        <p>${both('預約訂單總數:', 'Orders:')} <span class="num">${orders.length}${both('單', '')} × ${rate} Credits = ${orders.length * rate} Credits</span></p>
        <p>${both('預約上門收件:', 'Collection at the door:')} <span class="num">${dfee || 0} Credits</span></p>
        <p class="total">${both('合計:', 'Total:')} <strong class="num">${total} Credits</strong></p>`
      : html``,
  )
  if (contents) showBalance(contents.credit)
}

/** Asks for the contents of some orders. With a type, the answer has a text to print: 1 a receipt, 0 an invoice. */
function ask(orders: readonly LockerOrder[], options: Options, type?: 0 | 1): Promise<Reply<Contents>> {
  const fields = { order_id: orders.map(({ order_id }) => order_id), ...(type !== undefined && { type }) }
  return service.post<Contents>('comfirm_list', { ...fields, ext_pay: board.list?.ext_pay ?? 0 }, options)
}

export async function checkContents(options: Options = { busy: pleaseWait() }): Promise<void> {
  const orders = chosen()
  if (!orders.length) return
  // Remove the last merchant's data first.
  showContents(orders)
  modal.open('comfirm')
  const reply = await ask(orders, options)
  if (reply.ok) showContents(orders, reply as Contents)
  else if (reply.refused) put(el('getB_paylist'), html`<p class="notice">${reasonFromService(reply.reason)}</p>`)
  else modal.close('comfirm')
}

/** Prints a slip for each merchant whose orders are ticked: one for all would charge them to a single merchant. */
async function printSlips(type: 0 | 1): Promise<void> {
  const orders = chosen()
  if (!orders.length) return
  const name: Words = type ? ['收據', 'receipt'] : ['發票', 'invoice']
  const merchants = [...new Set(orders.map(({ store_id }) => store_id))]
  const slips: string[] = []
  const account = await runBatch(merchants, pleaseWait, async (merchant) => {
    const own = orders.filter(({ store_id }) => store_id === merchant)
    const reply = await ask(own, { quiet: true }, type)
    if (reply.ok && reply.print_mpos) slips.push(reply.print_mpos)
    if (reply.ok && merchants.length === 1) showContents(own, reply as Contents)
    return reply
  })
  if (slips.length) goprnt(slips, name)
  if (account?.failed.length) tellAccount(account, nameOfMerchant, name)
}

export const contentsRows: Row[] = [
  ['click', '#comfirm_content', () => checkContents()],
  ['click', '#prnt_receipt', () => printSlips(1)],
  ['click', '#prnt_invoice', () => printSlips(0)],
]
