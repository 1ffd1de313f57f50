/*
 * Checks the two dialogs that change an offline payment entry, one for its method and amount and
 * one for its date. Each test opens a dialog through its click handler, which gets the entry from
 * the data attributes of a link, and then calls the save function with the entry's id. What counts
 * is the request that is sent, or that none is.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { pos } from '../pos.ts'
import {
  on_edit_offlinepaymtn_date_click,
  on_edit_offlinepaymtn_info_click,
  save_offline_payment_info,
  save_offlinepaymtn_date,
} from './entry-edits.ts'

const open = (pay_name: string) => {
  const link = document.createElement('button')
  Object.assign(link.dataset, { id: '50001', order_total: '68.00', pay_name })
  on_edit_offlinepaymtn_info_click(link)
}

beforeEach(() => {
  Object.assign(pos, { repeat_report: vi.fn(), forget_change: vi.fn() })
  put(
    document.body,
    html`<dialog id="edit_offline_payment_info"><select id="offline_payment_pay_name"><option>現金支付</option></select>
      <input id="offline_payment_pay_amount"><button id="save_offline_payment_info"></button></dialog>
      <dialog id="edit_offlinepaymtn_date"><input type="date" id="offlinepaymtn_date"><button id="save_offlinepaymtn_date"></button></dialog>`,
  )
  // The spy outlives a test, so its calls are cleared for the counts below. Unless a test says
  // otherwise, the answer is lost.
  vi.spyOn(service, 'post').mockReset().mockResolvedValue({ status: 0, lost: true })
})

it('has staff choose a method for an entry whose own is not in the list', async () => {
  // The select offers only 現金支付, so this method matches no option, and saving has to stop with one
  // alert before any request.
  open('現金購物禮券')
  await save_offline_payment_info('50001')
  expect(service.post).not.toHaveBeenCalled()
  expect(window.alert).toHaveBeenCalledOnce()
})

it('shows the present report when no answer came, and no longer the change for the payment', async () => {
  open('現金支付')
  // The id comes from the save button, where opening the dialog has to have put it.
  await save_offline_payment_info(el('save_offline_payment_info').dataset.id!)
  expect(service.post).toHaveBeenCalledOnce()
  expect(pos.repeat_report).toHaveBeenCalledOnce()
  expect(pos.forget_change).toHaveBeenCalledOnce()
})

it.each([
  ['2026-01-02 19:30:00', '2026-01-02', '2026-01-02 19:30:00'],
  ['2026-01-02 19:30:00', '2026-01-03', '2026-01-03 19:30:00'],
  ['2026-1-2 9:05:00', '2026-01-02', '2026-01-02 9:05:00'],
])('moves an entry of %s to %s, and keeps its time', async (up_date, chosen, sent) => {
  on_edit_offlinepaymtn_date_click({ dataset: { id: '50001', up_date } } as never)
  // A date field takes only padded dates, so 2026-1-2 has to become 2026-01-02 first.
  expect(el('offlinepaymtn_date').value).toBe('2026-01-02')
  el('offlinepaymtn_date').value = chosen
  await save_offlinepaymtn_date('50001')
  // The field holds no time, so 19:30:00 or the unpadded 9:05:00 has to come from the entry that
  // was clicked.
  expect(vi.mocked(service.post).mock.calls[0]![1]).toMatchObject({ offlinepaymtn_date: sent })
})
