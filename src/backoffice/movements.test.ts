/*
 * Tries the form that records money put in or taken out without a sale. The handlers are mostly
 * called directly, while the service and the report are mocks that count their calls. The rows are
 * registered as well, because what happens when the dialog closes depends on them.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { service } from '../lib/service/service.ts'
import { listen, pos } from '../pos.ts'
import * as movements from './movements.ts'

const { on_pay_out_click, on_pay_in_click, on_pay_out_cash_click, on_pay_in_cash_click } = movements
const fields = 'payout_amount payout_remark payin_amount payin_remark pay_out_cash_val pay_in_cash_val'.split(' ')

listen(movements.movementsRows)

beforeEach(() => {
  pos.repeat_report = vi.fn()
  put(
    document.body,
    html`<dialog id="r_ol_moneyout">${fields.map((id) => html`<input id="${id}">`)}<button id="pay_out"></button>
    <button id="pay_in"></button><button id="pay_out_cash"></button><button id="pay_in_cash"></button></dialog>`,
  )
  modal.open('r_ol_moneyout')
  // The reset drops calls counted in earlier tests, which the checks for none and for one rely on.
  vi.spyOn(service, 'post').mockReset().mockResolvedValue({ ok: true, status: 200 })
})

// Each case gives the type, its button's handler, the amount and remark fields, what is typed,
// what is sent and a word of the message. Kinds without a remark field need no reason.
it.each([
  ['0', on_pay_out_click, 'payout_amount', 'payout_remark', '12.50', '12.50', '支出'],
  ['3', on_pay_in_click, 'payin_amount', 'payin_remark', '.5', '0.5', '收入'],
  ['1', on_pay_out_cash_click, 'pay_out_cash_val', undefined, '5.', '5', '提走現金'],
  ['2', on_pay_in_cash_click, 'pay_in_cash_val', undefined, '1431.', '1431', '存入現金'],
])(
  'records money of type %s once, and only an amount that there can be',
  async (type, choose, amount, remark, typed, value, named) => {
    choose()
    // '0' has the right form but isn't above zero; '1.005' is above zero but has three decimals.
    for (const wrong of ['', '0', '-5', 'five', '1.005']) {
      el(amount).value = wrong
      await movements.on_payout_btn_click()
    }
    el(amount).value = typed
    // A good amount alone isn't enough where a remark is required.
    if (remark) await movements.on_payout_btn_click()
    expect(service.post).not.toHaveBeenCalled()

    if (remark) el(remark).value = 'Ice'
    await Promise.all([movements.on_payout_btn_click(), movements.on_payout_btn_click()])
    expect(service.post).toHaveBeenCalledOnce()
    const sent = vi.mocked(service.post).mock.lastCall![1]
    // For type 0 the computed key replaces the 0 before it, so '12.50' is expected. The other
    // types must send 0 as `payout_amount`.
    expect(sent).toMatchObject({ type, payout_amount: 0, [amount]: value })
    expect([el(amount).value, vi.mocked(pos.repeat_report).mock.calls.length]).toEqual(['', 1])
    expect(document.querySelector('.toast')!.textContent).toContain(`已成功記錄${named}`)
  },
)

it('shows the report when no answer came, and keeps what was filled in for another try', async () => {
  vi.mocked(service.post).mockResolvedValue({ status: 0, lost: true, reason: '服務沒有回應' })
  on_pay_out_cash_click()
  el('pay_out_cash_val').value = '30'
  await movements.on_payout_btn_click()
  expect(window.alert).toHaveBeenCalledWith(expect.stringContaining('可能已經完成'))
  // The dialog was closed as 'unanswered', so '30' is still there, yet the report is shown for
  // staff to check.
  expect([el('pay_out_cash_val').value, vi.mocked(pos.repeat_report).mock.calls.length]).toEqual(['30', 1])

  // The answer was lost, but staff saw in the report that the withdrawal was saved. The form for the next one is empty.
  modal.open('r_ol_moneyout')
  // This time it closes without that mark, as when staff dismiss it.
  modal.close('r_ol_moneyout')
  // Lets pending work run before the field is read.
  await Promise.resolve()
  expect(el('pay_out_cash_val').value).toBe('')
})
