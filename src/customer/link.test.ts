/*
 * Checks when the customer display drops a sale because its till has gone quiet. Messages go in
 * through `hear` as raw JSON, fake timers move the clock, and the mocked `reactions` record what
 * would reach the page. `link.ts` keeps its pairing and timers in module state, so each test uses
 * a channel of its own.
 */
import { beforeEach, expect, it, type MockInstance, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { realtime } from '../lib/service/realtime.ts'
import { session, store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { hear, link, startLink } from './link.ts'

const sale = '{"type":"cartupdate","qtytotal":"2","mem_name":"Chan"}'
/**
 * Differs from `sale` in the quantity, so it can't pass for the repeated `cartupdate` that counts
 * as an answer.
 */
const next = '{"type":"cartupdate","qtytotal":"3","mem_name":"Chan"}'

const shown = vi.fn()
const closed = vi.fn()
let asked: MockInstance

beforeEach(() => {
  vi.useFakeTimers()
  pos.close_keypad = vi.fn()
  put(document.body, html`<dialog id="popup"></dialog>`)
  // Without this class or an open popup, `checkTill` returns before it asks anything.
  document.body.classList.add('selling')
  asked = vi.spyOn(realtime, 'publish').mockResolvedValue()
  link.reactions = { cartupdate: ({ mem_name }) => shown(mem_name), cleanmsg: closed }
})

it('shows no sale of a till that has fallen silent, unless it is an earlier one that never answers', async () => {
  hear('{"type":"connention","channelcode":"teahouse_1"}')

  hear(sale)
  await vi.advanceTimersByTimeAsync(25_000)
  expect(asked).toHaveBeenLastCalledWith('teahouse_1', expect.stringContaining('connentionok'))
  // An older till never answers the display, so its silence clears nothing.
  hear(next)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown).toHaveBeenLastCalledWith('Chan')

  hear(sale)
  await vi.advanceTimersByTimeAsync(21_000)
  // The question went out after 20 seconds. The same text again is the answer, so from here on
  // silence counts: 20 seconds of quiet plus 10 of patience end between the next two checks.
  hear(sale)
  await vi.advanceTimersByTimeAsync(29_000)
  expect(shown).toHaveBeenLastCalledWith('Chan')
  await vi.advanceTimersByTimeAsync(2000)
  expect(shown).toHaveBeenLastCalledWith('')
})

it('empties the display and closes its prompt when the till loses the network before the first question', async () => {
  hear('{"type":"connention","channelcode":"teahouse_2"}')
  // `cartlines` alone proves that this till can answer, so no question has to be answered first.
  hear('{"type":"cartlines","channelcode":"teahouse_2"}')
  hear(sale)
  closed.mockClear()
  await vi.advanceTimersByTimeAsync(31_000)
  expect(shown).toHaveBeenLastCalledWith('')
  expect(closed).toHaveBeenCalledOnce()
})

it('shows no sale of a till that went away while the display itself had no link', async () => {
  const connect = vi.spyOn(realtime, 'connect').mockResolvedValue()
  pos.mark_link = vi.fn()
  store.set('store_id', '1536')
  store.set('store_name', 'teahouse')
  session.set('display_number', '12345')
  session.set('mainchannelcode', 'teahouse_3')
  startLink()
  hear('{"type":"cartlines","channelcode":"teahouse_3"}')
  hear(sale)
  await vi.advanceTimersByTimeAsync(5000)
  // Connecting restarts the wait, because a sale was already heard: the question goes out at 25
  // seconds and the display empties at 35, one before the check.
  connect.mock.calls[0]![0].onConnected()
  await vi.advanceTimersByTimeAsync(31_000)
  expect(shown).toHaveBeenLastCalledWith('')
})
