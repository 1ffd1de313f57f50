/*
 * Checks the handler that changes a product's stock, with a real item, card and dialog but a
 * mocked service. The table covers accepted, mistyped and refused quantities; the last test covers
 * a request whose answer got lost.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { pos } from '../pos.ts'
import { type Item, items } from '../products/items.ts'
import { on_chgqtybtn_click } from './stock-edit.ts'

it.each<[string, Reply, string, boolean]>([
  ['12', { ok: true, status: 300 }, '12', true],
  ['many', { ok: true, status: 300 }, '3', false],
  ['', { ok: true, status: 300 }, '3', false],
  ['12', { status: 400 }, '3', true],
])('sets the stock to "%s" when the service answers %j', async (typed, reply, stock, asks) => {
  items.main.set('7', { id: '7', item_qty: '3', oversale: '0' } as Item)
  put(
    document.body,
    html`<div class="card" id="items7"><button class="xchgqty" data-stock_id="7">3</button></div>
      <dialog id="m_chgqty" open><input id="newqty"><button id="chgqtybtn" data-stock_id="7"></button></dialog>`,
  )
  el('newqty').value = typed
  // Product 7 is in the cart here, so an accepted change must also lead to a check of its stock.
  Object.assign(pos, { warehouse_cart_qty: () => ({ 7: 5 }), check_stock_id: vi.fn() })
  const post = vi.spyOn(service, 'post').mockResolvedValue(reply)
  // Spying on the same method again gives the same spy, so calls from earlier rows would be
  // counted too.
  post.mockClear()
  await on_chgqtybtn_click()
  expect([items.main.get('7')!.item_qty, document.querySelector('.xchgqty')!.textContent]).toEqual([stock, stock])
  // The plus signs turn booleans into call counts: the row with status 400 expects [1, 0], since
  // the service was asked but the stock stayed.
  expect([post.mock.calls.length, vi.mocked(pos.check_stock_id).mock.calls.length]).toEqual([+asks, +(stock === '12')])
  expect(el('newqty').value).toBe(stock === '12' ? '' : typed)
})

it('shows how the stock is when no answer comes', async () => {
  put(document.body, html`<input id="newqty" value="12"><button id="chgqtybtn" data-stock_id="7"></button>`)
  pos.download_product = vi.fn()
  vi.spyOn(service, 'post').mockResolvedValue({ status: 0, lost: true })
  await on_chgqtybtn_click()
  expect(pos.download_product).toHaveBeenCalled()
})
