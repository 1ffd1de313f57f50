import { english } from '../checkout/method-names.ts'
import { cash, cashWithChange, change } from '../checkout/payment.ts'
import { now_currency_price } from '../lib/money.ts'
import { type Html, html } from '../lib/page/html.ts'
import { bilingual } from '../lib/page/texts.ts'

const name = (method: string): Html => bilingual([method, english(method)])

type Part = readonly [method: string, amount: string]

/**
 * The ways in which a sale is paid, with their amounts. The sales screen sends them as they stand in the order's record,
 * such as "現金支付找續[$500] > 找續[$344.0]". A text in another form gives none, and is shown as it is.
 */
const partsOf = (record: string): Part[] =>
  record.split(']').flatMap((part) => {
    const [, method, amount] = /^(?:\+| > )?(.+)\[\$(-?[\d.]+)$/.exec(part) ?? []
    return method && amount ? [[method === cashWithChange ? cash : method, amount] as const] : []
  })

const shown = (parts: Part[]): Html =>
  html`${parts.map(([method, amount]) => html`<span class="paid-by">${name(method)} ${now_currency_price(amount)}</span> `)}`

/** How a sale is paid, as customers read it. */
export function paidBy(record: string): Html {
  const parts = partsOf(record)
  return parts.length ? shown(parts) : html`${record}`
}

/** Money that the customer gets: the change, or a refund. */
function given([method, amount]: Part): Html {
  const refund = Number(amount) < 0 && html`${bilingual(['退款', 'Refund'])} · `
  return html`<span class="change-back"><span>${refund}${name(method)}</span>
    <strong class="num">${now_currency_price(Math.abs(Number(amount)))}</strong></span>`
}

/** The money that the customer gets back, and how the sale was paid. */
export function changeAndPayment(record: string): { text: Html; hasChange: boolean } {
  const parts = partsOf(record)
  const back = parts.filter(([method, amount]) => method === change || Number(amount) < 0)
  const paid = parts.filter((part) => !back.includes(part))
  const how = html`${bilingual(['支付方式', 'Paid by'])}<br>${parts.length ? shown(paid) : record}`
  return { text: html`${back.map(given)}${(paid.length > 0 || !back.length) && how}`, hasChange: back.length > 0 }
}
