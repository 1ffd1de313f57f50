/*
 * Checks the options dialog when two products are tapped in quick succession, then follows the
 * choice through to the arguments of `addtocart`, which is stubbed so that no cart changes.
 */
import { readFileSync } from 'node:fs'
import { beforeEach, expect, it, vi } from 'vitest'
import { compose } from '../../scripts/fragments.ts'
import { append, Html } from '../lib/html.ts'
import { all, el } from '../lib/page.ts'
import { pos } from '../pos.ts'
import { deliver, openShop } from './cart-fixture.ts'

beforeEach(() => {
  openShop()
  append(document.body, new Html(compose(readFileSync('src/catalogue/choices.html', 'utf8'), () => '')))
  vi.spyOn(pos, 'addtocart').mockResolvedValue()
})

it('shows the options of the product tapped last, whichever answer comes first', async () => {
  pos.show_super_option('401', '14011')
  pos.show_super_option('403', '14032')
  // The second product's answer arrives first. The late one for the first product must leave the
  // buttons alone.
  await deliver(1)
  await deliver()
  const buttons = all('.super_option_list_btn')
  expect(buttons.map(({ textContent }) => textContent.trim()).slice(0, 3)).toEqual(['珍珠0', '仙草2.5', '布丁4'])
  // The first two picks add 2.5 + 4 = 6.5, and the third adds nothing.
  for (const i of [1, 2, 4]) pos.get_super_option(buttons[i]!)
  expect(el('super_option_total').textContent).toContain('37.50')
  pos.on_super_option_addtoclass_click(el('super_option_add'))
  const options = { key: ':01:02:11', text: '配料:【仙草+布丁】\n甜度:【半糖】\n', total: 6.5 }
  expect(pos.addtocart).toHaveBeenCalledWith('14032', 1, 1, 0, 0, 0, { options })
})
