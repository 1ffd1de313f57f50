/*
 * Drives mirror_cart with a fake clock and a service that answers only when a test calls `answer`,
 * so that the sale can change while a view is on its way. What mirror.ts remembers as sent and
 * told carries over from one test to the next, so their order matters.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Totals } from '../checkout/totals.ts'
import { html, put, putList } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { realtime } from '../lib/service/realtime.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { changeSale } from '../sale/sale.ts'
import { leave_mirror, mirror_cart } from './mirror.ts'

/**
 * Resolves the latest post. Until then mirror_cart is still sending, and starts no second post.
 */
let answer: (reply: Reply) => void = () => {}
const views = () => vi.mocked(service.post).mock.calls.map(([, view]) => view!.carthtml)
const sell = (line: string) => {
  putList(el('cartarea'), [html`<li>${line}</li>`])
  mirror_cart()
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(service, 'post').mockImplementation(() => new Promise((done) => (answer = done as typeof answer)))
  pos.publish_to_display = vi.fn()
  put(document.body, html`<ul id="cartarea"></ul>`)
  // With a paired display, untilDrawn pauses for 20 ms and not for a second, so steps of 100 ms
  // are enough.
  store.set('myipad', 'teahouse12345')
  changeSale({ totals: { grand: '9.0' } as Totals })
})

it('sends one view at a time, the newest next, and none twice', async () => {
  sell('tea')
  sell('two teas')
  await vi.advanceTimersByTimeAsync(100)
  sell('three')
  sell('four')
  await vi.advanceTimersByTimeAsync(100)
  // The first line was replaced during the pause, so it is never sent. In the same way, "three"
  // gives way to "four" while this post is open.
  expect(views()).toEqual(['<li>two teas</li>'])
  answer({ status: 300, ok: true })
  await vi.advanceTimersByTimeAsync(100)
  answer({ status: 300, ok: true })
  sell('four')
  await vi.advanceTimersByTimeAsync(100)
  expect(views()).toEqual(['<li>two teas</li>', '<li>four</li>'])
  expect(pos.publish_to_display).toHaveBeenCalledTimes(2)
  // The service still has the view: only the display is told again.
  mirror_cart(true)
  await vi.advanceTimersByTimeAsync(100)
  expect([views().length, vi.mocked(pos.publish_to_display).mock.calls.length]).toEqual([2, 3])
})

it('sends a view again if its answer was lost, so that no paid sale stays on the display', async () => {
  sell('paid')
  await vi.advanceTimersByTimeAsync(100)
  answer({ status: 0, lost: true })
  // The lost answer clears `sent`, so the same view counts as new when the retry comes after 2000
  // ms.
  await vi.advanceTimersByTimeAsync(3000)
  expect(views()).toEqual(['<li>paid</li>', '<li>paid</li>'])
  answer({ status: 300, ok: true })
  await vi.advanceTimersByTimeAsync(3000)
  expect(views()).toHaveLength(2)
})

it('tells the display of a changed line before the service has the cart', async () => {
  const published = vi.spyOn(realtime, 'publish').mockResolvedValue()
  realtime.started = true
  const show = async (...lines: string[]) => {
    putList(
      el('cartarea'),
      lines.map((line) => html`<li>${line}</li>`),
    )
    mirror_cart()
    await vi.advanceTimersByTimeAsync(1000)
  }
  await show('tea', 'cup')
  await show('tea', 'two cups')
  await show('tea', 'two cups')
  // The display had no link for a while, and the service is slow to take the cart.
  mirror_cart(true)
  await vi.advanceTimersByTimeAsync(1000)
  // Nine characters a thousand times make 9000, above the limit of 8000, so this change isn't told
  // ahead.
  await show('tea', 'many cups'.repeat(1000))
  realtime.started = false
  const told = published.mock.calls.map(([, message]) => JSON.parse(message))
  expect(told.map(({ carthtml }) => carthtml)).toEqual([
    '<li>tea</li><li>cup</li>',
    '<li>two cups</li>',
    '<li>tea</li><li>two cups</li>',
  ])
  // The second message has the markup of the changed line only, but the codes of both, which give
  // the display the whole cart in order.
  expect(told[1].lines.split(' ')).toHaveLength(2)
  expect(views()).toEqual(['<li>tea</li><li>cup</li>'])
  answer({ status: 300, ok: true })
  await vi.advanceTimersByTimeAsync(1000)
  // Once the service has the first cart, the display is told the name it already got with the
  // first message.
  expect(vi.mocked(pos.publish_to_display).mock.lastCall![0].view).toBe(told[0].view)
})

it('shows no sale any more once another page sells, although the display asks for one', async () => {
  // Nothing sets isReplaced back, so this test has to stay the last one.
  leave_mirror()
  sell('of the customer before')
  mirror_cart(true)
  await vi.advanceTimersByTimeAsync(3000)
  expect(views()).toEqual([])
  expect(pos.publish_to_display).not.toHaveBeenCalled()
})
