import { el } from '../lib/page.ts'
import { pos } from '../pos.ts'
import { items } from './items.ts'

/** Products that were scanned while the page started; nothing once it has what it can get. */
let early: string[] | undefined = []

function sell(code: string): void {
  if (early && !items.main.size) early.push(code)
  else pos.searchproduct(code)
}

/** The catalogue is there, or known not to come. */
export function sell_early_scans(): void {
  const codes = early ?? []
  early = undefined
  codes.forEach(sell)
}

/** What becomes of a scanned code, by the field that it belongs to. Without a row here it only fills the field. */
const routes: Record<string, (code: string) => unknown> = {
  search_input: sell,
  inputmyid: (code) => pos.addmyidfn(code),
  discount_coupon: (code) => pos.get_coupon(code),
  inventory_search: (code) => pos.inventory_search(code),
  order_input: (code) => pos.find_order(code),
  searchorderinfo: (code) => pos.find_order(code),
  vcode: () => pos.on_vcode_ok_click(),
  order_member_qrcode_input: () => pos.on_order_member_qrcode_click(),
}

/** Of a keypad field and its twin, the keyboard mode shows one. */
const inSight = (id: string) => [id, `${id}s`].some((id) => document.getElementById(id)?.offsetParent)

/** Every reader hands its finished codes to this operation. */
export function handlePosBarcode(code: string): void {
  if (!code) return
  let target = el('nowinput').value
  if (target !== 'search_input' && !inSight(target)) {
    // Staff have closed what held the field. The next thing they scan is a product.
    target = 'search_input'
    pos.set_scan_target(target)
  }
  el(target).value = code
  el(`${target}s`).value = code
  routes[target]?.(code)
}
