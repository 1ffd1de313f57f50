import { textFromService } from '../../lib/page/foreign.ts'

/** Makes plain text of these fields of an order: some services send them as markup. */
export const asText =
  (...names: string[]) =>
  (order: object): object => ({
    ...order,
    ...Object.fromEntries(names.map((name) => [name, textFromService(order[name as keyof object])])),
  })

/** For the services up to the fifth generation. */
export const readOrder = asText('order_date', 'shiptype', 'shipaddress')
