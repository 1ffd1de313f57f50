import type { StockRecord } from '../../src/sale/types.ts'
import { text } from '../command.ts'
import type { Fields } from '../form.ts'
import { written } from '../orders/order-book.ts'
import { stock } from '../products/catalogue.ts'
import type { Shop } from '../shop.ts'

export interface SheetLine {
  main_photo: string
  item_id: string
  sub_id: string
  stock_id: string
  item_name: string
  sub_barcode: string
  sub_sku: string
  /** What the system has, and what was counted; an empty text before that. */
  item_qty: string
  inventory_qty: string | number
  /** 2: the stock was corrected. */
  status: number
}

export interface Sheet {
  id: string
  inventory_no: string
  title_name: string
  staff_email: string
  up_date: string
  warehouse_id: string
  /** 0 counting, 11 differs from the stock, 12 corrected, 20 complete. */
  status: 0 | 11 | 12 | 20
  /** Stock id to its line. */
  lines: Record<string, SheetLine>
}

/** Teaware comes from the pottery, all else from the tea factory. */
const supplier = ({ item_category }: StockRecord) => (item_category.includes('"c2"') ? 's2' : 's1')

/**
 * Whether a sheet with these filters lists a product. All products here are public. Those with a stock above 10000 never run out,
 * so staff don't count them.
 */
const fits =
  ({ item_type, product_status, category, supplier_id }: Fields) =>
  (record: StockRecord): boolean =>
    Number(record.item_qty) <= 10000 &&
    (!item_type || String(record.item_type) === item_type) &&
    ['', '1', '-1'].includes(text(product_status)) &&
    (!category || category === '0' || record.item_category.includes(`"${text(category)}"`)) &&
    (!supplier_id || supplier(record) === supplier_id)

const line = (record: StockRecord): SheetLine => ({
  main_photo: record.main_photo,
  item_id: record.item_id,
  sub_id: String(record.sub_id),
  stock_id: record.id,
  item_name: `${record.item_name} ${record.sub_name}`,
  sub_barcode: record.sub_barcode,
  sub_sku: record.sub_sku,
  item_qty: String(record.item_qty),
  inventory_qty: '',
  status: 0,
})

/** The lines that a sheet gets by its filters. */
export const linesFor = (shop: Shop, warehouse: string, filters: Fields): Sheet['lines'] =>
  Object.fromEntries(
    stock(shop, warehouse)
      .filter(fits(filters))
      .map((record) => [record.id, line(record)]),
  )

export function addSheet(shop: Shop, staff_email: string, warehouse_id: string, filters: Fields): Sheet {
  const sheets = allSheets(shop)
  const number = 1 + Math.max(0, ...sheets.map(({ id }) => Number(id) - 700))
  const sheet: Sheet = {
    id: String(700 + number),
    inventory_no: `IN${String(number).padStart(5, '0')}`,
    title_name: text(filters.inventory_title_name),
    staff_email,
    up_date: written(new Date()),
    warehouse_id,
    status: 0,
    lines: linesFor(shop, warehouse_id, filters),
  }
  sheets.unshift(sheet)
  return sheet
}

/** The sheets from before the shop opened: one of each kind. */
function samples(shop: Shop): void {
  const add = (by: string, category: string, title: string, status: Sheet['status'], missing = 0) => {
    const sheet = addSheet(shop, by, '11', { category, inventory_title_name: title })
    sheet.status = status
    if (!status) return
    for (const [at, counted] of Object.values(sheet.lines).entries()) {
      const differs = at < missing
      counted.inventory_qty = Number(counted.item_qty) + (differs ? (at % 2 ? 2 : -1) : 0)
      if (differs && status === 12) counted.status = 2
    }
  }
  add('manager@shop.test', 'c3', '禮盒年結', 20)
  add('manager@shop.test', 'c5', '手信', 12, 2)
  add('second@shop.test', 'c13', '綠茶', 0)
  add('cashier@shop.test', 'c2', '茶具', 11, 3)
}

/** All sheets, the newest first. */
export function allSheets(shop: Shop): Sheet[] {
  if (!shop.kept.sheets) {
    shop.kept.sheets = []
    samples(shop)
  }
  return shop.kept.sheets
}

/** While a sheet is being counted it shows the stock as it is now: goods that were sold meanwhile aren't missing. */
export function refresh(shop: Shop, sheet: Sheet): void {
  if (sheet.status) return
  const now = new Map(stock(shop, sheet.warehouse_id).map(({ id, item_qty }) => [id, String(item_qty)]))
  for (const [id, line] of Object.entries(sheet.lines)) line.item_qty = now.get(id) ?? line.item_qty
}

export const difference = ({ inventory_qty, item_qty }: SheetLine): number => Number(inventory_qty) - Number(item_qty)
