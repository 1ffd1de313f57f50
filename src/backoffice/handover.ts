import { heldCarts } from '../cart/held-cart.ts'
import { cartIsPaidInto, openCharges } from '../charges/ledger.ts'
import { methodName } from '../checkout/method-names.ts'
import { now_currency_price, numeric, tidyNumber } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { emptyFields } from '../lib/page/fields.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { change } from '../lib/service/change.ts'
import { mention } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { waitingOrders } from '../offline/queue.ts'
import type { Row } from '../pos.ts'
import { drawerName, ownDrawer } from './drawer.ts'
import { balance, type HandoverFigures, type HandoverSheet, handoverSheet, type SheetRow } from './handover-sheet.ts'

type DrawerSheet = HandoverSheet & { drawer_id: string }

let sheet: DrawerSheet | undefined

const kinds: Record<'out' | 'in', Words> = { out: ['(支出)', '(expenses)'], in: ['(收入)', '(revenue)'] }

function nameOf({ kind, label }: SheetRow): Html {
  if (kind !== 'order') return html`${both(...kinds[kind])} ${label}`
  return label ? methodName(label) : both('訂單', 'Orders')
}

function table(rows: readonly SheetRow[], total: number): Html {
  const row = (one: SheetRow) => html`<tr><td>${nameOf(one)}</td><td>${now_currency_price(one.amount)}</td></tr>`
  return html`${rows.map(row)}<tr class="total"><td>${both('總計', 'Total')}</td><td>${now_currency_price(total)}</td></tr>`
}

function draw({ before, cash, noncash, expected }: HandoverSheet): void {
  put(el('prev_shift_amount'), now_currency_price(before))
  put(el('handover_cash_rows'), table(cash.rows, cash.total))
  put(el('handover_noncash_rows'), table(noncash.rows, noncash.total))
  const boxes = {
    handover_amount_pay_cash: cash.out + cash.in + cash.orders,
    handover_amount_withdraw: cash.out,
    handover_amount_save: cash.in,
    handover_amount_order: cash.orders,
    handover_amount_pay_noncash: noncash.out + noncash.in,
    handover_amount_order_noncash: noncash.orders,
  }
  for (const [id, amount] of Object.entries(boxes)) setText(`#${id}`, amount.toFixed(2))
  const moved = ({ out, in: into }: HandoverSheet['cash']) =>
    both(`*支出: ${out} | 收入: ${into}`, `*Expenditure: ${out} | Revenue: ${into}`)
  put(el('cash_text'), moved(cash))
  put(el('noncash_text'), moved(noncash))
  put(el('amount_handover'), now_currency_price(expected))
}

/** Warns that some sales of this device may not be in the figures yet. */
function tellOfUncounted(): void {
  const waiting = waitingOrders().length
  const notes = [
    waiting > 0 &&
      both(
        `有 ${waiting} 張離線訂單未確定已上傳，可能未計入此表。請先上傳，再點收現金。未能上傳的會保留在此裝置。`,
        `Offline orders not confirmed as uploaded: ${waiting}. They may not be counted here. Upload them before you count the cash. Any that cannot be uploaded stay on this device.`,
      ),
    cartIsPaidInto() &&
      both(
        '購物車的商品已收款但未確定落單，可能未計入此表。請先在結帳畫面完成這宗銷售。',
        'The goods in the cart are paid for. The order may not have gone through, and may not be counted here. Finish the sale in the checkout first.',
      ),
    heldCarts().some(({ sent }) => sent) &&
      both(
        '暫存清單中「已付款，未完成」的訂單，其款項可能未計入此表。請先打開該訂單，並在結帳畫面處理。',
        'Held orders marked “Paid, not finished” may not be counted here. Open them first, and finish them in the checkout.',
      ),
    openCharges().length > 0 &&
      both(
        '提示中的款項可能未計入此表，請先處理。',
        'The money in the notice may not be counted here. Answer the notice first.',
      ),
  ].filter((note) => note !== false)
  show('#handover_waiting', notes.length > 0)
  put(el('handover_waiting'), html`${notes.map((note) => html`<p>${note}</p>`)}`)
}

/** Tells staff to check first whether the handover was made: a second one would save an empty shift. */
function tellUnknown(): void {
  clearCount()
  dialog.alert(
    t(
      '服務沒有回應，可能已經交班。請看交班表：如本班的收支已不在表上，即已交班，可以登出。',
      'No answer came, so the shift may have been handed over. Look at the handover sheet: if the payments of your shift are no longer on it, the shift was handed over, and you can log out.',
    ),
  )
}

/** Staff may close the sheet to look something up, so what they counted stays until they choose another drawer or hand over here. */
const clearCount = () => emptyFields('hand_over_modal')

/**
 * Opens the handover sheet of the chosen drawer. Without an answer it stays closed: old figures must not be handed
 * over.
 */
export async function get_handover(): Promise<void> {
  const drawer_id = await ownDrawer()
  const reply = await service.post<HandoverFigures>(
    'get_handover',
    // The service requires a date but ignores it: it knows when the shift began.
    { start_date: '2024-04-23 10:00:00', drawer_id },
    { busy: t('讀取中...', 'Loading ...'), latest: true },
  )
  if (!reply.ok) {
    // If staff tapped twice, the second answer opens the sheet.
    if (!reply.over) modal.close('hand_over_modal')
    return mention(reply)
  }
  if (sheet?.drawer_id !== drawer_id) clearCount()
  sheet = { ...handoverSheet(reply), drawer_id }
  draw(sheet)
  setText('#handover_drawer', drawerName())
  tellOfUncounted()
  on_handover_pay_val_change()
  modal.open('hand_over_modal')
}

const difference = () => (sheet ? balance(el('handover_pay_val').value, sheet.expected) : undefined)

export function on_handover_pay_val_change(): void {
  const now = difference()
  put(el('handover_balance_text'), now === undefined ? html`–` : now_currency_price(now))
  el('handover_balance_text').classList.toggle('differs', now !== 0)
  show('#handover_reason_area', now !== 0)
}

/** Ends the shift with these figures, and signs its staff out. */
async function handOver(
  { cash, noncash, drawer_id }: DrawerSheet,
  handover_balance: number,
  handover_balance_reason: string,
): Promise<void> {
  const reply = await change(
    'handover',
    {
      drawer_id,
      staffmail: store.get('my_email'),
      detail_json_cash: JSON.stringify(cash.details),
      detail_json_noncash: JSON.stringify(noncash.details),
      detail_json_cash_en: JSON.stringify(cash.details_en),
      detail_json_noncash_en: JSON.stringify(noncash.details_en),
      handover_balance_reason,
      handover_balance,
      remark: el('handover_remark').value,
      handover_pay_val: tidyNumber(el('handover_pay_val').value),
    },
    t('交班中...', 'Handing over...'),
    { lost: tellUnknown },
  )
  if (reply.ok) {
    clearCount()
    toast.success(t('已交班', 'Handed over'))
  }
  // The figures may have changed, whatever came of it.
  if (!reply.over) await get_handover()
  if (reply.ok) el('logout_btn').click()
}

/** Whether two sheets are of the same shift: then no payment has gone. Where the float is fixed, each shift begins alike. */
function isSameShift(now: DrawerSheet, seen: DrawerSheet): boolean {
  const rows = [...now.cash.rows, ...now.noncash.rows]
  const isThere = ({ label, amount }: SheetRow) =>
    rows.some((row) => row.label === label && numeric(row.amount) >= numeric(amount))
  const stays = [...seen.cash.rows, ...seen.noncash.rows].every(isThere)
  return stays && now.drawer_id === seen.drawer_id && now.before === seen.before
}

export async function on_handover_btn_click(): Promise<void> {
  const handover_balance = difference()
  const handover_balance_reason = el('handover_balance_reason').value.trim()
  if (!sheet || handover_balance === undefined) {
    dialog.alert(t('請輸入點收現金!', 'Please enter the cash that you counted!'))
    return
  }
  if (handover_balance !== 0 && !handover_balance_reason) {
    dialog.alert(t('請輸入誤差原因!', 'Please enter the reason for the difference!'))
    el('handover_balance_reason').focus()
    return
  }
  // Another till may have used this drawer, or handed it over, since the sheet was opened.
  const seen = sheet
  await get_handover()
  if (sheet === seen) return
  if (!isSameShift(sheet, seen) || difference() !== handover_balance) {
    const en = 'The figures of this drawer have changed. Check them, then hand over.'
    dialog.alert(t('錢箱的帳目有變，請核對後再交班。', en))
    return
  }
  await handOver(sheet, handover_balance, handover_balance_reason)
}

export const handoverRows: Row[] = [
  ['click', '#get_handover', get_handover],
  ['input change', '#handover_pay_val', on_handover_pay_val_change],
  ['click', '#handover_btn', on_handover_btn_click],
]
