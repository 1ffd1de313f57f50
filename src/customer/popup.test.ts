/*
 * Opens a question in a bare dialog, fills in its field and presses Enter twice, expecting
 * `answered` to get the text once.
 */
import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { listen, pos } from '../pos.ts'
import { labels, popup, popupRows } from './popup.ts'

it('takes one Enter for the answer', () => {
  pos.close_keypad = vi.fn()
  put(document.body, html`<dialog id="popup"></dialog>`)
  listen(popupRows)
  const answered = vi.fn()
  popup({ title: '出示電子會員卡', field: ['請輸入會員帳號', 'Phone or email'], confirm: labels.send, answered })
  el('popup_field').value = 'wong'
  const press = () =>
    el('popup_field').dispatchEvent(new KeyboardEvent('press', { key: 'Enter', bubbles: true, composed: true }))
  press()
  // Enter is pressed again while the answer is on its way.
  press()
  // The first answer disables the confirm button, and `answer` returns early while that is
  // disabled.
  expect(answered.mock.calls).toEqual([['wong']])
})
