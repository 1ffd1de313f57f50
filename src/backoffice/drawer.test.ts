import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { saleWork } from '../sale/sale-work.ts'
import { get_drawer } from './drawer.ts'

const pos_drawer_list = ['31', '32', '33'].map((id) => ({ id, drawer_name: `Drawer ${id}` }))
const answered = { ok: true, status: 300, pos_drawer_list } as Reply

it.each([
  ['the chosen drawer', '32', '33', '32'],
  ['else the saved one', '41', '33', '33'],
  ['else the first', '41', '42', '31'],
])('a new list of drawers keeps %s', async (_, chosen, saved, kept) => {
  store.set('terminal_state', { drawer_id: saved })
  put(document.body, html`<select id="drawer_id"><option>${chosen}</option></select>`)
  vi.spyOn(service, 'post').mockResolvedValue(answered)
  await get_drawer('1')
  expect(el('drawer_id').value).toBe(kept)
})

it('lets nobody pay into no drawer: an answer that is late is waited for, and one that is lost asked for again', async () => {
  put(document.body, html`<select id="drawer_id"></select>`)
  Object.assign(pos, { get_drawer })
  vi.spyOn(service, 'post').mockResolvedValueOnce({ status: 0, lost: true }).mockResolvedValue(answered)
  await get_drawer('1')
  await saleWork.done()
  expect(el('drawer_id').value).toBe('31')

  put(el('drawer_id'), html`<option value="42">…</option>`)
  get_drawer('1')
  await saleWork.begun()
  expect(el('drawer_id').value).toBe('31')

  // After a sale the list comes again, and the next customer needn't wait for that.
  vi.mocked(service.post).mockReturnValue(new Promise(() => {}))
  get_drawer('1')
  await saleWork.begun()
})
