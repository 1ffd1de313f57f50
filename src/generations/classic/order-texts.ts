import { textFromService } from '../../lib/page/foreign.ts'

/** Reads an order, of which some services write these texts as markup. */
export const asText =
  (...names: string[]) =>
  (order: object): object => ({
    ...order,
    ...Object.fromEntries(names.map((name) => [name, textFromService(order[name as keyof object])])),
  })

/** For the services up to the fifth generation. */
export const readOrder = asText('order_date', 'shiptype', 'shipaddress')
