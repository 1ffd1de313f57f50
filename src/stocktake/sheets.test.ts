import { beforeEach, expect, it, vi } from 'vitest'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { showFragments, signInToShop } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { getsearch_inventory, inventory_order_list, sheetsRows } from './sheets.ts'

let sent: ReturnType<typeof signInToShop>['sent']
beforeEach(() => {
  ;({ sent } = signInToShop())
  showFragments('stocktake/panels')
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
  expect(sent).toEqual([])
  await inventory_order_list()
  expect(document.querySelectorAll('.inventory_order_detail')).toHaveLength(4)

  store.set('warehouse_id', '12')
  closeSettings()
  await vi.waitFor(() => expect(el('inventory_order_html').textContent).toContain('No inventory sheet'))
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
