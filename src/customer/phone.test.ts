/*
 * Plays the phone popups through their real confirm handler, with the service and `fetch` faked,
 * and reads the heading to see which step comes next.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { type Reply, service } from '../lib/service/service.ts'
import { pos } from '../pos.ts'
import { askPhone } from './phone.ts'
import { popup, popupRows } from './popup.ts'

/**
 * The table has a single row, and its third item is the click handler.
 */
const [[, , confirm]] = popupRows as [(typeof popupRows)[number]]
const title = () => el('popup').querySelector('h2')!.textContent

beforeEach(() => {
  pos.close_keypad = vi.fn()
  put(document.body, html`<dialog id="popup"></dialog>`)
})

it.each([
  ['asks the customer who typed the phone for the code', false, '已發送認證碼'],
  ['asks the next customer for no code', true, '感謝您購買!'],
])('%s', async (_, isOver, shown) => {
  let answer: (reply: Reply) => void = () => {}
  // Keeps the reply open, so that another popup can appear before `answer` delivers it.
  vi.spyOn(service, 'post').mockReturnValue(new Promise((done) => (answer = done as typeof answer)))
  askPhone()
  el('popup_field').value = '66778899'
  confirm(el('popup_confirm'), new Event('click'))
  if (isOver) popup({ title: '感謝您購買!' })
  answer({ status: 200, ok: true })
  // Lets the code waiting for the reply finish before the heading is read.
  await new Promise((done) => setTimeout(done))
  expect(title()).toBe(shown)
})

// The last confirm belongs to the error popup. It must lead back to the phone question, not to the
// code.
it('asks for the phone again if the answer to the code is lost: the code may be used up', async () => {
  vi.spyOn(service, 'post').mockResolvedValue({ status: 200, ok: true })
  vi.stubGlobal('fetch', () => Promise.reject(new Error('lost')))
  askPhone()
  for (const [typed, next] of [
    ['66778899', '已發送認證碼'],
    ['1234', '錯誤'],
    ['', '綁定電話號碼'],
  ] as const) {
    el('popup_field').value = typed
    confirm(el('popup_confirm'), new Event('click'))
    await vi.waitFor(() => expect(title()).toBe(next))
  }
})
