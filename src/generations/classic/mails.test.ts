/*
 * Checks who is mailed after an order, how long a typed address is kept, and what staff see when a
 * mail fails. `fetch` is replaced by a stub that records each form body in `sent`, so the tests
 * read recipients and texts from there. An address goes from `sale.mailTo` through
 * `keepTypedAddress` to `sendMails`, and both calls must have the same `setrand` for it to be
 * used.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { modal } from '../../lib/page/modal.ts'
import { el } from '../../lib/page/page.ts'
import { pickupPhoneRows } from '../../members/pickup-phone.ts'
import { showFragments, silent } from '../../page-fixture.ts'
import { listen, pos } from '../../pos.ts'
import { reset_sale } from '../../sale/reset.ts'
import { changeSale, sale } from '../../sale/sale.ts'
import { keepTypedAddress, offerMail, sendMails } from './mails.ts'

/**
 * The fields ending in `c` hold the customer's mail, the others the shop's. The customer's address
 * in the reply doesn't decide who gets that mail: with an empty `mem_email` and no typed address,
 * only the shop is mailed.
 */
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
    // A page can't read the answer of another host.
    return { type: 'opaque', status: 0, ok: false }
  })
})

it.each([
  ['a member', 'ada@member.test', '', ['ada@member.test', 'shop@shop.test']],
  [
    'a member’s other address',
    'ada@member.test',
    'bo@home.test',
    ['ada@member.test', 'bo@home.test', 'shop@shop.test'],
  ],
  ['whoever told an address', '', 'bo@home.test', ['bo@home.test', 'shop@shop.test']],
  ['nobody else', '', '', ['shop@shop.test']],
])('mails an order to the shop and %s', (_, mem_email, mailTo, to) => {
  changeSale({ mailTo })
  keepTypedAddress({ setrand: 'now' })
  sendMails(reply, { setrand: 'now', mem_email })
  // The order matters: customers come first and the shop last, which is why the next check takes
  // the last mail.
  expect(sent.map((mail) => mail.to)).toEqual(to)
  expect(sent.at(-1)).toMatchObject({ subject: 'New order', msg: '<p>Tea & <b>100%</b></p>' })
})

it('keeps a typed address to the sale that it was typed for', () => {
  changeSale({ mailTo: 'bo@home.test' })
  keepTypedAddress({ setrand: 'before' })
  // The address was kept under `before`, so the order with `now` must not use it.
  sendMails(reply, { setrand: 'now', mem_email: '' })
  expect(sent.map((mail) => mail.to)).toEqual(['shop@shop.test'])
})

it('keeps the address that staff have saved, and no other, until the sale ends', async () => {
  showFragments('members/dialogs')
  Object.assign(pos, silent('reset_payment', 'forget_change'))
  offerMail()
  listen(pickupPhoneRows)
  // The first round saves its address. The second types another and closes the dialog without
  // saving, so the field must go back to the saved one.
  for (const [address, save] of [
    ['bo@home.test', () => el('chgshiptelbtn').click()],
    ['given@up.test', () => modal.close('shiptelarea')],
  ] as const) {
    modal.open('shiptelarea')
    el('inputemail').value = address
    save()
    await vi.waitFor(() => expect([el('inputemail').value, sale.mailTo]).toEqual(['bo@home.test', 'bo@home.test']))
  }
  reset_sale()
  expect([el('inputemail').value, sale.mailTo]).toEqual(['', ''])
})

it('says which mail was not sent, and of no other that it failed', async () => {
  sendMails(reply, {})
  isReached = false
  // Only the shop's address differs from the first reply, so the single error message must name
  // the second mail and not the one that went out before.
  sendMails({ ...(reply as object), mail_to: { 10001: 'second@shop.test' } } as never, {})
  await vi.waitFor(() => expect(document.querySelector('.toast.error')?.textContent).toContain('second@shop.test'))
  expect(document.querySelectorAll('.toast.error')).toHaveLength(1)
})
