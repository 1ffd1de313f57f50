import { index_v10 } from '../../index_v10.ts'
import { show } from '../../lib/page/page.ts'
import { sale } from '../../sale/sale.ts'

/** Without a member, a tap on the level would begin a take-away sale. Before the fifth generation there were none. */
export function show_buyer(): void {
  index_v10.operations.show_buyer()
  show('#lv_name', !!sale.member)
}
