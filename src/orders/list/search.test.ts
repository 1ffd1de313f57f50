import { expect, it } from 'vitest'
import { append, html } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { listen } from '../../pos.ts'
import { openOrders } from '../orders-fixture.ts'
import { searchRows } from './search.ts'

it("asks once for a member's orders by the code in the field, which tells of it as it is left and by Enter", async () => {
  const { requests } = openOrders()
  append(document.body, html`<input id="order_member_qrcode_input"><button id="order_member_qrcode"></button>`)
  listen(searchRows)
  const field = el('order_member_qrcode_input')
  field.value = 'ctoken128'
  field.dispatchEvent(new Event('change', { bubbles: true }))
  field.dispatchEvent(new KeyboardEvent('press', { key: 'Enter', bubbles: true, composed: true }))
  el('order_member_qrcode').click()
  expect(requests('getshoporderlist').map(({ gettype, qrcode }) => [gettype, qrcode])).toEqual([['90', 'ctoken128']])
})
