import { beforeEach, expect, it, vi } from 'vitest'
import { el } from '../../lib/page/page.ts'
import { showFragments, silent } from '../../page-fixture.ts'
import { pos } from '../../pos.ts'
import { reset_sale } from '../../sale/reset.ts'
import { keepTypedAddress, offerMail, sendMails } from './mails.ts'

const reply = {
  status: 300,
  mail_to: { 10001: 'shop@shop.test' },
  mail_subject: { 10001: 'New order' },
  mail_msg: { 10001: '<p>Tea & <b>100%</b></p>' },
  mail_toc: { 10001: 'ada@member.test' },
  mail_subjectc: { 10001: 'Thank you' },
  mail_msgc: { 10001: '<p>Your tea</p>' },
} as never
let sent: Record<string, string>[]
let isReached = true

beforeEach(() => {
  sent = []
  vi.stubGlobal('fetch', async (_: string, { body }: { body: URLSearchParams }) => {
    sent.push(Object.fromEntries(body))
    if (!isReached) throw new TypeError('Failed to fetch')
    // What another host says can't be read.
    return { type: 'opaque', status: 0, ok: false }
  })
})

it.each([
  ['a member', 'ada@member.test', '', ['ada@member.test', 'shop@shop.test']],
  ['whoever told an address', '', ' bo@home.test ', ['bo@home.test', 'shop@shop.test']],
  ['nobody else', '', '', ['shop@shop.test']],
])('mails an order to the shop and %s', (_, mem_email, typed, to) => {
  keepTypedAddress({ setrand: 'now' }, typed)
  sendMails(reply, { setrand: 'now', mem_email })
  expect(sent.map((mail) => mail.to)).toEqual(to)
  expect(sent.at(-1)).toMatchObject({ subject: 'New order', msg: '<p>Tea & <b>100%</b></p>' })
})

it('keeps a typed address to the sale that it was typed for', () => {
  keepTypedAddress({ setrand: 'before' }, 'bo@home.test')
  sendMails(reply, { setrand: 'now', mem_email: '' })
  expect(sent.map((mail) => mail.to)).toEqual(['shop@shop.test'])
})

it('mails nothing to the last customer once their sale has ended', () => {
  showFragments('members/dialogs')
  Object.assign(pos, silent('reset_payment', 'forget_change'))
  offerMail()
  el('inputemail').value = 'bo@home.test'
  reset_sale()
  expect(el('inputemail').value).toBe('')
})

it('says which mail was not sent, and of no other that it failed', async () => {
  sendMails(reply, {})
  isReached = false
  sendMails({ ...(reply as object), mail_to: { 10001: 'second@shop.test' } } as never, {})
  await vi.waitFor(() => expect(document.querySelector('.toast.error')?.textContent).toContain('second@shop.test'))
  expect(document.querySelectorAll('.toast.error')).toHaveLength(1)
})
