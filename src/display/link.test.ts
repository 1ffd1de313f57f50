/*
 * Plays the display's part against the till's own modules: messages go in through
 * on_display_message or a caught subscription, and what the till sends is read from the mocked
 * realtime.publish. Whether an answer counts depends on state kept elsewhere, namely the awaited
 * kind in link.ts and the paired channel in the store. The awaited kind carries over between
 * tests, since the module is loaded once.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { settings } from '../installation.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { realtime } from '../lib/service/realtime.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import * as display from './index.ts'
import { on_display_message } from './link.ts'
import { goeasy_member_popup, ipadcleanmember } from './member-prompt.ts'
import { askForDisplay, watch_display } from './ownership.ts'
import { pair_display } from './pairing.ts'

const answer = (type: string, fields: object) => on_display_message(JSON.stringify({ type, ...fields }))

beforeEach(() => {
  // The display's modules call each other through pos. The stubs come last, so that they override
  // the real mirror_cart.
  Object.assign(pos, display, { addmyidfn: vi.fn(), chkuserfn: vi.fn(), mirror_cart: vi.fn() })
  vi.spyOn(realtime, 'publish').mockResolvedValue()
  // Without this, publish_to_display returns before it publishes anything.
  realtime.started = true
  store.set('myipad', 'teahouse12345')
  store.set('store_name', 'teahouse')
})

it('takes an account and a code only from the prompt that it has opened on the display', () => {
  const account = () => answer('returnemail', { maildata: '66000128' })
  account()
  expect(pos.addmyidfn).not.toHaveBeenCalled()

  goeasy_member_popup('member')
  // The cashier goes on with something else, and the prompt stays open on the display.
  ipadcleanmember()
  // The member prompt awaits returnemail, so this code is dropped without ending the wait. The
  // first account then ends it, and the second finds nothing awaited.
  answer('returnrandcode', { randcode: '1' })
  account()
  account()
  expect(vi.mocked(pos.addmyidfn).mock.calls).toEqual([['66000128']])

  pos.publish_to_display({ type: 'conn_tel', email: '' })
  answer('returnrandcode', { randcode: '0128' })
  expect(vi.mocked(pos.chkuserfn).mock.calls).toEqual([['0128']])

  goeasy_member_popup('member')
  // cleanmsg opens no prompt and isn't among the messages that leave one open, so the wait ends
  // and the next account is ignored.
  pos.ipadcleanmsg()
  account()
  expect(pos.addmyidfn).toHaveBeenCalledOnce()
})

it('sends the sale again when its own display comes back', () => {
  answer('connentionok', { codeno: 54321 })
  expect(pos.mirror_cart).not.toHaveBeenCalled()
  // Store name and code together make the channel: 12345 gives the stored teahouse12345, 54321
  // doesn't.
  answer('connentionok', { codeno: 12345 })
  expect(pos.mirror_cart).toHaveBeenCalledOnce()
})

it('empties the display that was paired before', async () => {
  put(document.body, html`<dialog id="m_cloud"></dialog><input id="ipadcode" value="54321">`)
  const paired = pair_display()
  answer('connentionok', { codeno: 54321 })
  await paired
  expect(store.get('myipad')).toBe('teahouse54321')
  const told = vi
    .mocked(realtime.publish)
    .mock.calls.map(([display, content]) => `${display} ${JSON.parse(content).type}`)
  // publish_to_display takes the channel from myipad at the moment of the call, so the old display
  // has to be emptied before the new one is stored.
  expect(told).toEqual(['teahouse54321 connention', 'teahouse12345 cartupdate', 'teahouse12345 cleanmsg'])
})

it('says that no display answers, also if the realtime service never confirms the call', async () => {
  vi.useFakeTimers()
  put(document.body, html`<input id="ipadcode" value="54321">`)
  vi.mocked(realtime.publish).mockReturnValue(new Promise(() => {}))
  // Not awaited, as the clock must be moved on while the call is still pending.
  pair_display()
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(vi.mocked(window.alert).mock.calls).toEqual([[expect.stringContaining('54321')]])
})

it('keeps the display from a till that comes back, and leaves it to one that calls', () => {
  const heard = new Map<string, (content: string) => void>()
  vi.spyOn(realtime, 'subscribe').mockImplementation((channel, hear) => void heard.set(channel, hear))
  // The till also listens on the display's own channel, and so hears what is sent to the display.
  const overhear = (message: object) => heard.get('teahouse12345')!(JSON.stringify(message))
  const calls = () => vi.mocked(realtime.publish).mock.calls.length
  store.set('mygoeasy', 'teahouse_1')
  watch_display()
  askForDisplay()
  overhear({ type: 'connentionok', codeno: 12345 })
  expect(calls()).toBe(1)

  // The display answers this till; then the till that had it before asks for it.
  answer('connentionok', { codeno: 12345 })
  overhear({ type: 'connentionok', codeno: 12345 })
  expect(vi.mocked(realtime.publish).mock.calls.slice(1)).toEqual(
    Array(2).fill(['teahouse12345', '{"type":"connention","channelcode":"teahouse_1"}']),
  )

  // A call that names this till's own channel is its own, heard back, and must not cost it the
  // display.
  overhear({ type: 'connention', channelcode: 'teahouse_1' })
  expect(store.get('myipad')).toBe('teahouse12345')
  overhear({ type: 'connention', channelcode: 'teahouse_2' })
  expect(store.has('myipad')).toBe(false)
})

it('closes a prompt that was open on the display before a reload, but none that it has opened since', () => {
  const connect = vi.spyOn(realtime, 'connect').mockResolvedValue()
  const connected = () => connect.mock.calls[0]![0].onConnected()
  const closed = () => vi.mocked(realtime.publish).mock.calls.filter(([, content]) => content === '{"type":"cleanmsg"}')
  display.start_display_link()
  connected()
  expect(closed()).toHaveLength(1)
  goeasy_member_popup('member')
  // The same callbacks run again, as after a lost link. isNew is false by now, so the new prompt
  // stays open.
  connected()
  expect(closed()).toHaveLength(1)
})

it('asks for no link, and offers none, in a shop without customer displays', () => {
  vi.spyOn(settings, 'realtimeHost', 'get').mockReturnValue('')
  pos.goEasyOTP = vi.fn()
  put(document.body, html`<button id="cloud_btn"></button>`)
  display.start_display_link()
  // goEasyOTP is only handed on as the password callback, so without a host nothing may call it.
  expect([el('cloud_btn').hidden, vi.mocked(pos.goEasyOTP).mock.calls]).toEqual([true, []])
})
