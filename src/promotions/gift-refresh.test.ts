/*
 * Tests how gift lines are renewed when answers come late, out of order or short of stock. The
 * service's post returns promises that stay open until a test settles them through `answers`, by
 * the index of the request. The results are read from the keys of the cart in the store.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { currentCart } from '../sale/cart.ts'
import type { Cart, GiftRule } from '../sale/types.ts'
import * as gifts from './gift-refresh.ts'

const rule = (id: string) => ({ id, parents_id: '1' }) as GiftRule
/**
 * Each rule gives one piece of a product of its own: rule 1 gives stock 91, of which there are 5,
 * so its line gets the key d_91.
 */
const giving = (...ids: string[]) => ({
  ok: true,
  status: 300,
  store_product_stock_list: Object.fromEntries(ids.map((id) => [id, [{ id: `9${id}`, item_qty: 5, oversale: 0 }]])),
  get_products: Object.fromEntries(ids.map((id) => [id, [{ stock_id: `9${id}`, qty: 1 }]])),
  store_discount_product_list: Object.fromEntries(ids.map((id) => [id, rule(id)])),
})
const keys = () => Object.keys(currentCart())
let answers: ((reply: object) => void)[]

beforeEach(() => {
  answers = []
  vi.spyOn(service, 'post')
    .mockReset()
    .mockImplementation(() => new Promise((done) => answers.push(done as never)))
  // The code under test calls some of its own functions through `pos`, so the real ones go there.
  // The empty quantities mean that the goods hold no stock.
  Object.assign(pos, { ...gifts, cart_changed: vi.fn(), warehouse_cart_qty: () => ({}) })
  store.set('show_cart_data', { 'A-1': {}, d_1: { discount_product: 1 } } as unknown as Cart)
})

it('asks once for the gifts of all the rules that a cart reaches, and keeps what changed meanwhile', async () => {
  gifts.add_store_discount_product(rule('1'), 1)
  gifts.add_store_discount_product(rule('2'), 3)
  // The request goes out in a microtask, after both rules are stored.
  await vi.waitFor(() => expect(service.post).toHaveBeenCalledOnce())
  expect(vi.mocked(service.post).mock.calls[0]![1]).toMatchObject({ discount_product_list: { 1: 1, 2: 3 } })
  expect(keys()).toContain('d_1')
  // Goods added while the request is open must survive, so the gifts have to be merged into the
  // cart as it is when the answer comes.
  store.set('show_cart_data', { ...currentCart(), 'A-2': {} } as unknown as Cart)
  answers[0]!(giving('1', '2'))
  await vi.waitFor(() => expect(keys()).toEqual(['A-1', 'A-2', 'd_91', 'd_92']))
})

it('drops an answer that was overtaken, or that comes when the gifts are gone', async () => {
  gifts.add_discount_product()
  const newer = gifts.add_discount_product()
  answers[1]!(giving())
  await newer
  expect(keys()).toEqual(['A-1'])
  store.set('discount_product_list', { 1: 1 })
  const late = gifts.add_discount_product()
  // Without rules the gifts are removed, which also makes the request that is still open outdated.
  gifts.show_discount_product_html([])
  answers[0]!(giving('1'))
  answers[2]!(giving('1'))
  await late
  expect(keys()).toEqual(['A-1'])
})

it('names a chosen gift that has run out, and no other', async () => {
  const short = giving('1', '2')
  // One set needs 1 piece and 0 are left, so rule 1 gives no line.
  Object.assign(short.store_product_stock_list['1']![0]!, { item_qty: 0, item_name: 'Postcard' })
  Object.assign(short.store_product_stock_list['2']![0]!, { item_name: 'Tea bag' })
  store.set('discount_product_list', { 1: 1, 2: 1 })
  // The first round is an automatic renewal, which stays silent. The second is a choice by staff,
  // which names the missing gift.
  for (const [at, isChosen] of [false, true].entries()) {
    const renewed = gifts.add_discount_product(isChosen)
    answers[at]!(short)
    await renewed
    expect(keys()).toEqual(['A-1', 'd_92'])
    expect(document.querySelector('.toast.warning')?.textContent.includes('Postcard')).toBe(isChosen || undefined)
  }
  expect(document.body.textContent).not.toContain('Tea bag')
})

it('names the goods that leave with the member whose points would pay for them', () => {
  const cup = { item_name: '旅行杯', item_name_en: 'Travel mug', sub_name: '', pt_use_val: 1 }
  store.set('show_cart_data', { 'A-1': {}, 'pt-2': cup, d_1: { discount_product: 1 } } as unknown as Cart)
  gifts.remove_discount_product(1)
  expect(keys()).toEqual(['A-1'])
  expect(document.querySelector('.toast.warning')?.textContent).toContain('旅行杯')
})
