import { index_v10 } from '../../index_v10.ts'
import { show } from '../../lib/page/page.ts'
import { sale } from '../../sale/sale.ts'

/** Before the fifth generation there were no take-away sales: without a member, a tap on the level has nothing to change. */
export function show_buyer(): void {
  index_v10.operations.show_buyer()
  show('#lv_name', !!sale.member)
}
