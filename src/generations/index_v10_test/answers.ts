import { listed } from '../../lib/lists.ts'
import type { Reply } from '../../lib/service/service.ts'

/** On this screen, only staff give goods a date of arrival. The parts of a package keep the service's. */
export function readAnswer(answer: object, todo: string): object {
  if (todo === 'get_wholesale_price') {
    for (const product of listed<{ arr_date?: string }>((answer as Reply).vela_product_list)) delete product.arr_date
  }
  return answer
}
