import { type Html, html } from './page/html.ts'

const grouped = /^-?\d{1,3}(,\d{3})+(\.\d+)?$/

/** A number as the service writes it: 1234.5, '1234.5' or '1,234.50'. */
export const numeric = (value: unknown): number =>
  Number(typeof value === 'string' && grouped.test(value) ? value.replace(/,/g, '') : value)

/** A typed number as the service takes it: "5." is 5, and ".5" is 0.5. */
export const tidyNumber = (text: string): string => text.trim().replace(/\.$/, '').replace(/^\./, '0.')

/** An amount in whole units of 1/`parts`, without the rounding errors of doubles: 30.299999999999997 is 303 tenths. */
const count = (amount: unknown, parts: number): number => {
  const value = numeric(amount)
  if (!Number.isFinite(value)) return 0
  const units = Math.abs(value) * parts
  // Most amounts are whole already. To write each one as a text first would make a long cart slow.
  const whole = Number.isInteger(units) ? units : Math.round(Number(units.toPrecision(14)))
  return Math.sign(value) * whole
}

/** The system's rounding of line amounts: to the nearest tenth, halves away from zero. Texts that hold no number give 0. */
export const amount_round = (amount: unknown): number => count(amount, 10) / 10

/** To the nearest whole dollar, halves away from zero. */
export const dollarRound = (amount: unknown): number => count(amount, 1)

/**
 * An amount in whole cents. Calculate in cents, and turn the result back with `amount`: so 33.30 less 10 % is 29.97,
 * not 29.970000000000002.
 */
export const cents = (amount: unknown): number => count(amount, 100)

export const amount = (cents: number): number => Math.round(cents) / 100

export const sumCents = (amounts: readonly unknown[]): number =>
  amounts.reduce<number>((sum, one) => sum + cents(one), 0)

export const sumAmounts = (amounts: readonly unknown[]): number => amount(sumCents(amounts))

/** An amount as every screen shows it: "$", thousands separators, two decimals. The price may have separators already. */
export function now_currency_price(price: unknown, type: unknown = 0): Html {
  const value = Number(String(price ?? '').replace(/,/g, '')) || 0
  const digits = value.toFixed(2).replace(/\B(?=(\d{3})+\.)/g, ',')
  return html`<span class="${String(type) === '1' ? 'currencySymbol_cart' : 'currencySymbol'}"><c style="font-size: 12px">$ </c></span> ${digits}`
}

/** An amount whose thousands are set apart by style alone: the element's text stays a plain number, "1234.50". */
export const plainAmount = (price: unknown): Html =>
  html`${Number(price)
    .toFixed(2)
    .split(/\B(?=(?:\d{3})+\.)/)
    .map((digits) => html`<span class="thousands">${digits}</span>`)}`
