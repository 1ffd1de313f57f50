/** The system's own names of the sale types. A store may have other names on its receipts and coupons. */
export const saleTypeNames: Record<number | string, readonly [zh: string, en: string]> = {
  0: ['現售', 'On-sale'],
  1: ['預售', 'Pre-sale'],
  2: ['團購', 'Group purchase'],
  3: ['代購', 'Purchasing'],
}
