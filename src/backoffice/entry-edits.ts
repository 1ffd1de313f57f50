import { dayOf } from '../lib/dates.ts'
import { dialog } from '../lib/page/dialog.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { change, tellSuccess } from '../lib/service/change.ts'
import { pos, type Row } from '../pos.ts'

/** Corrects an entry of the report, and shows the report as it is then. */
async function correct(todo: string, box: string, fields: Record<string, string | number>): Promise<void> {
  const reply = await change(todo, { clang: '', ...fields })
  if (!reply.ok && !reply.lost) return
  if (reply.ok) tellSuccess()
  // The cart may still show how much change to give for the old amount.
  pos.forget_change()
  modal.close(box)
  await pos.repeat_report()
}

/** The date and time of the entry that is being corrected. */
let paidAt = ''

export function on_edit_offlinepaymtn_date_click({ dataset }: HTMLElement): void {
  paidAt = dataset.up_date!
  el('offlinepaymtn_date').value = dayOf(paidAt)
  el('save_offlinepaymtn_date').dataset.id = dataset.id
}

const ticked = (id: string): 0 | 1 => (el(id).checked ? 1 : 0)

export async function save_offlinepaymtn_date(offline_payment_id: string): Promise<void> {
  const date = el('offlinepaymtn_date').value
  if (!date) return dialog.alert(t('請選擇日期!', 'Please choose the date!'))
  await correct('save_offlinepaymtn_date', 'edit_offlinepaymtn_date', {
    // Keep the time. Without it, the entry could be counted in an earlier shift.
    offlinepaymtn_date: paidAt.replace(/^\S*/, date),
    offline_payment_id,
    offlinepaymtn_date_checkbox: ticked('offlinepaymtn_date_checkbox'),
    offlinepaymtn_comp_date_checkbox: ticked('offlinepaymtn_comp_date_checkbox'),
  })
}

export function on_edit_offlinepaymtn_info_click({ dataset }: HTMLElement): void {
  el('offline_payment_pay_name').value = dataset.pay_name!
  el('offline_payment_pay_amount').value = dataset.order_total!
  el('save_offline_payment_info').dataset.id = dataset.id
}

export async function save_offline_payment_info(offline_payment_id: string): Promise<void> {
  // Empty if the list lacks the entry's own method, such as stored credit. Then staff choose one first.
  const offline_payment_pay_name = el('offline_payment_pay_name').value
  if (!offline_payment_pay_name) return dialog.alert(t('請選擇支付方式!', 'Please choose the payment method!'))
  await correct('save_offline_payment_info', 'edit_offline_payment_info', {
    offline_payment_pay_name,
    offline_payment_pay_amount: el('offline_payment_pay_amount').value,
    offline_payment_id,
  })
}

export const entryEditsRows: Row[] = [
  ['click', '.edit_offlinepaymtn_date', on_edit_offlinepaymtn_date_click],
  ['click', '#save_offlinepaymtn_date', ({ dataset }) => save_offlinepaymtn_date(dataset.id!)],
  ['click', '.edit_offlinepaymtn_info', on_edit_offlinepaymtn_info_click],
  ['click', '#save_offline_payment_info', ({ dataset }) => save_offline_payment_info(dataset.id!)],
]
