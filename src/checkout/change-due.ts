import { turnTo } from '../cart/newest-line.ts'
import { now_currency_price } from '../lib/money.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { english } from './method-names.ts'

/** The money that a customer gets back: change, or a refund for returned goods. */
export interface Change {
  received: number
  change: number
  /** The methods by which returned goods are paid back; none yet if the customer has paid too much. */
  refundedBy?: readonly string[]
}

/** The change that was promised to the customer. It stays the same if the order is sent again. */
export const changeDue = (): Change => store.get('change_due')

/** Keeps the change, so that it is shown even if the page is reloaded before the order is answered. */
export const promiseChange = (cash: Change): void => store.set('change_due', cash)

/** The customer still waits for the change. The cart shows it until the next product is added. */
export function show_change(cash: Change, opensCart = true): void {
  const { received, change, refundedBy: ways } = cash
  if (change <= 0) return
  promiseChange(cash)
  put(el('change_kind'), ways ? both('退款', 'Refund') : both('找續', 'Change'))
  const from = html`${both('實收', 'Received')} ${now_currency_price(received)}`
  put(el('change_received'), ways?.length ? both(ways.join(' + '), ways.map(english).join(' + ')) : from)
  put(el('change_amount'), now_currency_price(change))
  el('change_due').classList.toggle('refund', !!ways)
  el('change_due').hidden = false
  document.body.classList.add('with-change')
  // On a phone, the cart is a panel that has to be opened.
  if (opensCart) panels.open('pos')
  // After an order without an answer, the cart still has its lines, and may have shown the newest.
  turnTo('change_amount')
}

/** Staff who were counting a stock-take sheet see that again, not the cart. */
export const restore_change = (): void => show_change(changeDue(), !document.body.dataset.panel)

export const forget_change = (): void => {
  store.remove('change_due')
  el('change_due').hidden = true
  document.body.classList.remove('with-change')
}
