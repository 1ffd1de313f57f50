import { english } from '../checkout/method-names.ts'
import { cash, cashWithChange, change } from '../checkout/payment.ts'
import { now_currency_price } from '../lib/money.ts'
import { type Html, html } from '../lib/page/html.ts'
import { bilingual } from '../lib/page/texts.ts'

const name = (method: string): Html => bilingual([method, english(method)])

type Part = readonly [method: string, amount: string]

/**
 * The ways in which a sale is paid, with their amounts. The sales screen sends them as they stand in the order's record,
 * such as "現金支付找續[$500] > 找續[$344.0]". A text in another form gives none.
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

/** The change that the customer gets, and how the sale was paid. */
export function changeAndPayment(record: string): { text: Html; hasChange: boolean } {
  const parts = partsOf(record)
  const back = parts.filter(([method]) => method === change)
  const paid = parts.length ? shown(parts.filter((part) => !back.includes(part))) : html`${record}`
  const text = html`${back.map(
    ([method, amount]) =>
      html`<span class="change-back">${name(method)}<strong class="num">${now_currency_price(amount)}</strong></span>`,
  )}${bilingual(['支付方式', 'Paid by'])}<br>${paid}`
  return { text, hasChange: back.length > 0 }
}
