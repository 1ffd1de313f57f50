import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { pos } from '../pos.ts'
import { on_edit_offlinepaymtn_info_click, save_offline_payment_info } from './entry-edits.ts'

const open = (pay_name: string) => {
  const link = document.createElement('button')
  Object.assign(link.dataset, { id: '50001', order_total: '68.00', pay_name })
  on_edit_offlinepaymtn_info_click(link)
}

beforeEach(() => {
  pos.repeat_report = vi.fn()
  put(
    document.body,
    html`<dialog id="edit_offline_payment_info"><select id="offline_payment_pay_name"><option>現金支付</option></select>
      <input id="offline_payment_pay_amount"><button id="save_offline_payment_info"></button></dialog>`,
  )
  vi.spyOn(service, 'post').mockReset().mockResolvedValue({ status: 0, lost: true })
})

it('never takes the method from an entry whose own cannot be chosen', async () => {
  open('現金購物禮券')
  await save_offline_payment_info('50001')
  expect(service.post).not.toHaveBeenCalled()
  expect(window.alert).toHaveBeenCalledOnce()
})

it('shows the report as it is then when no answer came', async () => {
  open('現金支付')
  await save_offline_payment_info(el('save_offline_payment_info').dataset.id!)
  expect(service.post).toHaveBeenCalledOnce()
  expect(pos.repeat_report).toHaveBeenCalledOnce()
})
