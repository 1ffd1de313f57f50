import { english } from '../checkout/method-names.ts'
import { now_currency_price } from '../lib/money.ts'
import { type Html, html } from '../lib/page/html.ts'
import { bilingual, type Words } from '../lib/page/texts.ts'

const names = (method: string): Words => [method, method === '找續' ? 'Change' : english(method)]

/**
 * How a sale is paid, as customers read it. The sales screen sends what stands in the order's record, such as
 * "現金支付找續[$500] > 找續[$344.0]". What reads otherwise is shown as it is.
 */
export function paidBy(record: string): Html {
  const parts = record.split(']').map((part) => /^(?:\+| > )?(.+)\[\$(-?[\d.]+)$/.exec(part))
  if (!parts[0]) return html`${record}`
  return html`${parts.map(
    (part) => part && html`<span class="paid-by">${bilingual(names(part[1]!))} ${now_currency_price(part[2])}</span> `,
  )}`
}
