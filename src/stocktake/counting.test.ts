/*
 * Runs the real counting, saving, completing and opening code against a fake service that keeps
 * one sheet in memory. Before each test a fresh sheet 7 with two lines, tea and cup, is opened for
 * the staff member who made it. The tests scan codes, then compare what the service has stored,
 * what the open sheet shows and which commands were sent. The `open` record and the store outlive
 * a single call, so tests imitate a page load by clearing `open.sheet` while the store keeps its
 * counts.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { append, html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { type Fields, type Reply, service } from '../lib/service/service.ts'
import { leaveRoom } from '../lib/store/full-fixture.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { setshopselect } from '../settings/shop-choice.ts'
import * as completing from './completing.ts'
import * as counting from './counting.ts'
import { open } from './open-sheet.ts'
import * as opening from './opening.ts'
import * as saving from './saving.ts'
import { show_inventory_item } from './showing.ts'

/**
 * An empty `inventory_qty` means not counted yet, which differs from a count of 0.
 */
const line = (sub_barcode: string) => ({
  sub_barcode,
  item_name: sub_barcode,
  item_qty: '5',
  inventory_qty: '',
  status: 0,
})

/** The sheet as the service has it, and what it was asked to do. */
let stored: { status: number; staff_email: string; lines: Record<string, ReturnType<typeof line>> }
/**
 * Requests for a sheet's details aren't recorded here, so the tests can compare the exact list of
 * commands.
 */
let sent: [todo: string, fields: Fields][]
/** What happens here while a request is on its way. */
let meanwhile: Record<string, () => unknown>

/**
 * Both helpers give tea first and cup second, because the line keys 1 and 2 come in ascending
 * order. `[2, 1]` means two of tea and one cup.
 */
const counts = () => Object.values(stored.lines).map(({ inventory_qty }) => inventory_qty)
const shown = () => Object.values(open.sheet!.lines).map(({ inventory_qty }) => inventory_qty)

beforeEach(async () => {
  // Status 0 and a `staff_email` equal to `my_email` are both needed for `mayCount`; without
  // either, scans would be refused.
  stored = { status: 0, staff_email: 'me@shop.test', lines: { 1: line('tea'), 2: line('cup') } }
  sent = []
  meanwhile = {}
  // The record is shared by the whole module. If sheet 7 stayed in it, opening 7 again would reuse
  // its unsaved counts and ticks.
  open.sheet = undefined
  store.set('my_email', 'me@shop.test')
  Object.assign(pos, {
    ...counting,
    ...opening,
    ...completing,
    set_scan_target: vi.fn(),
    inventory_order_list: vi.fn(),
    getsearch_inventory: vi.fn(),
    download_product: vi.fn(),
  })
  put(
    document.body,
    html`<div class="panel" id="chat"></div><div class="panel" id="inventory_list"></div><div class="panel" id="inventory_order"></div><div id="inventory_lines"><div id="inventory_item_html"></div></div>
    <button id="inventory_lines_tab"></button><input id="inventory_search"><input id="inventory_searchorderinfo"><p id="inventory_last"></p><ul id="inventory_unknown_html"></ul>`,
  )
  // The hook in `meanwhile` runs before the fake service changes anything, but the fields are
  // already made by then. A scan in the hook therefore can't get into the save that is on its way.
  vi.spyOn(service, 'post').mockImplementation(async (todo, fields = {}) => {
    meanwhile[todo]?.()
    // The same lines are given for whatever id is asked, so sheets 7 and 8 share one stored record
    // here.
    if (todo === 'inventory_order_detail') {
      const { lines, ...about } = stored
      const id = fields.inventory_order_id
      const sheet = {
        ...about,
        id,
        inventory_no: `IN${id}`,
        title_name: '',
        item_qty: 2,
        item_list_json: JSON.stringify(lines),
      }
      return { ok: true, status: 300, inventory_list: [sheet] } as Reply
    }
    sent.push([todo, fields])
    // A save replaces the whole list of lines, not only the ones that were counted.
    if (todo === 'save_inventory') stored.lines = JSON.parse(fields.item_list_json as string)
    if (todo === 'comp_inventory') stored.status = 11
    return { ok: true, status: 300 }
  })
  // `countCodes` counts only while this panel is in sight; otherwise it refuses the codes with a
  // notice.
  panels.open('inventory_order')
  await opening.inventory_order_detail('7')
})

const scan = (...codes: string[]) => codes.forEach(counting.inventory_search)

it('saves the counts, and keeps those that are made during the save', async () => {
  scan('tea', 'tea', 'cup', 'gone')
  // The microtask is queued before the reply is, so the third tea is counted after the request has
  // left but before the save goes on. The service gets 2, the sheet shows 3.
  meanwhile.save_inventory = () => queueMicrotask(() => scan('tea'))
  await saving.save_inventory('7')
  expect([counts(), shown()]).toEqual([
    [2, 1],
    [3, 1],
  ])
  expect(document.querySelector('#inventory_unknown_html')!.textContent).toContain('gone')

  // The page is loaded again.
  open.sheet = undefined
  // The service still has 2 for tea. The 3 comes from the unsaved counts in the store, which
  // `withCounts` lays over the stored lines.
  await opening.inventory_order_detail('7')
  expect(shown()).toEqual([3, 1])
})

it('completes a sheet with everything that was counted, and corrects only what staff left ticked', async () => {
  scan('tea')
  // The cup is scanned while staff wait for the completion. Once they can go on, the sheet no
  // longer accepts counts, so the code is named in an error instead of being counted.
  meanwhile.comp_inventory = () => scan('cup')
  await completing.comp_inventory('7')
  expect([counts(), sent.map(([todo]) => todo)]).toEqual([
    [1, ''],
    ['save_inventory', 'comp_inventory'],
  ])
  expect(document.querySelector('.toast.error')!.textContent).toContain('not counted')

  // A line without a count isn't ticked: its stock would become 0.
  const ticks = () => [...document.querySelectorAll('.select_inventory')].map((box) => box.getAttribute('aria-checked'))
  expect(ticks()).toEqual(['true', 'false'])
  // Each click turns the present tick around, so true and false become false and true. The redraw
  // after it must keep these choices, which live in `ticks` and not in the page.
  for (const key of [1, 2])
    completing.on_select_inventory_click(document.querySelector(`.select_inventory[data-key="${key}"]`)!)
  show_inventory_item()
  expect(ticks()).toEqual(['false', 'true'])
  await completing.on_inventory_stock_click()
  // Only the cup is ticked and its count is empty. `Number('')` is 0, so it is one product to
  // change and also one that is set to 0.
  expect(window.confirm).toHaveBeenLastCalledWith(expect.stringMatching(/stock changes: 1.*set to 0: 1/))
  expect(sent.at(-1)).toEqual(['inventory_stock', expect.objectContaining({ key_array: ['2'] })])
})

it('completes a sheet that is still being saved, with what was counted since', async () => {
  scan('tea')
  const saved = saving.save_inventory('7')
  // The first save has left with tea alone. The cup is still unsaved when the completion starts,
  // so a second save must go out before `comp_inventory`.
  scan('cup')
  await Promise.all([saved, completing.comp_inventory('7')])
  expect([counts(), sent.map(([todo]) => todo)]).toEqual([
    [1, 1],
    ['save_inventory', 'save_inventory', 'comp_inventory'],
  ])
})

it('asks before a sign-out about each sheet, again about what is scanned while one is saved, and shows none', async () => {
  scan('tea')
  await opening.inventory_order_detail('8')
  scan('cup')
  const asked: string[] = []
  // `push` gives the new length, which is never 0 here, so each question is answered with yes
  // while its text from the # on is noted.
  vi.mocked(window.confirm).mockImplementation((question) => !!asked.push(/#.*/.exec(question!)![0]))
  // The extra cup is scanned only when exactly two questions have been asked. That makes sheet 8
  // unsaved once more and leads to the third question, but not to a fourth.
  meanwhile.save_inventory = () => asked.length === 2 && queueMicrotask(() => scan('cup'))
  expect(await opening.leave_stocktake()).toBe(true)
  expect([asked, sent.map(([, fields]) => fields.inventory_order_id)]).toEqual([
    ['#IN7 ', '#IN8 ', '#IN8 '],
    ['7', '8', '8'],
  ])
  expect([counts()[1], store.get('stocktake_counts'), open.sheet!.about.id]).toEqual([2, {}, '8'])
})

it('saves counts for which the device has no room, also before a sign-out', async () => {
  const full = leaveRoom(0)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  scan('tea')
  expect(shown()).toEqual([1, ''])
  expect(document.querySelector('.toast.error')!.textContent).toContain('no room')
  // `sheetsToSave` also looks at the open sheet itself, so the count reaches the service although
  // the store couldn't take it.
  expect([await opening.leave_stocktake(), counts()]).toEqual([true, [1, '']])
  full.mockRestore()
})

it('lets staff go on after a while when a save gets no answer', async () => {
  scan('tea')
  let giveUp = (_: Reply) => {}
  vi.mocked(service.post).mockReturnValueOnce(
    new Promise((done) => {
      giveUp = done
    }),
  )
  const saved = saving.save_inventory('7')
  // Timers set from here on run on fake time. The two steps show that the wait still lasts at 14
  // seconds and has ended by 16; the cup, held back meanwhile, is then counted.
  vi.useFakeTimers()
  const left = opening.leave_stocktake()
  scan('cup')
  await vi.advanceTimersByTimeAsync(14_000)
  expect([document.querySelector('.preloader-overlay'), shown()]).toEqual([expect.anything(), [1, '']])
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  expect([await left, document.querySelector('.preloader-overlay'), shown()]).toEqual([false, null, [1, 1]])
  expect(store.get('stocktake_counts')[7]!.counts).toEqual({ 1: 1, 2: 1 })
  // Settles the hanging request, so that the save ends within this test.
  giveUp({ status: 0, lost: true })
  await saved
})

it('says how many counts of this device a sheet lacks that was completed elsewhere', async () => {
  scan('tea', 'cup')
  // Any status other than 0 closes a sheet to counting. `dropLate` then empties both unsaved
  // counts and reports 2.
  stored.status = 20
  await opening.inventory_order_detail('7')
  expect(document.querySelector('.toast.warning')!.textContent).toContain('2 counts')
  expect(store.get('stocktake_counts')).toEqual({})
})

it('names counts that another device has saved too, once, and none that its own unanswered save has stored', async () => {
  scan('tea', 'cup')
  // The service stores the counts but the answer is lost, so this device can't tell whether its
  // save arrived.
  vi.mocked(service.post).mockImplementationOnce(async (_, fields = {}) => {
    stored.lines = JSON.parse(fields.item_list_json as string)
    return { status: 0, lost: true }
  })
  await saving.save_inventory('7')
  vi.mocked(window.alert).mockClear()
  scan('cup')
  await opening.inventory_order_detail('7')
  expect(window.alert).not.toHaveBeenCalled()

  scan('tea')
  stored.lines[1]!.inventory_qty = '4'
  // The stored 4 is neither a count that this device knows nor its own 2, so the first opening
  // names tea. `countedElsewhere` then remembers the 4, and the second opening stays silent.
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
  // With no as the answer the sign-out still goes ahead, and the service keeps its empty counts.
  expect(counts()).toEqual([answer ? 1 : '', ''])
})

it('asks nobody but the colleague who counted whether to save the counts of a sheet', async () => {
  scan('tea')
  const kept = store.get('stocktake_counts')
  open.sheet = undefined
  // The kept counts carry the first colleague's address in `by`, so neither opening a sheet may
  // offer, merge or remove them.
  store.set('my_email', 'another@shop.test')
  await opening.inventory_order_detail('7')
  await opening.on_inventory_order_detail_click({ dataset: { id: '8' } } as never)
  expect(window.confirm).not.toHaveBeenCalled()
  expect(store.get('stocktake_counts')).toEqual(kept)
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
  // Sheet 7 was opened before the shop was chosen. Sheet 8 gets its unsaved record now, with
  // warehouse 11, and keeps it when it is opened again under warehouse 22.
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

it('opens the sheet again when the page was loaded anew, or says that it is closed', async () => {
  const reload = () => {
    open.sheet = undefined
    panels.open('chat')
    return opening.restore_sheet()
  }
  await reload()
  scan('tea')
  expect([panels.isOpen('inventory_order'), shown()]).toEqual([true, [1, '']])

  // A lost answer leaves staff in the chat panel but doesn't forget the sheet: the next reload
  // opens it again.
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
  // This needs no `await`: the handler reaches the alert and returns before its first asynchronous
  // step, so nothing is asked or sent.
  completing.on_comp_inventory_click()
  expect(window.alert).toHaveBeenCalledWith(expect.stringContaining('"1o" of tea'))
  expect(sent).toEqual([])
})
