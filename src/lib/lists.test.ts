import { expect, it } from 'vitest'
import { listed } from './lists.ts'

it.each([
  [['a'], ['a']],
  ['["a"]', ['a']],
  [{ 0: 'a', 2: 'c' }, ['a', 'c']],
  [{ status: 400 }, []],
  ['null', []],
  ['a', []],
  [undefined, []],
])('reads a list as services write it: %j', (written, list) => expect(listed(written)).toEqual(list))
