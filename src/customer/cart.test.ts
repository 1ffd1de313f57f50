/*
 * Checks what reaches the customer's page when carts are announced faster than the service
 * answers, when an answer is lost, or when lines arrive ahead of the cart. Each test replaces
 * `service.post` and reads the page. The page is new for each test, but the variables of cart.ts,
 * such as `newest` and `ahead`, last from one test to the next.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Heard } from '../display/messages.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { fingerprint } from '../lib/store/fingerprint.ts'
import { session } from '../lib/store/store.ts'
import { showLines, showSale } from './cart.ts'

const ids = ['grandtotal', 'mem_tel', 'gpt_area', 'upt_area', 'late']
beforeEach(() =>
  put(
    document.body,
    html`<ul id="cartarea"></ul><div id="price_option_area"></div>${ids.map((id) => html`<p id="${id}"></p>`)}`,
  ),
)

/**
 * Without a quantity `fetchCart` wouldn't ask the service at all, so the default is 1.
 */
const message = (fields: object) =>
  ({ type: 'cartupdate', qtytotal: '1', mem_tel: '', mem_email: '', ...fields }) as Heard

it('shows the newest sale, whichever answer comes last', async () => {
  const answers: ((carthtml: string) => void)[] = []
  vi.spyOn(service, 'post').mockImplementation(
    () => new Promise((done) => answers.push((carthtml) => done({ status: 200, ok: true, carthtml } as Reply))),
  )
  // `showSale` runs up to its `post` without a pause, so both requests are out before either is
  // answered. The second message is then `newest`, and the answer to the first is dropped.
  const shown = [showSale(message({ grand_total: '10.0' })), showSale(message({ grand_total: '1234.5' }))]
  answers[1]!('<li><b>new</b></li>')
  answers[0]!('<li><b>old</b></li>')
  await Promise.all(shown)
  expect(el('cartarea').textContent).toBe('new')
  expect(el('grandtotal').textContent).toBe('$  1,234.50')
})

it('asks again for a sale whose answer is lost, and says so meanwhile', async () => {
  vi.useFakeTimers()
  const lost = { status: 0, lost: true } as const
  vi.spyOn(service, 'post')
    .mockResolvedValueOnce(lost)
    .mockResolvedValueOnce({ status: 200, ok: true, carthtml: '<li><b>tea</b></li>' } as Reply)
  // The leading number decides: 0 hides the points received, -5 shows the points used.
  const shown = showSale(message({ order_pt_get: '0 積分', order_pt_use: ' -5 積分' }))
  // By now the lost answer is handled, but the pause of 2000 ms before the next request still
  // runs.
  await vi.advanceTimersByTimeAsync(100)
  expect(el('late').hidden).toBe(false)
  await vi.runAllTimersAsync()
  await shown
  vi.useRealTimers()
  expect(el('cartarea').textContent).toBe('tea')
  expect(['late', 'gpt_area', 'upt_area'].map((id) => el(id).hidden)).toEqual([true, true, false])
})

it('shows a changed line before the service has the cart, and fetches what it could not show', async () => {
  const [tea, cup, jar, lid] = ['tea', 'cup', 'jar', 'lid'].map((name) => `<li>${name}</li>`) as [string, ...string[]]
  const fetched = vi
    .spyOn(service, 'post')
    .mockImplementation(async () => ({ status: 200, ok: true, carthtml: tea + cup }) as never)
  const ahead = (view: string, carthtml: string, lines: (string | undefined)[], channelcode = 'till_1') =>
    showLines(message({ view, carthtml, channelcode, lines: lines.map((line) => fingerprint(line!)).join(' ') }))
  const shown = () => [el('cartarea').textContent, fetched.mock.calls.length]
  session.set('mainchannelcode', 'till_1')
  await showSale(message({}))
  expect(shown()).toEqual(['teacup', 1])

  // Only the jar brings its markup; the tea is known from the cart just fetched. View b names
  // another till than `mainchannelcode`, so it must change nothing.
  ahead('a', jar!, [tea, jar])
  ahead('b', tea, [tea], 'till_2')
  expect(shown()).toEqual(['teajar', 1])
  await showSale(message({ view: 'a' }))
  expect(shown()).toEqual(['teajar', 1])

  // The display draws view c at once, but has to fetch view d. Then c has left the screen, and must be fetched.
  ahead('c', '', [tea])
  // No message has brought the lid's markup, so the tea of view c stays on the page.
  ahead('d', '', [tea, lid])
  expect(shown()).toEqual(['tea', 1])
  await showSale(message({ view: 'd' }))
  await showSale(message({ view: 'c' }))
  expect(shown()).toEqual(['teacup', 3])
})
