import { index_v10 } from '../../index_v10.ts'
import { show } from '../../lib/page/page.ts'
import { sale } from '../../sale/sale.ts'

/** Hides the level without a member: a tap on it begins a take-away sale, which came with the fifth generation. */
export function show_buyer(): void {
  index_v10.operations.show_buyer()
  show('#lv_name', !!sale.member)
}
