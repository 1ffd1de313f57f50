// @vitest-environment node
import { expect, it } from 'vitest'
import type { Fields } from '../form.ts'
import { stockRecord } from '../products/catalogue.ts'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'

// Sells one piece while the sheet is being counted and another after it is completed, to show that
// neither sale is taken for a counting difference.
it('corrects the stock by what a count differed, whatever was sold meanwhile', () => {
  const shop = new Shop()
  const me = 'cashier@shop.test'
  // Puts the tokens in place directly, so that `answer` accepts 'T' without a `poslogin`.
  shop.kept.signedIn[me] = { getToken: 'T', myToken: 'M' }
  const common = { txtToken: 'T', clang: '', staff_email: me, warehouse_id: '11', my_id: '101' }
  const ask = (todo: string, fields: Fields = {}) => answer(shop, { ...common, todo, ...fields })
  const stock = () => Number(stockRecord(shop, '11011')!.item_qty)
  const sell = () => ask('update_item_qty', { id: '11011', style_qty: String(stock() - 1) })

  const filters = { item_type: '', product_status: '', category: 'c11', supplier_id: '' }
  expect(ask('add_inventory_order', { ...filters, inventory_title_name: 'Tea' }).status).toBe(300)
  // New sheets go to the front, before the samples.
  const inventory_order_id = shop.kept.sheets![0]!.id
  const sheet = { inventory_order_id }
  const before = stock()
  sell()
  // `answer` leaves a list of one entry as a list, so it can be unpacked here.
  const [shown] = ask('inventory_order_detail', sheet).inventory_list as { item_list_json: string }[]
  const lines = JSON.parse(shown!.item_list_json)
  expect(lines['11011'].item_qty).toBe(String(before - 1))
  for (const key in lines) lines[key].inventory_qty = Number(lines[key].item_qty)
  lines['11011'].inventory_qty -= 3

  // An empty record lacks the sheet's lines, so it is refused before any count is stored.
  expect(ask('save_inventory', { ...sheet, item_list_json: '{}' }).status).toBe(999)
  expect(ask('save_inventory', { ...sheet, item_list_json: JSON.stringify(lines) }).status).toBe(300)
  expect(ask('comp_inventory', sheet).status).toBe(300)
  sell()
  expect(ask('inventory_stock', { ...sheet, key_array: ['11011'] }).status).toBe(300)
  // Two pieces were sold and three were missing from the count: 2 + 3 = 5.
  expect(stock()).toBe(before - 5)
  // The sheet is at 12 now, so a repeated correction is refused.
  expect(ask('inventory_stock', { ...sheet, key_array: ['11011'] }).status).toBe(400)
})
