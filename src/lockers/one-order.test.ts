/*
 * Checks that a booking is cancelled with the id that its button had when it was tapped.
 */
import { expect, it, vi } from 'vitest'
import { staff } from '../../service/staff/staff.ts'
import { append, html } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { signInToShop } from '../page-fixture.ts'
import { listen } from '../pos.ts'
import { oneOrderRows } from './one-order.ts'

it('cancels the booking that staff were asked about, though its button is another order’s by now', async () => {
  const { sent } = signInToShop(staff.find(({ role_id }) => role_id === 10))
  append(document.body, html`<button id="cancel" class="cancelbook" data-id="1"></button>`)
  listen(oneOrderRows)
  // The button passes from order 1 to order 2 while the question is open, as a newly loaded list
  // could do. Reading the id after the answer would send 2.
  vi.mocked(window.confirm).mockImplementationOnce(() => {
    el('cancel').dataset.id = '2'
    return true
  })
  el('cancel').click()
  await vi.waitFor(() => expect(sent).toMatchObject([{ todo: 'cancelbook', order_id: '1' }]))
})
