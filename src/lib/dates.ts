/** The day as orders and held carts write it, without leading zeros: 2025-3-7. */
export const plainDay = (date: Date, sign = '-'): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].join(sign)

/** The time in the same way: 9:5:3. */
export const plainTime = (date: Date): string => [date.getHours(), date.getMinutes(), date.getSeconds()].join(':')
