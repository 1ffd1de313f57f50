import { expect, it, vi } from 'vitest'
import { page } from '../lib/page/leaving.ts'
import { el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { showFragments, signInToShop } from '../page-fixture.ts'
import { listen, pos } from '../pos.ts'
import { withoutSale } from '../staff-page.ts'
import { loginRows } from './login.ts'

listen(loginRows)

it.each([
  ['keeps the login of a colleague', 'cashier@shop.test', 'earlier', true],
  ['keeps a newer login of the same account', 'owner@shop.test', 'later', true],
  ['replaces an older one, which the service has ended', 'owner@shop.test', 'earlier', false],
])('a sign-in whose answer comes late %s', async (_, email, made, stays) => {
  const { shop, fates } = signInToShop()
  const theirs = { ...shop.kept.signedIn }
  store.set('myToken', 'M')
  const stored = { ...localStorage }
  localStorage.clear()
  Object.assign(pos, withoutSale)
  showFragments('sign-in/login')
  Object.assign(el('email'), { value: email })
  Object.assign(el('password'), { value: 'demo' })
  // Another tab signs in meanwhile.
  fates.push((work) => {
    const answer = work()
    if (made === 'later') Object.assign(shop.kept.signedIn, theirs)
    Object.assign(localStorage, stored)
    return answer
  })
  el('login_btn').click()
  await vi.waitFor(() => expect(page.leaving).toBe(true))
  expect([store.get('getToken') === 'T', vi.mocked(window.alert).mock.calls.length]).toEqual([stays, Number(stays)])
})
