/*
 * Checks that a member search that fails leaves nobody from the search before it in the list, and
 * that staff are told why.
 */
import { expect, it, vi } from 'vitest'
import { modal } from '../lib/page/modal.ts'
import { all } from '../lib/page/page.ts'
import { lost, showFragments, signInToShop, silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { member_search } from './member-search.ts'

/**
 * The name is the part of the button's text before the first " / ".
 */
const found = () => all('.select_member').map(({ textContent }) => textContent.split(' / ')[0])

it.each([
  ['refused', () => ({ status: 400, message: 'Not now' }), 'Not now'],
  ['lost', lost, 'did not answer'],
])('removes the members of an earlier search when the next one is %s', async (_, fate, told) => {
  const { fates } = signInToShop()
  showFragments('members/dialogs')
  Object.assign(pos, silent('set_scan_target'))
  modal.open('member_search_area')
  await member_search('6600 0128')
  expect(found()).toEqual(['陳大文'])
  fates.push(fate)
  await member_search('66000204')
  expect(found()).toEqual([])
  // The reason may stand on the page or in an alert, so both are searched.
  await vi.waitFor(() => expect(document.body.textContent + vi.mocked(window.alert).mock.calls.join()).toContain(told))
})
