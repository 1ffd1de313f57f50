// @vitest-environment node
import { expect, it } from 'vitest'
import { answer } from '../server.ts'
import { Shop } from '../shop.ts'
import { staff } from '../staff/staff.ts'
import { olderCommands } from './older.ts'

const shop = new Shop()
shop.kept.signedIn[staff[0]!.email] = { getToken: 'T', myToken: 'M' }
const search = shop.kept.members[0]!.tel
const known = olderCommands({ nqrc_myid: ['txtToken search clang?', 'info_name lv_name'] }, 'member_search')
const told = { status: 300, info_name: expect.any(String), lv_name: expect.any(String) }

it.each([
  ['with what its screens read', { search }, told],
  ['whether or not a field is there that may be missing', { search, clang: '' }, told],
  ['a field that they never sent with a refusal', { search, drawer_id: '1' }, { status: 999 }],
  ['a missing field with a refusal', {}, { status: 999 }],
  ['a command of later screens with a refusal', { todo: 'get_drawer' }, { status: 999 }],
])('an older address answers %s', (_, fields, wanted) => {
  const { message, msg, ...rest } = answer(shop, { todo: 'nqrc_myid', txtToken: 'T', ...fields }, known)
  expect(rest).toEqual(wanted)
})
