import { now_currency_price } from '../lib/money.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { english } from './method-names.ts'

/** What a customer gets back: of the cash that was handed over, or for returned goods. */
export interface Change {
  received: number
  change: number
  /** The methods by which returned goods are paid back. */
  refundedBy?: readonly string[]
}

/** What stands in the cart already: an order that is sent again leaves it there. */
export const changeDue = (): Change => store.get('change_due')

/** Should the page go before the order's answer comes, the customer still gets this. */
export const promiseChange = (cash: Change): void => store.set('change_due', cash)

/**
 * The order stands, its payment is gone from the page, and the customer still waits for the change: it stands in the
 * cart until the next product.
 */
export function show_change(cash: Change): void {
  const { received, change, refundedBy: ways } = cash
  if (change <= 0) return
  promiseChange(cash)
  put(el('change_kind'), ways ? both('退款', 'Refund') : both('找續', 'Change'))
  const from = html`${both('實收', 'Received')} ${now_currency_price(received)}`
  put(el('change_received'), ways ? both(ways.join(' + '), ways.map(english).join(' + ')) : from)
  put(el('change_amount'), now_currency_price(change))
  el('change_due').hidden = false
  document.body.classList.add('with-change')
  // On a phone the cart is one more panel.
  panels.open('pos')
}

export const restore_change = (): void => show_change(changeDue())

export const forget_change = (): void => {
  store.remove('change_due')
  el('change_due').hidden = true
  document.body.classList.remove('with-change')
}
