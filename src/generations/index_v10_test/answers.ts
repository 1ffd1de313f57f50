import { listed } from '../../lib/lists.ts'
import { type Reply, service } from '../../lib/service/service.ts'

const { read } = service

/** Goods get a date of arrival from staff alone, and an order that was paid in the second way is a paid one. */
export function readAnswer(text: string, todo: string): unknown {
  const answer = read(text.replace(/"payment_status":\s*"C1"/g, '"payment_status":"C"'), todo) as Reply | null
  if (todo === 'get_wholesale_price') {
    for (const product of listed<{ arr_date?: string }>(answer?.vela_product_list)) delete product.arr_date
  }
  return answer
}
