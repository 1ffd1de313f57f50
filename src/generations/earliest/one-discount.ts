import { all } from '../../lib/page/page.ts'
import type { Fields } from '../../lib/service/service.ts'
import { giveLevel } from '../../members/level.ts'
import { addmyidfn as attach } from '../../members/member.ts'
import { pos } from '../../pos.ts'
import { show_discount_html as show } from '../../promotions/discounts.ts'
import { currentSums } from '../../sale/cart-sums.ts'
import { levelRate, sale } from '../../sale/sale.ts'
import { saleWork } from '../../sale/sale-work.ts'
import type { SaleType } from '../../sale/types.ts'

/** The whole cart has one discount, whatever its goods are sold as: all of them count as sold from stock. */
export const get_cart_type_total = (type: SaleType, kind: 'nsp' | '' = ''): number =>
  type === '0' ? currentSums().sold[kind ? 'regular' : 'subtotal'] : 0

/** The cart's discount, as an order tells it. */
export function discountOf({ discount_info_array }: Fields): Fields {
  const { '0': discount } = discount_info_array as Record<string, Fields>
  return { discount_amount: 0, discount_type: '', disval: 0, ...discount }
}

/** The discount is for the whole cart, so it needs no label for its sale type. */
export function show_discount_html(): void {
  show()
  for (const saleType of all('#vip_discount_html .label')) saleType.remove()
}

/** The latest discount counts: that of a member's level takes the place of what staff typed. Not every level has one. */
export const addmyidfn = (value: string): Promise<void> => saleWork.add(attachFirst(value))

async function attachFirst(value: string): Promise<void> {
  const before = sale.member
  await attach(value)
  if (sale.member === before || !levelRate('0')) return
  giveLevel('0')
  pos.updateAmount()
}
