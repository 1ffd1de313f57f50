import { beforeEach, expect, it, vi } from 'vitest'
import { dialog } from '../lib/page/dialog.ts'
import { append, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { setshopselect } from '../settings/shop-choice.ts'
import * as completing from './completing.ts'
import * as counting from './counting.ts'
import { open } from './open-sheet.ts'
import * as opening from './opening.ts'

const line = (sub_barcode: string) => ({
  sub_barcode,
  item_name: sub_barcode,
  item_qty: '5',
  inventory_qty: '',
  status: 0,
})

/** The sheet as the service has it, and what it was asked to do. */
let stored: { status: number; staff_email: string; lines: Record<string, ReturnType<typeof line>> }
let sent: [todo: string, fields: Fields][]
/** What happens here while a request is on its way. */
let meanwhile: Record<string, () => void>

const counts = () => Object.values(stored.lines).map(({ inventory_qty }) => inventory_qty)
const shown = () => Object.values(open.sheet!.lines).map(({ inventory_qty }) => inventory_qty)

beforeEach(async () => {
  stored = { status: 0, staff_email: 'me@shop.test', lines: { 1: line('tea'), 2: line('cup') } }
  sent = []
  meanwhile = {}
  open.sheet = undefined
  store.set('my_email', 'me@shop.test')
  Object.assign(pos, {
    ...counting,
    ...opening,
    ...completing,
    set_scan_target: vi.fn(),
    inventory_order_list: vi.fn(),
    download_product: vi.fn(),
  })
  put(
    document.body,
    html`<div class="panel" id="chat"></div><div class="panel" id="inventory_list"></div><div class="panel" id="inventory_order"></div><div id="inventory_lines"><div id="inventory_item_html"></div></div>
    <input id="inventory_search"><p id="inventory_last"></p><ul id="inventory_unknown_html"></ul>`,
  )
  vi.spyOn(service, 'post').mockImplementation(async (todo, fields = {}) => {
    meanwhile[todo]?.()
    if (todo === 'inventory_order_detail') {
      const { lines, ...about } = stored
      const sheet = { ...about, id: fields.inventory_order_id, item_qty: 2, item_list_json: JSON.stringify(lines) }
      return { ok: true, status: 300, inventory_list: [sheet] } as Reply
    }
    sent.push([todo, fields])
    if (todo === 'save_inventory') stored.lines = JSON.parse(fields.item_list_json as string)
    if (todo === 'comp_inventory') stored.status = 11
    return { ok: true, status: 300 }
  })
  panels.open('inventory_order')
  await opening.inventory_order_detail('7')
})

const scan = (...codes: string[]) => codes.forEach(counting.inventory_search)

it('saves the counts, and keeps those that are made during the save', async () => {
  scan('tea', 'tea', 'cup', 'gone')
  meanwhile.save_inventory = () => queueMicrotask(() => scan('tea'))
  await counting.save_inventory('7')
  expect([counts(), shown()]).toEqual([
    [2, 1],
    [3, 1],
  ])
  expect(document.querySelector('#inventory_unknown_html')!.textContent).toContain('gone')

  // The page is loaded again.
  open.sheet = undefined
  await opening.inventory_order_detail('7')
  expect(shown()).toEqual([3, 1])
})

it('keeps what is counted by staff who left the sheet and came back before it was saved', async () => {
  scan('tea')
  let answer = (_: Reply) => {}
  vi.mocked(service.post).mockReturnValueOnce(
    new Promise((done) => {
      answer = done
    }),
  )
  const saved = counting.save_inventory('7')
  const turnTo = (id: string) => opening.on_inventory_order_detail_click({ dataset: { id } } as never)
  await turnTo('8')
  await turnTo('7')
  // Staff weren't asked whether to save the count as they left the sheet, since it was being saved.
  expect(window.confirm).not.toHaveBeenCalled()
  scan('cup', 'cup')
  answer({ ok: true, status: 300 })
  await saved
  expect([shown()[1], store.get('stocktake_counts')[7]?.counts]).toEqual([2, { 2: 2 }])
})

it('shows no counts from before a save that ended while the sheet was loading, nor stores them again', async () => {
  scan('tea')
  const outdated = await service.post('inventory_order_detail', { inventory_order_id: '7' })
  vi.mocked(service.post).mockImplementationOnce(async () => {
    await counting.save(open.sheet!)
    return outdated
  })
  await opening.inventory_order_detail('7')
  scan('cup')
  await counting.save_inventory('7')
  expect([shown(), counts()]).toEqual([
    [1, 1],
    [1, 1],
  ])
})

it.each([
  ['another sheet opens', '8', [1, '']],
  ['it is loaded again and counted on', '7', [1, 1]],
])('saves the sheet that staff were asked about, though %s under the question', async (_, id, saved) => {
  scan('tea')
  vi.mocked(dialog.confirmHtml).mockImplementationOnce(async (_, __, yes) => {
    await opening.inventory_order_detail(id)
    scan('cup')
    ;(yes as () => void)()
  })
  await opening.on_inventory_order_detail_click({ dataset: { id: '8' } } as never)
  expect(sent).toEqual([['save_inventory', expect.objectContaining({ inventory_order_id: '7' })]])
  expect(counts()).toEqual(saved)
})

it('saves each sheet before a sign-out, though staff save another one while it is loading', async () => {
  scan('tea')
  await opening.inventory_order_detail('8')
  scan('cup')
  meanwhile.inventory_order_detail = () => {
    const saved = vi.waitFor(() => expect(open.sheet!.about.id).toBe('7')).then(() => ({ ok: true, status: 300 }))
    vi.mocked(service.post).mockReturnValueOnce(saved)
    counting.save_inventory('8')
  }
  expect(await opening.leave_stocktake()).toBe(true)
  expect(store.get('stocktake_counts')).toEqual({})
})

it('leaves staff at the sheet that they have turned to when the one before is saved', async () => {
  scan('tea')
  const saved = counting.save_inventory('7')
  await opening.inventory_order_detail('8')
  await saved
  scan('tea')
  expect([open.sheet?.about.id, store.get('stocktake_counts')]).toEqual(['8', { 8: expect.anything() }])
})

it('completes a sheet with everything that was counted, and corrects only what staff left ticked', async () => {
  scan('tea')
  meanwhile.comp_inventory = () => scan('cup')
  await completing.comp_inventory('7')
  expect([counts(), sent.map(([todo]) => todo)]).toEqual([
    [1, ''],
    ['save_inventory', 'comp_inventory'],
  ])
  expect(document.querySelector('.toast.error')!.textContent).toContain('not counted')

  // A line without a count isn't ticked: its stock would become 0.
  const ticks = () => [...document.querySelectorAll('.select_inventory')].map((box) => box.ariaChecked)
  expect(ticks()).toEqual(['true', 'false'])
  for (const key of [1, 2])
    completing.on_select_inventory_click(document.querySelector(`.select_inventory[data-key="${key}"]`)!)
  opening.show_inventory_item()
  expect(ticks()).toEqual(['false', 'true'])
  await completing.on_inventory_stock_click()
  expect(window.confirm).toHaveBeenLastCalledWith(expect.stringMatching(/stock changes: 1.*set to 0: 1/))
  expect(sent.at(-1)).toEqual(['inventory_stock', expect.objectContaining({ key_array: ['2'] })])
})

it('completes a sheet that is still being saved, with what was counted since', async () => {
  scan('tea')
  const saved = counting.save_inventory('7')
  scan('cup')
  await Promise.all([saved, completing.comp_inventory('7')])
  expect([counts(), sent.map(([todo]) => todo)]).toEqual([
    [1, 1],
    ['save_inventory', 'save_inventory', 'comp_inventory'],
  ])
})

it('lets staff sign out while a sheet is being saved, and saves what was counted since', async () => {
  scan('tea')
  const saved = counting.save_inventory('7')
  scan('cup')
  expect(await opening.leave_stocktake()).toBe(true)
  await saved
  expect([counts(), store.get('stocktake_counts')]).toEqual([[1, 1], {}])
})

it('says how many counts of this device a sheet lacks that was completed elsewhere', async () => {
  scan('tea', 'cup')
  stored.status = 20
  await opening.inventory_order_detail('7')
  expect(document.querySelector('.toast.warning')!.textContent).toContain('2 counts')
  expect(store.get('stocktake_counts')).toEqual({})
})

it('names counts that another device has saved too, once, and none that its own unanswered save has stored', async () => {
  scan('tea', 'cup')
  vi.mocked(service.post).mockImplementationOnce(async (_, fields = {}) => {
    stored.lines = JSON.parse(fields.item_list_json as string)
    return { status: 0, lost: true }
  })
  await counting.save(open.sheet!)
  vi.mocked(window.alert).mockClear()
  scan('cup')
  await opening.inventory_order_detail('7')
  expect(window.alert).not.toHaveBeenCalled()

  scan('tea')
  stored.lines[1]!.inventory_qty = '4'
  for (const _ of [1, 2]) await opening.inventory_order_detail('7')
  expect(vi.mocked(window.alert).mock.calls).toEqual([[expect.stringMatching(/another device.*\ntea: 2 \(4\)$/s)]])
  expect(shown()).toEqual([2, 2])
})

it.each([true, false])('asks before a sign-out whether to save unsaved counts: %s', async (answer) => {
  scan('tea')
  // The page was loaded again.
  open.sheet = undefined
  vi.mocked(window.confirm).mockReturnValue(answer)
  expect(await opening.leave_stocktake()).toBe(true)
  expect(window.confirm).toHaveBeenLastCalledWith(expect.stringContaining('Counts not saved: 1'))
  expect(counts()).toEqual([answer ? 1 : '', ''])
})

it('saves counts in the warehouse where they were made, and names its shop, though staff work in another by now', async () => {
  const shops = [
    { shop_id: '1', shop_name: '總店', shop_name_en: 'Main shop', warehouse_id: '11' },
    { shop_id: '2', shop_name: '分店', shop_name_en: 'Branch', warehouse_id: '22' },
  ]
  store.set('vela_shop', shops)
  append(document.body, html`<small id="inventory_shop"></small><select id="setshopname"></select>`)
  Object.assign(pos, { get_drawer: vi.fn(), change_clang_active: vi.fn() })
  const choose = (shop: (typeof shops)[number]) => {
    store.set('shop_id', shop.shop_id)
    store.set('warehouse_id', shop.warehouse_id)
    setshopselect()
  }
  choose(shops[0]!)
  await opening.inventory_order_detail('8')
  scan('tea')
  choose(shops[1]!)
  await opening.inventory_order_detail('8')
  expect(el('inventory_shop').textContent).toBe('(總店)')
  expect(await opening.leave_stocktake()).toBe(true)
  expect(sent).toEqual([['save_inventory', expect.objectContaining({ warehouse_id: '11' })]])
})

it('asks nothing at a sign-out about what a colleague has counted on this device', async () => {
  scan('tea')
  store.set('my_email', 'other@shop.test')
  vi.mocked(service.post).mockClear()
  expect(await opening.leave_stocktake()).toBe(true)
  expect([service.post, window.confirm].map((one) => vi.mocked(one).mock.calls)).toEqual([[], []])
})

it("counts nothing on a colleague's sheet", async () => {
  stored.staff_email = 'other@shop.test'
  await opening.inventory_order_detail('7')
  scan('tea')
  expect(shown()).toEqual(['', ''])
  expect(el<HTMLInputElement>('inventory_search').value).toBe('')
})

it('leaves staff with their customer when a sheet comes late', async () => {
  vi.mocked(pos.set_scan_target).mockClear()
  panels.open('inventory_list')
  meanwhile.inventory_order_detail = () => panels.open('chat')
  await opening.inventory_order_detail('7', 'inventory_list')
  await counting.save_inventory('7')
  expect([panels.isOpen('inventory_order'), vi.mocked(pos.set_scan_target).mock.calls]).toEqual([false, []])
})

it('opens the sheet again when the page was loaded anew, or says that it is closed', async () => {
  const reload = () => {
    open.sheet = undefined
    panels.open('chat')
    return opening.restore_sheet()
  }
  await reload()
  scan('tea')
  expect([panels.isOpen('inventory_order'), shown()]).toEqual([true, [1, '']])

  vi.mocked(service.post).mockResolvedValueOnce({ status: 0, lost: true })
  await reload()
  expect(panels.isOpen('chat')).toBe(true)
  expect(window.alert).toHaveBeenCalledWith(expect.stringContaining('could not be opened again'))

  // A sheet that was completed elsewhere still opens once. If it didn't, staff who scan on would sell the goods.
  stored.status = 11
  for (const opens of [true, false]) {
    await reload()
    expect(panels.isOpen('inventory_order')).toBe(opens)
  }
})

it('completes no sheet while one of its counts is no number', async () => {
  const field = document.querySelector<HTMLInputElement>('.edit_inventory_qty')!
  field.value = '1o'
  counting.on_edit_inventory_qty_change(field)
  completing.on_comp_inventory_click()
  expect(window.alert).toHaveBeenCalledWith(expect.stringContaining('"1o" of tea'))
  expect(sent).toEqual([])
})
