/*
 * Runs the saving and fetching of a staff member's settings, search words and held carts against a
 * mocked `service.post`. The tests fill the store and a small settings form, let the mock answer,
 * and then look at the store, the fields and the order of the commands sent. `staff-state.ts`
 * calls its own functions through `pos`, so the real ones are put there and other steps are
 * silenced. Its module variables, such as `isSeen`, outlast a test: that a save asks the service
 * first depends on `terminal_state` being absent from the store.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { cleanbookmark, mark_held_carts, show_held_carts } from '../cart/held-carts.ts'
import { html, put } from '../lib/page/html.ts'
import { page } from '../lib/page/leaving.ts'
import { el, enter } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { fingerprints } from '../lib/store/fingerprint.ts'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { resume, wipe } from '../sign-in/unsettled.ts'
import { download_tmp, staffStateRows, upload_tmp } from './staff-state.ts'

// Without these rows, `enter` would change a field but `keepChoice` would not hear of it, and the
// service's settings would replace the choice.
listen(staffStateRows)

// Nobody waits in a test.
vi.mock(import('../lib/wait.ts'), async (real) => ({ ...(await real()), pause: async () => {} }))

const stored = {
  ok: true,
  status: 200,
  keyword: '["茶"]',
  bookmark: '',
  item_col: '3',
  drawer_id: '32',
  print_qty: '{"receipt_qty":"2","receipt_title1":"Copy"}',
  lang: '_en',
}

/** The service has no state, or something is wrong with it. */
const refused = (status: number): Reply => ({ status, refused: true })

const held = { cartlist: {}, save_date: '2024-3-5 9:7:3:', searchmeminfo: '', total_product: 1 }

/** Answers each download with `reply` once `meanwhile` is over, and accepts each upload. */
function serviceAnswers(reply: Reply, meanwhile?: () => unknown) {
  // Holds just the commands that this implementation answers. Replies queued with
  // `mockResolvedValueOnce` come first and leave no entry here. A second call of `serviceAnswers`
  // starts a new list, and the earlier one gets no more entries.
  const sent: string[] = []
  vi.spyOn(service, 'post').mockImplementation(async (todo) => {
    sent.push(todo)
    if (todo === 'upload_tmp') return { ok: true, status: 200 }
    await meanwhile?.()
    return reply
  })
  return sent
}

beforeEach(() => {
  const others = ['change_clang_active', 'show_keywords', 'update_cart', 'show_payment_methods', 'updateAmount']
  // `download_tmp` saves through `pos.upload_tmp` and tries again through `pos.download_tmp`, so
  // both must be the real functions for the order of commands to mean anything.
  Object.assign(pos, silent(...others), { upload_tmp, download_tmp, show_held_carts, mark_held_carts })
  put(
    document.body,
    html`<select id="receipt_qty"><option>1</option><option>2</option></select><input id="receipt_title1" value="商戶存根">
      <p class="receipt_title1" hidden></p><div id="savelistarea"></div>
      <select id="item_col"><option>6</option><option>3</option></select><select id="drawer_id"><option>31</option><option>32</option></select>
      <select id="pos_lang"><option></option><option>_en</option></select>
      <select id="discard_floor"><option>0</option></select>`,
  )
  // With a word and a cart of its own, the device has something to save: after two equal refusals
  // `hasNone` becomes true, and an upload follows.
  store.set('savekeyword', ['local'])
  store.set('savecartlist', [held])
})

const lists = () => [store.get('savekeyword'), store.get('savecartlist')]

it("joins the lists of a device that is new to the staff member, and takes the service's settings", async () => {
  const sent = serviceAnswers(stored)
  await download_tmp()
  // The state is stored with the service's lists, not the joined ones. So `local` and `held` count
  // as changes, and the upload follows the download.
  expect(sent).toEqual(['download_tmp', 'upload_tmp'])
  expect(lists()).toEqual([['茶', 'local'], [held]])
  const ids = ['receipt_qty', 'receipt_title1', 'item_col', 'drawer_id']
  expect(ids.map((id) => el(id).value)).toEqual(['2', 'Copy', '3', '32'])
  expect(document.querySelector<HTMLElement>('.receipt_title1')!.hidden).toBe(false)
  expect(store.get('clang')).toBe('_en')

  // The upload has stored both 茶 and `local` as known to the service. Now that its list lacks
  // them, they were removed elsewhere, and 別處 alone is left.
  serviceAnswers({ ...stored, keyword: '["別處"]' } as Reply)
  await download_tmp()
  expect(lists()).toEqual([['別處'], [held]])
})

it.each([
  ['drawer_id', '31'],
  ['item_col', '6'],
  ['receipt_title1', 'Mine'],
  ['pos_lang', ''],
])("keeps what staff choose before the service's settings come, and takes over the others: %s", async (id, own) => {
  // The choice is made while the answer is on its way. `takeOver` first shows all the service's
  // settings and then puts back what `chosen` holds, so the three other fields change and this one
  // doesn't.
  const sent = serviceAnswers(stored, () => enter(id, own))
  await download_tmp()
  const settings = { drawer_id: '32', item_col: '3', receipt_title1: 'Copy', pos_lang: '_en' }
  const now = Object.fromEntries(Object.keys(settings).map((id) => [id, el(id).value]))
  expect(now).toEqual({ ...settings, [id]: own })
  expect(store.get('clang')).toBe(now.pos_lang)
  // A change of `drawer_id` or `item_col` also starts a save from its row, which the test has no
  // promise for. So it waits until the last command is an upload.
  await vi.waitFor(() => expect(sent.at(-1)).toBe('upload_tmp'))
  // The receipt fields are sent as one object in `print_qty`. They are spread out here, so that
  // `receipt_title1` can be compared beside the other fields.
  const { print_qty, ...saved } = vi.mocked(service.post).mock.lastCall![1]!
  expect({ ...saved, ...(print_qty as object) }).toMatchObject(now)
})

it.each([
  ['here already', html`<option>31</option>`, '31'],
  ['still on their way', html``, '42'],
])("takes no drawer of the shop where staff worked last, if this shop's are %s", async (_, drawers, chosen) => {
  put(el('drawer_id'), drawers)
  serviceAnswers({ ...stored, drawer_id: '42' })
  await download_tmp()
  expect(el('drawer_id').value).toBe(chosen)
})

it('keeps the drawer that staff chose before their settings came, also while the list is on its way again', async () => {
  put(el('drawer_id'), html`<option>31</option>`)
  // The list is replaced after the choice, as when the drawers are fetched again. The service's 42
  // comes last and still must not win over 31.
  const sent = serviceAnswers({ ...stored, drawer_id: '42' }, () => {
    enter('drawer_id', '31')
    put(el('drawer_id'), html`<option value="31">…</option>`)
  })
  await download_tmp()
  expect(el('drawer_id').value).toBe('31')
  await vi.waitFor(() => expect(sent.at(-1)).toBe('upload_tmp'))
  expect(vi.mocked(service.post).mock.lastCall![1]).toMatchObject({ drawer_id: '31' })
})

it('lists the held carts as they are now, so that nobody opens or deletes another one than they tap', async () => {
  // Draws one row for `held`. The service's cart then goes before it in the store, so a row left
  // from this drawing would stand for the wrong position.
  show_held_carts()
  serviceAnswers({ ...stored, bookmark: JSON.stringify([{ ...held, total_product: 7 }]) } as Reply)
  await download_tmp()
  // The order matters: 7 goods from the service, then 1 from here. The `s` flag lets the dot match
  // line breaks between the rows.
  expect(el('savelistarea').textContent).toMatch(/: 7 件.*: 1 件/s)
})

it('starts with parked carts that nobody can read, and opens none of them', async () => {
  const tea = { item_qty: 1, item_name: '茶' }
  const carts = [null, {}, { cartlist: { 'A-1': null } }, { cartlist: 'x', save_date: 5 }, { cartlist: { 'A-1': tea } }]
  serviceAnswers({ ...stored, bookmark: JSON.stringify(carts) } as Reply)
  await download_tmp()
  expect(pos.show_payment_methods).toHaveBeenCalled()
  const rows = [...el('savelistarea').querySelectorAll<HTMLButtonElement>('.opensetcart')]
  // The sixth row is this device's own `held`, which `joined` puts after the service's five. Its
  // `cartlist` is empty, so the cart with tea is the one row that can be opened.
  expect(rows.map(({ disabled }) => disabled)).toEqual([true, true, true, true, false, true])
})

it('keeps a list aside that nobody can read, for the next parked cart takes its place', async () => {
  serviceAnswers({ ...stored, bookmark: '[{"cartlist":{"A-' } as Reply)
  await download_tmp()
  // The second download brings the same text, which `keepUnreadable` finds stored already. So
  // staff are alerted once, not at each start.
  await download_tmp()
  expect(store.get('unreadable_savecartlist')).toBe('[{"cartlist":{"A-')
  expect(vi.mocked(window.alert).mock.calls).toHaveLength(1)
  expect(store.get('savecartlist')).toEqual([held])
})

it.each([
  ['no answer comes', { status: 0, lost: true }, ['download_tmp', 'download_tmp']],
  ['the login has ended, which staff are told elsewhere', { status: 0, over: true }, ['download_tmp']],
  [
    'the service has no state, which then gets this one once',
    refused(500),
    ['download_tmp', 'download_tmp', 'upload_tmp'],
  ],
] as const)('keeps the held carts and goes on when %s', async (_, reply, commands) => {
  const sent = serviceAnswers(reply)
  // Staff agree to try again once and then decline. If they always agreed, a lost answer would
  // make `download_tmp` call itself without end.
  vi.mocked(window.confirm).mockReturnValueOnce(true).mockReturnValue(false)
  await download_tmp()
  await vi.waitFor(() => expect(sent).toEqual(commands))
  expect(lists()).toEqual([['local'], [held]])
  expect(pos.show_payment_methods).toHaveBeenCalled()
})

it('gives the service no state from a device that has nothing of its own, until staff save something', async () => {
  store.set('savekeyword', [])
  store.set('savecartlist', [])
  // Two refusals mean that the service has no state, but with both lists empty `hasNone` stays
  // false and the download ends without a save.
  const sent = serviceAnswers(refused(500))
  await download_tmp()
  expect(sent).toEqual(['download_tmp', 'download_tmp'])
  await upload_tmp()
  // The save that staff ask for has no state to go by, so it asks twice again. Then it does send,
  // even with empty lists.
  expect(sent.slice(2)).toEqual(['download_tmp', 'download_tmp', 'upload_tmp'])
})

it('replaces no carts that were parked elsewhere, though the service could not give them at first', async () => {
  const elsewhere = { ...held, total_product: 7 }
  const sent = serviceAnswers({ ...stored, bookmark: JSON.stringify([elsewhere]) } as Reply)
  // Just the first request is refused. The second gets the carts, so the refusal was a fault: had
  // it counted at once, the upload would have replaced `elsewhere` with `held` alone.
  vi.mocked(service.post).mockResolvedValueOnce(refused(500))
  await download_tmp()
  expect(lists()).toEqual([
    ['茶', 'local'],
    [elsewhere, held],
  ])

  // Two different refusals don't show whether the service has a state.
  store.remove('terminal_state')
  // `ask` turns refusals with unequal statuses into a lost answer. The save then sends nothing,
  // and an upload would show in `sent`, which is emptied first.
  for (const status of [500, 503]) vi.mocked(service.post).mockResolvedValueOnce(refused(status))
  sent.length = 0
  await upload_tmp()
  expect(sent).toEqual([])
})

it('tells staff when the service refuses to give a state and to take one, and still replaces none later', async () => {
  const sent = serviceAnswers(stored as Reply)
  // The service refuses two requests for its state, and then a save.
  for (let at = 0; at < 3; at++) vi.mocked(service.post).mockResolvedValueOnce(refused(500))
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  await download_tmp()
  expect(window.confirm).toHaveBeenCalledOnce()
  await upload_tmp()
  // The refused save has reset `hasNone` and stored no `terminal_state`. So the next one asks
  // again, now gets the state, joins it and uploads. The three refused requests are not in this
  // list.
  expect(sent).toEqual(['download_tmp', 'upload_tmp'])
})

it.each([
  ['0', 0],
  ['2', 1],
])('prices the cart again only if it was priced with another rounding: %s', async (discard_floor, times) => {
  // The page offers just 0 at first. For 2, `choose` adds the option and the value changes from 0
  // to 2, so the cart is priced again; 0 leaves it as it was.
  serviceAnswers({ ...stored, discard_floor } as Reply)
  await download_tmp()
  expect(pos.update_cart).toHaveBeenCalledTimes(times)
})

it('joins the parked carts after a power cut: the paid one is back here, and the service has newer ones', async () => {
  const [paid, sold, parked] = ['1', '2', '3'].map((save_date) => ({ ...held, save_date }))
  store.set('savecartlist', [sold!])
  serviceAnswers({ ...stored, bookmark: JSON.stringify([sold]) } as Reply)
  await download_tmp()
  // As after a power cut, the store is back at an older list, while `terminal_state` still names
  // `sold` as known to the service.
  store.set('savecartlist', [sold!, paid!])
  serviceAnswers({ ...stored, bookmark: JSON.stringify([paid, parked]) } as Reply)
  await download_tmp()
  // `sold` was known to the service and is gone there, so it is dropped. `paid` is on both sides
  // and is listed once. `parked` is new and was not removed here, so it is added.
  expect(store.get('savecartlist')).toEqual([paid, parked])
})

it.each([
  ['is sold on another till', { paid: 1 }, { paid: 1 }],
  ['waits in the list', {}, { later_code: 'abc456' }],
])(
  'lists a parked cart once whose sale went on under another code that the service never heard of, if it %s',
  async (_, there, then) => {
    const parked = { ...held, sale_code: 'abc123' }
    // Older versions of the page stored plain fingerprints. Without one, the answer to the save was lost.
    for (const savecartlist of [fingerprints([parked]).join(' '), '']) {
      store.set('terminal_state', { savecartlist })
      store.set('savecartlist', [{ ...parked, later_code: 'abc456' }])
      // Both copies must get the same name in `joined`, though one has `later_code` and the other
      // may be paid. `furtherOn` then takes the service's copy if it is paid, and otherwise the
      // one from here.
      serviceAnswers({ ...stored, bookmark: JSON.stringify([{ ...parked, ...there }]) } as Reply)
      await download_tmp()
      expect(store.get('savecartlist')).toEqual([{ ...parked, ...then }])
    }
  },
)

it('brings back no cart that was removed here, though the service has not heard of that when staff sign in again', async () => {
  // With a silent upload, the service never learns of the removal and still lists `held`. Only
  // what `removedCarts` remembers past `wipe` and `resume` can keep the cart away.
  Object.assign(pos, silent('upload_tmp'))
  cleanbookmark()
  store.set('savecartlist', [{ ...held, total_product: 2 }])
  wipe()
  resume('')
  serviceAnswers({ ...stored, bookmark: JSON.stringify([held]) } as Reply)
  await download_tmp()
  expect(store.get('savecartlist')).toEqual([{ ...held, total_product: 2 }])
})

it('deletes no parked carts at the service if that fails to give them after a power cut', async () => {
  // A stored state shows that the service has had one, so two refusals are a fault. Without it,
  // the search word `local` would be enough to set `hasNone`, and the empty cart list would be
  // uploaded.
  store.set('terminal_state', { savecartlist: '' })
  store.set('savecartlist', [])
  const sent = serviceAnswers(refused(500))
  vi.mocked(window.confirm).mockReturnValue(false)
  await download_tmp()
  expect(sent).toEqual(['download_tmp', 'download_tmp'])
})

it('saves no outdated carts while the page is loaded anew after a power cut', async () => {
  serviceAnswers({ ...stored, bookmark: JSON.stringify([held]) } as Reply)
  await download_tmp()
  // The changed list makes the answer outdated, so `fetchState` reports newer data here and a save
  // is started. `storesNothing` stops that save before it sends the old, unpaid `held`.
  const sent = serviceAnswers({ ...stored, bookmark: JSON.stringify([{ ...held, paid: 1 }]) } as Reply, () => {
    store.set('savecartlist', [held, { ...held, total_product: 2 }])
    page.storesNothing = true
  })
  await download_tmp()
  expect(sent).toEqual(['download_tmp'])
})

it('saves nothing over a state that it has not seen', async () => {
  // A lost answer leaves it open what the service has, so the save ends after asking. The next one
  // gets the state, and sends 茶 joined with `local`.
  const sent = serviceAnswers({ status: 0, lost: true })
  await upload_tmp()
  expect(sent).toEqual(['download_tmp'])
  serviceAnswers(stored)
  await upload_tmp()
  expect(vi.mocked(service.post)).toHaveBeenLastCalledWith(
    'upload_tmp',
    expect.objectContaining({ savekeyword: '["茶","local"]', drawer_id: '32' }),
    { quiet: true },
  )
})

it('drops a reply that is older than a change made here', async () => {
  // Refused twice and then accepted, this first save stores `terminal_state` and sets `isSeen`.
  // From here on, saves go out without asking.
  serviceAnswers(refused(500))
  await upload_tmp()
  const sent = serviceAnswers(stored, async () => {
    store.set('savekeyword', ['local', 'new'])
    await upload_tmp()
  })
  await download_tmp()
  expect(store.get('savekeyword')).toEqual(['local', 'new'])
  // The first upload is the one made during the download. The second follows because the dropped
  // reply makes `fetchState` return `newer here`.
  expect(sent).toEqual(['download_tmp', 'upload_tmp', 'upload_tmp'])
})

it('saves one state after the other, so that the newest stays', async () => {
  serviceAnswers(refused(500))
  await upload_tmp()
  // Each request stays open until the test calls its entry here, so that two saves can overlap.
  const answers: ((reply: Reply) => void)[] = []
  vi.mocked(service.post)
    .mockClear()
    .mockImplementation(() => new Promise((answer) => answers.push(answer)))
  const parked = upload_tmp()
  // The first save has read its state by now, with `held` in it. The second reads the store when
  // its turn comes, and sends the empty list.
  store.set('savecartlist', [])
  const sold = upload_tmp()
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  // A lost answer must end the first save's turn too, or the second would wait for ever.
  answers[0]!({ status: 0, lost: true })
  await parked
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[1]!({ ok: true, status: 200 })
  await sold
  const lists = vi.mocked(service.post).mock.calls.map(([, fields]) => fields?.savecartlist)
  expect(lists).toEqual([JSON.stringify([held]), '[]'])
})
