/*
 * Feeds both readers the shapes in which a list may arrive. A record counts as a list only if all
 * its keys are digits, so `{ status: 400 }` gives no entries.
 */
import { expect, it } from 'vitest'
import { listed, oneOrMore } from './lists.ts'

it.each([
  [['a'], ['a']],
  ['["a"]', ['a']],
  [{ 0: 'a', 2: 'c' }, ['a', 'c']],
  [
    [null, 'a', '', 0],
    ['a', 0],
  ],
  [{ status: 400 }, []],
  ['null', []],
  ['a', []],
  [undefined, []],
])('reads a list as services write it: %j', (written, list) => expect(listed(written)).toEqual(list))

// The key `id` is no place in a list, so the first record gets a list around it.
it.each([
  [{ id: 1 }, [{ id: 1 }]],
  [[null, { id: 1 }], [{ id: 1 }]],
  [[null], []],
])('reads records of which there may be only one: %j', (written, list) =>
  expect(oneOrMore<object>(written as never)).toEqual(list),
)
