import { expect, it } from 'vitest'
import { amountDue } from '../../orders/list/order-row.ts'
import type { OrderSummary } from '../../orders/order.ts'
import { readList } from './monthly-orders.ts'

it('collects with several orders what is paid on delivery, all of it, and no bank transfer', () => {
  const open = { payment_status: 'A', checkout_price: '100', total_price: '120' } as OrderSummary
  const listed = [
    { ...open, pay_way: 'dona' },
    { ...open, pay_way: 'tt' },
  ]
  const { vela_order_list } = readList({ vela_order_list: listed }) as { vela_order_list: OrderSummary[] }
  expect(vela_order_list.map(amountDue)).toEqual([
    { way: 'dona', due: 120 },
    { way: 'OK', due: 0 },
  ])
})
