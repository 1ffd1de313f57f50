import { isCovered, isWaiting } from '../lib/page/covers.ts'
import { fillPair } from '../lib/page/fields.ts'
import { put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el, enter } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { plainCode } from '../lib/plain-code.ts'
import { op, pos, type Row } from '../pos.ts'
import { isProductCode } from '../products/items.ts'
import { saleWork } from '../sale/sale-work.ts'
import { isSheetInSight } from '../stocktake/open-sheet.ts'

interface Target {
  /** What staff read under the search bar while codes go here. */
  label: Words
  /** What is done with a code, once it is in the field. */
  take: (code: string) => unknown
  /** It takes one code only: the next one is a product again, unless this one was a coupon that is refused. */
  once?: true
  /** It takes the codes of products. */
  products?: true
  /** Whether it still takes codes though its field is out of sight. */
  stays?: () => boolean
  /** For `member`, the customer display asks for an account meanwhile. It ignores `voucher`. */
  prompt?: 'member' | 'voucher'
}

/** The code only fills the field: staff look at it first, and tap the button beside it themselves. */
const fillOnly = () => {}

/** A card names one member, so there is nothing to search for. */
function takeCard(code: string): void {
  modal.close('member_search_area')
  pos.addmyidfn(code)
}

/** The fields that scanned codes can go to, by their ids. */
export const targets: Record<string, Target> = {
  search_input: { label: ['商品搜尋', 'Product search'], take: op.sell_scanned, products: true },
  searchorderinfo: { label: ['查詢訂單資訊', 'Query order information'], take: op.open_scanned_order },
  inputmyid: { label: ['查詢會員', 'Query members'], take: op.addmyidfn, once: true, prompt: 'member' },
  member_search: { label: ['會員搜尋', 'Member search'], take: takeCard },
  newsku: { label: ['編輯商品條碼', 'Edit product barcode'], take: fillOnly, products: true },
  order_input: { label: ['查詢訂單號碼', 'Search order number'], take: op.find_order },
  order_inputs: { label: ['查詢訂單號碼', 'Search order number'], take: op.find_order },
  order_member_qrcode_input: {
    label: ['搜尋會員QRCODE可取貨訂單', 'Orders to pick up by member code'],
    take: op.on_order_member_qrcode_click,
  },
  inv_id: { label: ['會員購物金核銷', 'Membership voucher verification'], take: fillOnly, prompt: 'voucher' },
  voucher_add_qrcode: { label: ['會員購物金充值', 'Member voucher recharge'], take: fillOnly, prompt: 'voucher' },
  discount_coupon: { label: ['優惠碼', 'Discount code'], take: op.get_coupon, once: true },
  vcode: { label: ['授權驗證碼', 'Authorization code'], take: op.on_vcode_ok_click },
  inventory_search: { label: ['盤點', 'Inventory'], take: op.inventory_search, products: true },
}

export const promptFor = (id: string): Target['prompt'] => targets[id]?.prompt

/** Where codes go if staff have tapped no field for them: onto the stock-take sheet in sight, or else into the cart. */
const usual = (): string => (isSheetInSight() ? 'inventory_search' : 'search_input')

/** Makes a field the one that the next scanned code goes to, marks it, and says so under the search bar. */
export function set_scan_target(wanted: string): void {
  const id = wanted === 'search_input' ? usual() : wanted
  for (const field of all('.select_css')) field.classList.remove('select_css')
  // Both a keypad field and its twin for the device's keyboard: staff may switch to that.
  for (const field of [id, `${id}s`]) document.getElementById(field)?.classList.add('select_css')
  const [zh, en] = (targets[id] ?? targets.search_input!).label
  for (const label of all('.barcode_read_area')) put(label, both(zh, en))
  enter('nowinput', id)
}

/** After a tap on a field the next code goes there, if the field is a scan target, or else to the product search. */
export function on_form_control_input_click(field: HTMLInputElement): void {
  const target = [field.id, field.id.replace(/s$/, '')].find((id) => id in targets)
  pos.set_scan_target(target ?? 'search_input')
  field.classList.add('select_css')
}

/** When the dialog with the scan target is closed, the next code is a product again. */
export function release_scan_target(dialog: HTMLElement): void {
  if (dialog.contains(document.getElementById(el('nowinput').value))) targetInUse()
}

/**
 * Either the keypad field or its twin for the device's keyboard is hidden, so one in sight is enough. An order opened from the
 * list hides the list's search field, which takes the next receipt all the same.
 */
function inSight(id: string): boolean {
  const fields = [id, `${id}s`].flatMap((id) => document.getElementById(id) ?? [])
  const entry = all('.panel.active').find(({ offsetParent }) => offsetParent)?.dataset.entry
  return fields.some((field) => field.offsetParent || (entry && field.closest('.panel')?.id === entry))
}

/** The field that codes go to. If the field that staff have tapped is out of sight, codes go where they usually do. */
function targetInUse(): string {
  const target = el('nowinput').value
  const isChosen =
    !['search_input', 'inventory_search'].includes(target) && (inSight(target) || targets[target]?.stays?.())
  if (isChosen || target === usual()) return target
  pos.set_scan_target(usual())
  return usual()
}

/**
 * Whether a code may be a receipt's. Most barcodes are longer. If a product's code is this short, `handlePosBarcode` still
 * sells it.
 */
const isOrderNumber = (code: string): boolean => /^(CO#\d+|\d{1,11})$/i.test(plainCode(code))

/** Staff who look at orders scan receipts. */
const areOrdersInSight = (): boolean => ['orderlist', 'orderdetail'].some((id) => el(id).offsetParent)

/** Every barcode reader hands its finished codes to this operation. */
export function handlePosBarcode(code: string): void {
  if (!code.trim()) return
  if (modal.isOpen('orderproductModal')) {
    pos.tick_returned(code)
    return
  }
  // The same card again, since the member's lookup got no answer.
  if (saleWork.isPostponed('member') && code === el('inputmyid').value) {
    pos.addmyidfn(code)
    return
  }
  let target = targetInUse()
  if (target === 'search_input' && isOrderNumber(code) && areOrdersInSight()) target = 'searchorderinfo'
  // Staff have tapped another field, but go on scanning products.
  if (!targets[target]!.products && isProductCode(code)) target = usual()
  const { take, once, prompt } = targets[target]!
  // The open dialog or question may be about the order on the screen, so no other order may replace that one now.
  if (target === 'searchorderinfo' && (isCovered() || isWaiting())) {
    const zh = `未開啟訂單 ${code}。請先完成目前的操作，然後再掃描。`
    toast.error(t(zh, `Order ${code} was not opened. Finish this first, then scan it again.`), 4000)
    return
  }
  // While a question or a wait covers the page, staff can't see a field being filled, or who joins the sale there. So the code is
  // treated as a product's.
  if ((prompt || take === fillOnly) && (isWaiting() || el(target).closest('[inert]'))) {
    pos.sell_scanned(code)
    return
  }
  fillPair(target, code)
  if (once) pos.set_scan_target('search_input')
  take(code)
}

export const scanTargetRows: Row[] = [
  ['click', '#voucher_payModal', () => pos.set_scan_target('inv_id')],
  ['click', '#member_search_input', () => pos.set_scan_target('member_search')],
  ['click', '#voucher_buy_Modal', () => pos.set_scan_target('voucher_add_qrcode')],
  ['click', 'input.form-control', op.on_form_control_input_click],
  ['closed', 'dialog', release_scan_target],
  ['opened', 'body', targetInUse],
]
