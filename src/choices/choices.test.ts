/*
 * Checks what staff are asked before goods go into the cart: options of a drink, variants of a
 * package, steps of a points redemption, and whether to sell or keep an add-on below its
 * threshold. Most tests open a dialog, let the service's answer arrive, work the controls and then
 * read the arguments of a stubbed `pos.add_product`. The later add-on tests instead put whole
 * carts in place and count the questions. Page, store and product maps are shared state, so the
 * shop is opened anew before each test, and pending answers are delivered after it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { deliver, deliverAll, openShop } from '../cart/cart-fixture.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { showFragments } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import { type AddonItem, items } from '../products/items.ts'
import { lastStep, redemption } from '../products/prices.ts'
import { currentCart, replaceCart } from '../sale/cart.ts'
import { changeSale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import type { Cart, Member } from '../sale/types.ts'
import { on_addtoclass_addon_click } from './add-ons.ts'
import { get_super_option, on_super_option_addtoclass_click } from './options.ts'
import { on_package_add_click } from './packages.ts'
import { on_item_pt_modal_click } from './redemption.ts'

/**
 * Joins the messages of all alerts recorded so far, so an earlier message in the same test is
 * still part of the text. `vi.mocked` merely changes the type: `window.alert` must already be a
 * mock.
 */
const told = () => vi.mocked(window.alert).mock.calls.flat().join()
const isOpen = (id: string) => el<HTMLDialogElement>(id).open

beforeEach(() => {
  openShop()
  showFragments('choices/choices')
  // Nothing reaches the cart through this stub, so the tests that need a filled cart write it
  // themselves.
  vi.spyOn(pos, 'add_product').mockResolvedValue()
})

// A late answer would be shown on a page that is gone.
afterEach(deliverAll)

it('shows the options of the product tapped last, whichever answer comes first', async () => {
  // Both products are requested before any answer is delivered, so the requests overlap. The
  // second is the one that staff are looking at.
  pos.show_super_option('401', '14011')
  pos.show_super_option('403', '14032')
  await deliver(1)
  await deliver()
  const buttons = all('.super_option_list_btn')
  expect(buttons.map(({ textContent }) => textContent.trim()).slice(0, 3)).toEqual(['珍珠0', '仙草2.5', '布丁4'])
  // Buttons 1 and 2 are in the first group of three, and button 4 is the second in the next group.
  // Counted from 0, group and place give the key ':01:02:11'. The extras are 2.5 + 4 + 0 = 6.5,
  // and the 37.50 shown includes the product's own price.
  for (const i of [1, 2, 4]) get_super_option(buttons[i]!)
  expect(el('super_option_total').textContent).toContain('37.50')
  on_super_option_addtoclass_click(el('super_option_add'))
  const options = { key: ':01:02:11', text: '配料:【仙草+布丁】\n甜度:【半糖】\n', total: 6.5 }
  expect(pos.add_product).toHaveBeenCalledWith('14032', { options })
})

it('parks no cart before a choice is made for it, and opens none for the next customer', async () => {
  store.set('show_cart_data', { 'A-1': { item_qty: 1, item_subtotal: 9 } } as unknown as Cart)
  pos.show_super_option('401', '14011')
  // The promise is kept rather than awaited here, so that the options can arrive while parking is
  // under way. The empty list of saved carts then shows that the open dialog held it back.
  const parked = pos.on_save_cart_click()
  await deliverAll()
  await parked
  expect([isOpen('superoptionModal'), store.get('savecartlist')]).toEqual([true, []])
  modal.close('superoptionModal')

  pos.show_super_option('401', '14011')
  // The cart is cleared while the options are still on their way, so their answer belongs to a
  // sale that has ended and must not open the dialog.
  pos.cleancart()
  await deliverAll()
  expect(isOpen('superoptionModal')).toBe(false)
})

it('adds a package once a variant is chosen for each unit that is left open', async () => {
  pos.show_packack_item('301', '13011')
  await deliver()
  const lists = all<HTMLSelectElement>('select.package_option')
  expect(lists.map(({ id }) => id)).toEqual(['po1q0', 'po1q1', 'po1q2', 'po1q3'])
  // The first entry is a disabled placeholder with an empty value, so a list that nobody touched
  // can be told from a chosen variant. The sold-out variant is still listed.
  const [first, ...variants] = lists[0]!.options
  expect([first!.disabled, lists[0]!.value]).toEqual([true, ''])
  expect(variants.map(({ text }) => text)).toEqual(['素白〔48〕', '青花〔26〕', '粉彩 (售罄)〔0〕'])
  lists[0]!.value = '12022'
  // One of four lists is filled in, so the other three are marked and the dialog stays open with
  // the choice already made.
  on_package_add_click(el('package_add'))
  expect(told()).toContain('請選擇組合選項')
  expect(all('.item_option_red')).toEqual(lists.slice(1))
  expect(isOpen('packageModal')).toBe(true)

  for (const list of lists.slice(1)) list.value = '12021'
  on_package_add_click(el('package_add'))
  // Units of the same variant are added up: three lists say 12021, and the first still says 12022.
  // Part 12011 has no list of its own but must be sold with the rest.
  const parts = { 12011: 1, 12021: 3, 12022: 1 }
  expect(pos.add_product).toHaveBeenCalledWith('13011', { parts })
  expect(isOpen('packageModal')).toBe(false)
})

it('says so when an answer has no choices in it', async () => {
  vi.stubGlobal('fetch', async () => new Response('{"status":300}'))
  await pos.show_super_option('401', '14011')
  expect(told()).toContain('未能讀取商品的選項')
  expect(isOpen('superoptionModal')).toBe(false)
})

it('leaves no part out of a package: the only variant is taken, an unknown product stops it', async () => {
  const variant = { id: '7', item_qty: '5', oversale: '0' }
  // Replaces `fetch` itself, so these answers need no delivery and the call can simply be awaited.
  // The response is built inside the function because a response body can be read only once.
  const answer = (package_product: object) =>
    vi.stubGlobal('fetch', async () => {
      const package_items = '[{"item_id":"8","qty":2,"name":"茶","product_stock_id":"0"}]'
      return Response.json({ status: 300, vela_product_list: { package_items }, package_product })
    })
  // The package leaves the variant of product 8 open, but there is just one, so it is taken
  // without a choice. The quantity of 2 carries over to the parts.
  answer({ 8: { 7: variant } })
  await pos.show_packack_item('301', '13011')
  on_package_add_click(el('package_add'))
  expect(pos.add_product).toHaveBeenCalledWith('13011', { parts: { 7: 2 } })

  // Product 8 is now absent from the answer. The message has to name the part, and no dialog may
  // offer a package without it.
  answer({})
  await pos.show_packack_item('301', '13011')
  expect(told()).toContain('「茶」不在商品庫')
  expect(isOpen('packageModal')).toBe(false)
})

// Prices go down by `step_amount` while points go up by 100. A price of 45 ends at 5, as another
// step would go below 0. The row with cents guards against floating-point error: 0.3 / 0.1 is
// 2.9999999999999996, so plain rounding down would lose the last step, and 0.3 - 0.1 isn't exactly
// 0.2.
it.each([
  ['whole steps', 50, { step_amount: 10, pt_use_minpay: 0 }, [50, 40, 30, 20, 10, 0]],
  ['a rest', 45, { step_amount: 10, pt_use_minpay: 0 }, [45, 35, 25, 15, 5]],
  ['points from the first step on', 50, { step_amount: 10, pt_use_minpay: 20 }, [50, 40, 30, 20]],
  ['cents', 0.3, { step_amount: 0.1, pt_use_minpay: 0 }, [0.3, 0.2, 0.1, 0]],
  ['no steps', 50, { step_amount: 0, pt_use_minpay: 0 }, []],
  ['a price that is too low', 5, { step_amount: 10, pt_use_minpay: 20 }, []],
])('trades money for points with %s', (_, pt_use_pay, rule, prices) => {
  const item = { pt_use_status: 2, pt_use_pay, pt_use_json: JSON.stringify({ ...rule, step_pt: 100 }) }
  // Steps count from 0, hence the + 1. A rule that allows no step must give a last step below 0,
  // which makes the list empty.
  const steps = Array.from({ length: lastStep(item) + 1 }, (_, step) => redemption(item, step))
  expect(steps.map(({ price }) => price)).toEqual(prices)
  expect(steps.map(({ points }) => points)).toEqual(prices.map((_, i) => rule.pt_use_minpay + i * 100))
})

it('redeems points for members alone, and says so of a product whose rule allows no step', () => {
  const tile = document.createElement('button')
  // Puts a changed copy of the product under the same id, so each call replaces the offer before
  // it, and then taps the tile.
  const offer = (pt_use_status: string, pt_use_json = '{}') => {
    const item = { ...items.main.get('16021')!, pt_use_status, pt_use_json }
    items.points.set(item.id, item)
    tile.dataset.stock_id = item.id
    on_item_pt_modal_click(tile)
  }
  offer('1')
  expect(told()).toBe('只限會員換購!')
  changeSale({ member: { user_id: '128' } as Member })
  offer('2')
  expect(told()).toContain('此商品未能以積分換購')
  // Checked before the last offer, so the empty list of calls covers both refusals: the one
  // without a member and the one without a step.
  expect([isOpen('pointModal'), vi.mocked(pos.add_product).mock.calls]).toEqual([false, []])
  offer('1')
  expect(pos.add_product).toHaveBeenCalledWith('16021', { redeemed: true, step: 0 })
})

/** A cart with these amounts, one for each sale type from 0 on. */
const sold = (...amounts: number[]) =>
  Object.fromEntries(
    amounts.map((item_subtotal, itemtype) => [`A-${itemtype}`, { itemtype, item_qty: 1, item_subtotal }]),
  ) as unknown as Cart

it('asks before it sells an add-on beside too small a cart', () => {
  const tile = document.createElement('button')
  tile.id = 'ap_15061'
  tile.dataset.stock_id = '15061'
  items.addons.set('15061', { set_type: '1', buyup: '200', offer_item_type: '0', item_id_json: '[]' } as AddonItem)
  // The offer counts sale type 0, which is 0.1 short of 200. The 500 of type 1 must not help to
  // reach it.
  store.set('show_cart_data', sold(199.9, 500))
  vi.mocked(window.confirm).mockReturnValueOnce(false)
  on_addtoclass_addon_click(tile)
  expect(vi.mocked(window.confirm).mock.calls.join()).toContain('$ 200.00')
  expect(pos.add_product).not.toHaveBeenCalled()
  // Exactly 200 is enough. No question is asked then, so the add-on is sold before the click
  // handler returns, and the test needn't wait.
  store.set('show_cart_data', sold(200, 0))
  on_addtoclass_addon_click(tile)
  expect(window.confirm).toHaveBeenCalledTimes(1)
  expect(pos.add_product).toHaveBeenCalledWith('ap_15061', { asAddon: true })
})

it('asks which drink to make when one is sold as an add-on, at the price of its offer', async () => {
  const tile = document.createElement('button')
  tile.id = 'ap_14011'
  Object.assign(tile.dataset, { item_id: '401', stock_id: '14011' })
  // The threshold of 0 is met by any sale, so the options are the sole question. The price is
  // rounded to 9.0 before it reaches the dialog, and with 5 for the options the total is 14.00,
  // not 14.04.
  const offer = { set_type: '1', buyup: '0', offer_item_type: '0', item_id_json: '[]', addon_product_price: '9.04' }
  items.addons.set('14011', offer as AddonItem)
  on_addtoclass_addon_click(tile)
  await deliver()
  expect(pos.add_product).not.toHaveBeenCalled()
  for (const i of [1, 3]) get_super_option(all('.super_option_list_btn')[i]!)
  expect(el('super_option_total').textContent).toContain('14.00')
  on_super_option_addtoclass_click(el('super_option_add'))
  const options = expect.objectContaining({ key: ':01:10', total: 5 })
  expect(pos.add_product).toHaveBeenCalledWith('ap_14011', { asAddon: true, options })
})

// The offer needs 200 of product 9, and the cart starts with 2 * 120 = 240. The three changes
// leave 0, 120 and 2 * 50 = 100, each below the threshold.
it.each([
  ['removed', () => pos.removecart('A-0')],
  ['fewer', () => pos.set_quantity('0', 1)],
  ['cheaper', () => pos.chgcartitemprice('A-0', '50')],
])('asks once whether add-ons are still sold when the goods that earned them are %s', async (_, takeOut) => {
  const offer = { ap_id: '61', set_type: '0', buyup: '200', item_id_json: '[{"item_id":"9"}]' }
  const names = { 15062: '布袋', 15063: '茶罐' }
  for (const [id, item_name] of Object.entries(names)) items.addons.set(id, { ...offer, id, item_name } as AddonItem)
  const bought = { item_id: '9', item_qty: 2, item_price: 120, item_subtotal: 240, item_ptu: 0 }
  const addon = (stock_id: string) => ({ item_id: '7', item_qty: 1, item_subtotal: 15, ap_id: '61', stock_id })
  const addons = { 'ap-15062': addon('15062'), 'ap-15063': addon('15063') }
  for (const stays of [true, false]) {
    replaceCart({ 'A-0': bought, 'A-1': { item_qty: 1 }, ...addons } as unknown as Cart)
    // Only add-ons noted as earned are asked about, and `noteEarned` waits for the service first.
    // In the second round this matters most: the add-ons were in the cart at the last check, so
    // `checkAddOns` doesn't take them for new ones.
    await deliverAll()
    vi.mocked(window.confirm).mockReturnValueOnce(stays)
    takeOut()
    // Removal follows an awaited answer, so the cart is read after a timer has let the pending
    // promises finish.
    await new Promise((done) => setTimeout(done))
    expect(Object.keys(addons).map((key) => key in currentCart())).toEqual([stays, stays])
  }
  // One question per round names both add-ons together, instead of one question for each.
  expect(vi.mocked(window.confirm).mock.calls.map(String)).toEqual(Array(2).fill(expect.stringContaining('布袋、茶罐')))
})

// The goods cost 206 by the list, which reaches 200, but 178 for the member. A bag added at 68 was
// below the threshold, so the brief 206 must not make it count as earned. A bag added at 206
// counts as earned at once, so the fall to 178 raises the question.
it.each([
  ['nothing about an add-on that staff had agreed to before', true, 0],
  ['about one that went in without a question', false, 1],
])('asks %s, once a member pays less for the new goods than the list says', async (_, isAgreed, asked) => {
  const offer = { ap_id: '61', id: '15061', set_type: '0', buyup: '200', item_id_json: '[{"item_id":"9"}]' }
  items.addons.set('15061', offer as AddonItem)
  const bag = { 'ap-15061': { item_id: '7', item_qty: 1, item_subtotal: 15, ap_id: '61', stock_id: '15061' } }
  const show = (item_subtotal: number, isWithBag: boolean) =>
    replaceCart({ 'A-0': { item_id: '9', item_qty: 1, item_subtotal }, ...(isWithBag && bag) } as unknown as Cart)
  show(68, isAgreed)
  const answer = new Promise<void>((done) => setTimeout(done))
  // Keeps the service's work pending while the next two carts are shown, so both stand for list
  // prices that await the member's.
  saleWork.add(answer)
  show(206, isAgreed)
  show(206, true)
  await answer
  show(178, true)
  await deliverAll()
  expect(window.confirm).toHaveBeenCalledTimes(asked)
})
