/*
 * Runs stock-takes, from making a sheet to correcting the stock. `counting` checks the staff
 * member and the warehouse, and `step` builds on it for commands that change a sheet, adding
 * checks of its maker and its status. A sheet starts at 0, where counts are saved;
 * `comp_inventory` moves it to 20 if all counts agree or to 11 if not, and `inventory_stock` takes
 * it from 11 to 12. `update_item_qty` stands apart and sets a stock directly.
 */
import { type Answer, type Call, type Commands, command, refusal, refuse, text } from '../command.ts'
import { written } from '../orders/order-book.ts'
import { changeStock, stockRecord } from '../products/catalogue.ts'
import { warehouses } from '../store.ts'
import { addSheet, allSheets, difference, linesFor, refresh, type Sheet, type SheetLine } from './stock-take.ts'

const done: Answer = { status: 300 }

/** A command of the stock-take, which needs the right staff member and warehouse. */
const counting = (needs: string, run: (call: Call) => Answer) =>
  command(`txtToken clang staff_email warehouse_id ${needs}`, (call) => {
    // The token decides who `by` is; the e-mail in the request must only agree with it.
    const { staff_email, warehouse_id } = call.fields
    const known = staff_email === call.by.email && warehouses.some(({ id }) => id === warehouse_id)
    return known ? run(call) : refusal('The staff member or the warehouse is not known.')
  })

/**
 * The warehouse must match too, so a sheet of another warehouse counts as not found.
 */
const found = ({ fields, shop }: Call) =>
  allSheets(shop).find(
    ({ id, warehouse_id }) => id === fields.inventory_order_id && warehouse_id === fields.warehouse_id,
  )

/** A command that changes a sheet: only the staff member who made it may, and only while it has one of these statuses. */
const step = (needs: string, at: Sheet['status'][], run: (sheet: Sheet, call: Call) => Answer | undefined) =>
  counting(`inventory_order_id ${needs}`, (call) => {
    const sheet = found(call)
    if (!sheet) return refuse('沒有此盤點單', 'No such sheet')
    if (sheet.staff_email !== call.by.email)
      return refuse('只有操作員可以更改此盤點單', 'Only its operator may change this sheet')
    if (!at.includes(sheet.status)) return refuse('盤點單的狀態已更改', 'The sheet has moved on')
    // A step that returns nothing has succeeded. Only success renews the date, so a refused step
    // leaves the sheet as it was dated.
    const answer = run(sheet, call) ?? done
    if (answer.status === 300) sheet.up_date = written(new Date())
    return answer
  })

/**
 * The lines stay out of the list, and `item_qty` is the number of lines, not of pieces.
 */
const summary = ({ lines, warehouse_id: _, ...sheet }: Sheet) => ({
  ...sheet,
  id: Number(sheet.id),
  item_qty: Object.keys(lines).length,
  store_id: 1536,
})

const filters = 'item_type product_status category supplier_id'

export const stockTake: Commands = {
  inventory_order_list: counting('staffmail', ({ fields, shop, by }) => {
    const own = allSheets(shop).filter(({ warehouse_id }) => warehouse_id === fields.warehouse_id)
    return { status: 300, inventory_list: own.length ? own.map(summary) : null, getrole_id: by.role_id }
  }),

  add_inventory_order: counting(`${filters} inventory_title_name`, ({ fields, shop, by }) => {
    const warehouse = text(fields.warehouse_id)
    // The lines are worked out once just to see that there are any, so that no empty sheet is
    // added.
    if (!Object.keys(linesFor(shop, warehouse, fields)).length) return refuse('沒有符合條件的商品', 'No product fits')
    addSheet(shop, by.email, warehouse, fields)
    return done
  }),

  inventory_del: step('', [0, 11, 12, 20], (sheet, { shop }) => {
    shop.kept.sheets = allSheets(shop).filter((other) => other !== sheet)
    return undefined
  }),

  inventory_order_detail: counting('inventory_order_id', (call) => {
    const sheet = found(call)
    if (!sheet) return refuse('沒有此盤點單', 'No such sheet')
    // This also updates the kept sheet, but only while it is at status 0.
    refresh(call.shop, sheet)
    return { status: 300, inventory_list: [{ ...summary(sheet), item_list_json: JSON.stringify(sheet.lines) }] }
  }),

  save_inventory: step('item_list_json', [0], (sheet, { fields }) => {
    const sent: Record<string, SheetLine> = JSON.parse(text(fields.item_list_json) || '{}')
    const keys = Object.keys(sheet.lines)
    // An equal number of lines, with every key of the sheet among them, means that both have the
    // same keys.
    if (Object.keys(sent).length !== keys.length || !keys.every((key) => key in sent)) {
      return refusal('The sheet has other lines.')
    }
    // Only the counts are taken over; names and system quantities stay as the shop has them.
    for (const key of keys) sheet.lines[key]!.inventory_qty = sent[key]!.inventory_qty
    return undefined
  }),

  comp_inventory: step('', [0], (sheet, { shop }) => {
    // The stock must be read before the status changes, since `refresh` skips any sheet past 0.
    // From then on `item_qty` stays fixed as the base of the difference.
    refresh(shop, sheet)
    sheet.status = Object.values(sheet.lines).some((line) => difference(line) !== 0) ? 11 : 20
    return undefined
  }),

  /** Goods that were sold since the sheet was completed stay sold: the stock changes by what the count differed. */
  inventory_stock: step('my_id key_array', [11], (sheet, { fields, shop }) => {
    const keys = Array.isArray(fields.key_array) ? fields.key_array.map(text) : []
    const lines = keys.map((key) => sheet.lines[key])
    // All lines are checked before the first change, so a refusal leaves every stock untouched.
    if (!lines.length || lines.some((line) => !line || !Number.isInteger(difference(line)))) {
      return refuse('盤點數量不正確', 'A count is no whole number')
    }
    for (const line of lines as SheetLine[]) {
      const now = Number(stockRecord(shop, line.stock_id)?.item_qty ?? 0)
      // If the sheet was completed at 20 with 17 counted, the difference is -3. With one more sold
      // since, the stock is 19 and becomes 16, not 17.
      changeStock(shop, line.stock_id, { item_qty: String(now + difference(line)) })
      line.status = 2
    }
    // As this step accepts only status 11, the same correction can't be applied twice.
    sheet.status = 12
    return undefined
  }),

  update_item_qty: command('txtToken id style_qty my_id', ({ fields, shop, by }) => {
    const id = text(fields.id)
    if (by.role_id >= 7) return { status: 400 }
    // The quantity is the new stock itself, not a change to it, and may be negative.
    if (!stockRecord(shop, id) || !/^-?\d+$/.test(text(fields.style_qty))) return refusal('That is no stock.')
    changeStock(shop, id, { item_qty: text(fields.style_qty) })
    return done
  }),
}
