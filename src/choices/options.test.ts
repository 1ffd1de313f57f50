/*
 * Checks the rules for choosing options. tapOption changes the groups in place, and chosenOptions
 * then reads the key, text and total from the same objects, so each test builds fresh groups.
 */
import { expect, it } from 'vitest'
import { chosenOptions, type OptionGroup, tapOption } from './options.ts'

const group = (min_select: number, over_select: number, options = 3, title = '茶'): OptionGroup => ({
  cate_title: title,
  min_select,
  over_select,
  cate_option_list: [...Array(options).keys()].map((i) => ({
    option_name: `${title}${i}`,
    option_name_en: '',
    option_price: `${i * 0.1}`,
    option_select: 0,
  })) as never,
})

// Taps and results are strings of option indexes. With 0102, the second 0 gives up that option,
// and 2 takes its place, which leaves 12.
it.each<[string, OptionGroup, string, string]>([
  ['exactly one: the choice moves', group(1, 0), '01', '1'],
  ['exactly one: it can be given up', group(1, 0), '11', ''],
  ['exactly two: a third has no room', group(2, 0), '012', '01'],
  ['exactly two: one makes room for another', group(2, 0), '0102', '12'],
  ['at least one: any number', group(1, 1), '012', '012'],
  ['none', group(0, 0), '0', ''],
])('a group asks for %s', (_, group, taps, chosen) => {
  for (const key of taps) tapOption(group, key)
  const flags = Object.values(group.cate_option_list).map(({ option_select }, i) => (option_select ? i : ''))
  expect(flags.join('')).toBe(chosen)
})

it('names a choice by its groups and options, and adds up its prices', () => {
  const groups = { 0: group(1, 0), 1: group(0, 1, 3, '糖'), 2: group(0, 1) }
  expect(chosenOptions(groups)).toEqual({ key: '', text: '', total: 0 })
  tapOption(groups[0], '1')
  tapOption(groups[1], '2')
  tapOption(groups[1], '1')
  // Option 2 is tapped before option 1, but key and text follow the list. The total is 0.1 + 0.1 +
  // 0.2.
  expect(chosenOptions(groups)).toEqual({ key: ':01:11:12', text: '茶:【茶1】\n糖:【糖1+糖2】\n', total: 0.4 })
})

it('tells option 10 of group 1 from option 0 of group 11', () => {
  const choose = (of: number, key: string) => {
    // The hyphen depends on the options on offer, so one chosen option is enough to show it.
    const groups = Object.fromEntries([...Array(12).keys()].map((i) => [i, group(0, 1, 11)]))
    tapOption(groups[of]!, key)
    return chosenOptions(groups).key
  }
  expect([choose(1, '10'), choose(11, '0')]).toEqual([':1-10', ':11-0'])
})
