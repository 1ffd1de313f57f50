/*
 * Checks which drawer takes the money when the list from the service comes before or after the
 * choice of staff, or not at all. Each test puts an empty select in the page and mocks the
 * service. The choice itself lives in the drawer module and carries over between tests, so the
 * case without a choice has to run first.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { saleWork } from '../sale/sale-work.ts'
import { chooseDrawer, drawerChoice, get_drawer } from './drawer.ts'

const pos_drawer_list = ['31', '32', '33'].map((id) => ({ id, drawer_name: `Drawer ${id}` }))
const answered = { ok: true, status: 300, pos_drawer_list } as Reply

it.each([
  ['its first one if staff have never chosen any, and that is theirs from then on', '', '31', '31'],
  ['the chosen drawer', '33', '33', '33'],
  ['its first one if they chose one elsewhere, which stays their choice', '42', '31', '42'],
])('a list of drawers shows %s', async (_, chosen, shown, choice) => {
  put(document.body, html`<select id="drawer_id"></select>`)
  vi.spyOn(service, 'post').mockResolvedValue(answered)
  const now = () => [el('drawer_id').value, drawerChoice()]
  chooseDrawer(chosen)
  await get_drawer('1')
  expect(now()).toEqual([shown, choice])
  // The drawers may be loaded before the saved choice.
  chooseDrawer('32')
  expect(now()).toEqual(['32', '32'])
  chooseDrawer('42')
  // No option has the value 42, which leaves nothing selected, so chooseDrawer falls back to index
  // 0, drawer 31.
  expect(now()).toEqual(['31', '42'])
})

it.each<[string, Reply, string]>([
  ['this shop has none', { ...answered, pos_drawer_list: null } as never, ''],
  ['the list is lost, and the first one of last time takes the money', { status: 0, lost: true }, '31'],
])('never uses a drawer that staff chose in another shop: %s', async (_, reply, used) => {
  put(document.body, html`<select id="drawer_id"></select>`)
  store.set('drawers', pos_drawer_list)
  vi.spyOn(service, 'post').mockResolvedValue(reply)
  await get_drawer(`3${used}`)
  chooseDrawer('42')
  // An empty list leaves no option and so no value. After a lost answer, “…” carries 31, the first
  // stored drawer, as 42 isn't among them.
  expect(el('drawer_id').value).toBe(used)
})

it('has a payment wait for the list of drawers, and asks for it again if the answer is lost', async () => {
  put(document.body, html`<select id="drawer_id"></select>`)
  // A lost list is asked for again through pos, so the real function has to be there.
  Object.assign(pos, { get_drawer })
  store.set('shop_id', '1')
  vi.spyOn(service, 'post').mockResolvedValueOnce({ status: 0, lost: true }).mockResolvedValue(answered)
  await get_drawer('1')
  await saleWork.done()
  expect(el('drawer_id').value).toBe('31')

  // Staff look at another shop, whose drawers never load, and go back to their own.
  vi.mocked(service.post).mockReturnValueOnce(new Promise(() => {}))
  // Not awaited, since it never settles. Shop 2 isn't the stored shop, so saleWork doesn't get
  // this load.
  get_drawer('2')
  expect(el('drawer_id').textContent).toBe('…')
  get_drawer('1')
  await saleWork.answered()
  expect(el('drawer_id').textContent).toContain('Drawer 31')

  // The drawers are loaded again after a sale, but the next payment doesn't wait for them.
  vi.mocked(service.post).mockReturnValue(new Promise(() => {}))
  get_drawer('1')
  // This has to end although the request never does: with a list already shown, get_drawer doesn't
  // add the reload to saleWork.
  await saleWork.answered()
})
