/*
 * Checks how long the thanks after a sale stay open, what may close them, and how change and
 * refunds read. Messages go straight to the `notices` handlers, `endThanks` plays the cart update
 * that follows, and the popup's heading tells what the customer sees.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Heard } from '../display/messages.ts'
import { html, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { pos } from '../pos.ts'
import { endThanks, notices } from './notices.ts'

const say = (type: 'finish' | 'cleanmsg' | 'success_msg', msgtext = '', msgtext2 = '') =>
  notices[type]!({ type, msgtext, msgtext2 } as Heard)
/**
 * A closed dialog counts as an empty title, whatever markup is still in it.
 */
const shown = () => (el<HTMLDialogElement>('popup').open ? el('popup').querySelector('h2')!.textContent : '')

beforeEach(() => {
  vi.useFakeTimers()
  pos.close_keypad = vi.fn()
  put(document.body, html`<dialog id="popup"></dialog>`)
})

it('lets the thanks stand while the sale is cleared away, until the next one begins', () => {
  say('finish', '感謝您購買!')
  say('cleanmsg')
  say('success_msg', '清空成功！')
  // Zero pieces, a zero subtotal and no member mean that no new sale has begun, so the thanks stay
  // for their full 3 seconds.
  endThanks({ qtytotal: '0', subtotal: '0' } as unknown as Heard)
  vi.advanceTimersByTime(2900)
  expect(shown()).toBe('感謝您購買!')
  vi.advanceTimersByTime(200)
  expect(shown()).toBe('')

  say('finish', '感謝您購買!')
  endThanks({ qtytotal: '1' } as unknown as Heard)
  expect(shown()).toBe('')
  say('success_msg', '歡迎您的光臨！')
  expect(shown()).toBe('歡迎您的光臨！')
})

// Both rows have no pieces: the negative subtotal or the member's email alone must end the thanks.
it.each([
  ['who only brings something back', { subtotal: '-68' }],
  ['whose card was scanned first', { subtotal: '0', mem_email: 'm***' }],
])('makes room for a next customer %s', (_, next) => {
  say('finish', '感謝您購買!', '支付方式：現金支付找續[$500] > 找續[$344.0]')
  endThanks({ qtytotal: '0', ...next } as unknown as Heard)
  expect(shown()).toBe('')
})

it('shows the change until it is counted', () => {
  say('finish', '感謝您購買!', '支付方式：現金支付找續[$500] > 找續[$344.0]')
  // Change extends the thanks from 3 to 20 seconds, so they are open at 15 and gone at 25.
  vi.advanceTimersByTime(15_000)
  expect(el('popup').querySelector('strong')!.textContent).toBe('$  344.00')
  expect(el('popup').textContent).toMatch(/現金支付 Cash \$ +500\.00/)
  vi.advanceTimersByTime(10_000)
  expect(shown()).toBe('')
})

// The only part is negative, so it counts as money back. Nothing is left to list as paid, and that
// section is dropped.
it('tells customers who return goods what they get back, not that they paid a negative amount', () => {
  say('finish', '感謝您購買!', '支付方式：現金支付[$-136.0]')
  expect(el('popup').querySelector('.change-back')!.textContent).toMatch(/^退款 Refund · 現金支付 Cash\s+\$ +136\.00$/)
  expect(el('popup').textContent).not.toContain('Paid by')
})
