/*
 * Runs `setstaffsale` of two screens on an empty choice of staff and reads the options that it
 * leaves. The second generation goes by the number of colleagues, while the current screen offers
 * everybody to role 1 even with none.
 */
import { expect, it } from 'vitest'
import { index_v10 } from '../../index_v10.ts'
import { html, put } from '../../lib/page/html.ts'
import { all } from '../../lib/page/page.ts'
import { store } from '../../lib/store/store.ts'
import { second } from './index.ts'

it.each([
  ['the second generation', second, '1', 0, '自己'],
  ['the second generation, with a colleague', second, '1', 1, '所有 管理員 a@b.test'],
  ['the current screen', index_v10, '1', 0, '所有 管理員'],
  ['the current screen, for part-time staff', index_v10, '7', 0, '自己'],
])('where nobody else works, reports are offered for oneself alone: %s', (_, screen, role, staff, offered) => {
  put(document.body, html`<select id="staff_id"></select>`)
  store.set('role_id', role)
  // The count is stored as text, and the second generation compares it as a number: '0' means that
  // nobody else works here.
  store.set('total_mystaff', String(staff))
  store.set('mystaff_list', staff ? [{ email: 'a@b.test' }] : [])
  screen.operations.setstaffsale()
  expect(
    all('option')
      .map((choice) => choice.textContent)
      .join(' '),
  ).toBe(offered)
})
