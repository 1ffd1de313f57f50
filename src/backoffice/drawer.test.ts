import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/html.ts'
import { el } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { get_drawer } from './drawer.ts'

it.each([
  ['the chosen drawer', '32', '33', '32'],
  ['else the saved one', '41', '33', '33'],
  ['else the first', '41', '42', '31'],
])('a new list of drawers keeps %s', async (_, chosen, saved, kept) => {
  store.set('terminal_state', { drawer_id: saved })
  put(document.body, html`<select id="drawer_id"><option>${chosen}</option></select>`)
  const pos_drawer_list = ['31', '32', '33'].map((id) => ({ id, drawer_name: `Drawer ${id}` }))
  vi.spyOn(service, 'post').mockResolvedValue({ ok: true, status: 300, pos_drawer_list } as Reply)
  await get_drawer('1')
  expect(el('drawer_id').value).toBe(kept)
})
