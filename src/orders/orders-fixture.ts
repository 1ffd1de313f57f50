/*
 * Sets up order tests: signs a staff member in to a fresh shop, adds the order and courier markup,
 * and fills `pos` with the real order operations.
 */
import { showFragments, signInToShop, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import * as orders from './index.ts'
import { list } from './list/list.ts'

const elsewhere = [
  ...['change_clang_active', 'star_display', 'set_scan_target', 'forget_change'],
  ...['print_out', 'open_drawer', 'jspm_print', 'get_drawer'],
]

/** Opens the orders of a new test shop. Some staff members (`by`) need a supervisor's code. */
export function openOrders(by?: Parameters<typeof signInToShop>[0]) {
  const { shop, sent, fates } = signInToShop(by)
  showFragments('orders/list/list', 'orders/detail/detail', 'orders/dialogs', 'couriers/couriers')
  Object.assign(pos, orders, silent(...elsewhere))
  // `list` is shared by the whole module, so what an earlier test left there has to go.
  Object.assign(list, { query: undefined, since: '' })
  list.ticked.clear()
  return { shop, sent, fates, requests: (todo: string) => sent.filter((fields) => fields.todo === todo) }
}
