/*
 * Runs the list of sheets on page fragments, with a signed-in shop whose requests are collected in
 * `sent`. A function pushed to `fates` decides how a request is answered. The page and the sign-in
 * are made anew for each test, but the variables inside sheets.ts live on from one test to the
 * next.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { lost, showFragments, signInToShop } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { getsearch_inventory, inventory_order_list, sheetsRows } from './sheets.ts'

listen(sheetsRows)

let { sent, fates } = signInToShop()
beforeEach(() => {
  ;({ sent, fates } = signInToShop())
  showFragments('stocktake/panels')
  // The rows and `listAgainElsewhere` reach this function through `pos`, so it has to be set
  // there.
  pos.inventory_order_list = inventory_order_list
})

it('lists the sheets of the shop that staff have changed to, once', async () => {
  const closeSettings = () =>
    sheetsRows.find(([event, selector]) => event === 'closed' && selector === '#settingModal')![2](
      el('settingModal'),
      new Event('closed'),
    )
  store.set('warehouse_id', '11')
  closeSettings()
  // No list was asked for yet, so `listedOf` is still empty and closing the settings sends
  // nothing. This needs the test to be the first in the file that lists sheets.
  expect(sent).toEqual([])
  await inventory_order_list()
  expect(document.querySelectorAll('.inventory_order_detail')).toHaveLength(4)

  store.set('warehouse_id', '12')
  closeSettings()
  await vi.waitFor(() => expect(el('inventory_order_html').textContent).toContain('No inventory sheet'))
  // The list of shop 12 has been asked for by now, so closing the settings again must not add a
  // third request.
  closeSettings()
  expect(sent.map(({ warehouse_id }) => warehouse_id)).toEqual(['11', '12'])
})

it('finds a sheet by what staff read in its row', async () => {
  store.set('warehouse_id', '11')
  await inventory_order_list()
  const found = ['茶具', '#IN00004', 'not compliant', '不符合'].map((text) => {
    getsearch_inventory(text)
    return [...document.querySelectorAll('.inventory_order_detail .what b')].map((name) => name.textContent)
  })
  expect(found).toEqual(Array(4).fill(['#IN00004 茶具']))
})

it.each([
  ['lost', lost],
  ['refused', () => ({ status: 400, message: 'Closed for today' })],
])('offers to load the sheets again, and shows no old ones, when the answer is %s', async (_, fate) => {
  store.set('warehouse_id', '11')
  await inventory_order_list()
  // The first list has loaded, so there are old sheets that the failed second request could
  // wrongly leave in sight.
  fates.push(fate)
  await inventory_order_list()
  getsearch_inventory('茶具')
  expect(el('inventory_list').textContent).not.toMatch(/茶具|No inventory sheet/)
  document.querySelector<HTMLElement>('#inventory_order_html .again')!.click()
  await vi.waitFor(() => expect(document.querySelectorAll('.inventory_order_detail')).toHaveLength(4))
})

it('shows the sheets alone that were asked for last', async () => {
  store.set('warehouse_id', '11')
  let answer = () => {}
  const held = new Promise<void>((done) => (answer = done))
  // The first request is answered at once and the second one waits for `answer`, so the overtaken
  // reply ends while the newest is still under way. It must not be shown as a failure.
  fates.push(
    (work) => work(),
    (work) => held.then(work),
  )
  const [overtaken, newest] = [inventory_order_list(), inventory_order_list()]
  await overtaken
  expect(el('inventory_list').textContent).not.toContain('could not be loaded')
  answer()
  await newest
})
