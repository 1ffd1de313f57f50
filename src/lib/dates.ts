/** In milliseconds. */
export const aDay = 24 * 60 * 60 * 1000

/** The day as orders and held carts write it, without leading zeros: 2025-3-7. */
export const plainDay = (date: Date, sign = '-'): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].join(sign)

/** The time without leading zeros: 9:5:3. */
export const plainTime = (date: Date): string => [date.getHours(), date.getMinutes(), date.getSeconds()].join(':')

const padded = (text: string) => text.replace(/\b\d\b/g, '0$&')

/** The day with leading zeros, as date fields have it: 2025-03-07. */
export const fullDay = (date: Date): string => padded(plainDay(date))

/** The time with leading zeros: 09:05:03. */
export const fullTime = (date: Date): string => padded(plainTime(date))

/** The day of a date from the service, as date fields have it. The service may leave out leading zeros, or add a time. */
export const dayOf = (written: unknown): string => padded(String(written ?? '')).slice(0, 10)
