/*
 * Runs the page's cart against a shop service in memory, whose answers stay on their way until a
 * test delivers or loses them. A change on the screen makes `keptByService` send commands one
 * after another, and the tests compare `onScreen` with `atService` once nothing is on its way. The
 * module under test keeps its knowledge of the service's cart between tests, so each begins with
 * an order that makes it forget. Work that waits for an answer must be started first, then
 * delivered, and only then awaited; awaiting it at once would hang.
 */
import * as fc from 'fast-check'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Command, Commands } from '../../../service/command.ts'
import { getData } from '../../../service/older/get-data.ts'
import { priceOf, styledProducts } from '../../../service/older/styles.ts'
import type { Shop } from '../../../service/shop.ts'
import { deliver, deliverAll, onTheirWay, openShop } from '../../cart/cart-fixture.ts'
import { service } from '../../lib/service/service.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { items } from '../../products/items.ts'
import { currentCart } from '../../sale/cart.ts'
import { saleWork } from '../../sale/sale-work.ts'
import { type Product, stockRecords } from '../earliest/products.ts'
import { answer_on_device, requests, unread } from '../earliest/service.ts'
import { keptByService, orderGoods } from './cart.ts'
import { checkout } from './checkout.ts'
import { cleancart, opensetcart } from './held-carts.ts'
import { codeOf } from './kept-cart.ts'

let shop: Shop
let commands: Commands

beforeEach(async () => {
  // A copy, so that a test can replace a command without changing `getData` for the others.
  commands = { ...getData }
  shop = openShop(commands)
  const products = styledProducts(shop) as unknown as Product[]
  items.main = new Map(products.flatMap(stockRecords).map((record) => [record.id, record]))
  Object.assign(pos, keptByService, { cleancart })
  service.request = requests(unread)
  answer_on_device()
  // After an order, the till no longer relies on the cart that the last test's shop had.
  await order({})
})

/** The service orders the goods in its cart, but doesn't empty the cart. */
async function order(goods = currentCart()): Promise<void> {
  // The order itself succeeds at once. What matters is that `orderGoods` first brings the goods
  // into the service's cart and forgets that cart afterwards.
  const ordered = orderGoods(goods, '', false, async () => ({}))
  await deliverAll()
  await ordered
}

/** The service's cart, with the price for each quantity. */
function atService() {
  const { lines = {} } = shop.carts.get('cashier@shop.test') ?? {}
  // Every code but T201 counts as a style of tea 101, and the styles share one price by their
  // joint quantity: two tins and one packet of bags are priced as three.
  const tea = Object.entries(lines).reduce((sum, [code, { item_qty }]) => sum + (code === 'T201' ? 0 : item_qty), 0)
  const price = (code: string) => (code === 'T201' ? 220 : priceOf(shop, '101', tea) || 68)
  return Object.entries(lines).map(([code, { item_qty }]) => [code, item_qty, price(code)])
}

/**
 * The same three values as in `atService`, so that both can be compared directly.
 */
const onScreen = () => Object.values(currentCart()).map((line) => [codeOf(line), line.item_qty, line.item_price])

const [tin, bags, pot] = ['101(罐裝 100g)', '101(茶包 20 入)', '201']

it('ends with the same cart at the service and on the screen, however late its answers are, and where some are lost', async () => {
  // 'tap' stands three times among five, so it is drawn in three of five cases and carts get goods
  // to work on.
  const action = fc.oneof(
    fc.record({ act: fc.constantFrom('tap', 'tap', 'tap', 'more', 'remove'), id: fc.constantFrom(tin, bags, pot) }),
    fc.record({ act: fc.constantFrom('answer', 'lose', 'clear'), id: fc.constant('') }),
  )
  // The loop awaits what an act returns. `void` drops it for a tap, so the next act may come
  // before the tap is dealt with.
  const acts: Record<string, (id: string) => unknown> = {
    tap: (id) => void pos.addtocart(id),
    more: (id) => pos.step_quantity(`A-${id}`, 1),
    remove: (id) => pos.removecart(id),
    clear: () => pos.cleancart(),
    answer: () => deliver(),
    lose: () => deliver(0, true),
  }
  await fc.assert(
    fc.asyncProperty(fc.array(action, { maxLength: 20 }), async (actions) => {
      // All runs share one shop and one page, so each must first empty what the last one left.
      pos.cleancart()
      await deliverAll()
      for (const { act, id } of actions) await acts[act]!(id)
      // Staff open the checkout, which waits for all changes.
      const done = saleWork.done()
      // An answer can lead to a further request, so one delivery may not be enough.
      do await deliverAll()
      while (onTheirWay.length)
      await done
      // Only the contents count: the two carts may hold their lines in a different order.
      expect(onScreen().sort()).toEqual(atService().sort())
    }),
    { numRuns: 50 },
  )
}, 30_000)

it('sends a typed price again for the next customer, and after the service’s own cart has expired', async () => {
  const charged = () => Object.values(shop.carts.get('cashier@shop.test')!.lines).map(({ typed }) => typed)
  const sell = async () => {
    pos.addtocart(pot)
    await deliverAll()
    pos.chgcartitemprice(`A-${pot}`, '100')
    await deliverAll()
    expect(charged()).toEqual([100])
  }
  await sell()
  // After the order the service still has its lines. `cleancart` has it empty them, and the typed
  // price must be forgotten with them, or the second sale would not send its 100.
  await order()
  pos.cleancart()
  await deliverAll()
  await sell()

  // The service now knows only the tin. Its answer drops the noted price for the pot, so both the
  // pot and its 100 are sent anew, while the tin has no typed price.
  shop.carts.clear()
  pos.addtocart(tin)
  await deliverAll()
  expect(charged().sort()).toEqual([100, undefined])
})

it('orders goods again at the price that was paid for them, whatever they cost by now', async () => {
  pos.addtocart(pot)
  await deliverAll()
  // The pot costs 220 by now. Ordering again marks each line as having a typed price, which is why
  // 200 reaches the service.
  const paid = Object.fromEntries(
    Object.entries(currentCart()).map(([key, line]) => [key, { ...line, item_price: 200 }]),
  )
  let charged: unknown
  const ordered = orderGoods(paid, '', true, async () => {
    // Read while the order is being placed, which is the moment when the service's prices count.
    charged = Object.values(shop.carts.get('cashier@shop.test')!.lines).map(({ typed }) => typed)
    return {}
  })
  await deliverAll()
  await ordered
  expect(charged).toEqual([200])
})

it('has the next customer pay the usual price, also if the cart was cleared while an answer was late', async () => {
  pos.addtocart(pot)
  await deliverAll()
  pos.chgcartitemprice(`A-${pot}`, '100')
  await deliverAll()
  pos.addtocart(tin)
  // Makes sure that the tin's request has left before the cart is cleared. Its late answer still
  // tells of the first customer's pot at 100, which must not pass to the new pot.
  await vi.waitFor(() => expect(onTheirWay).toHaveLength(1))
  pos.cleancart()
  pos.addtocart(pot)
  await vi.waitFor(() => expect(onScreen()).toHaveLength(1))
  await deliverAll()
  expect(onScreen()).toEqual([['T201', 1, 220]])
})

/** Twenty answers are enough, unless the page asks the service without end. */
async function deliverSome(): Promise<void> {
  for (let answers = 0; answers < 20; answers++) await deliver()
  // Fails if requests still follow after twenty answers, where `deliverAll` might never end.
  expect(onTheirWay).toEqual([])
}

it.each([
  ['another quantity', 'add_to_cartpos', () => pos.step_quantity(`A-${pot}`, 1)],
  ['a removal', 'remove_to_cartpos', () => pos.removecart(`A-${pot}`)],
  ['a typed price', 'chgcartitemprice', () => pos.chgcartitemprice(`A-${pot}`, '100')],
])('shows what the service has, where it accepts %s and nothing comes of it', async (_, todo, change) => {
  pos.addtocart(tin)
  pos.addtocart(pot)
  await deliverAll()
  // Answers as `update_cartpos` does: accepted, with the cart as it stands. The change is thus not
  // done, and `showInstead` puts back the quantity and price from the answer.
  const run: Command['run'] = ({ fields: { txtToken }, ...call }) =>
    getData.update_cartpos!.run({ ...call, fields: { txtToken: txtToken!, setshop: '' } })
  commands[todo] = { ...commands[todo]!, run }
  change()
  await deliverSome()
  expect(onScreen()).toEqual([
    ['T101-罐裝 100g', 1, 68],
    ['T201', 1, 220],
  ])
  // Exactly one message, since the page must not send the same change again.
  expect(vi.mocked(window.alert).mock.calls).toEqual([[expect.stringMatching(/核對：\n.* × 1, \$220\.00$/)]])
})

it.each([
  ['more pieces', 'add_to_cartpos', 100],
  ['the typed price', 'chgcartitemprice', 220],
])('goes back to what the service has, where it refuses %s, and no further', async (_, todo, price) => {
  pos.addtocart(pot)
  await deliverAll()
  commands[todo] = { ...commands[todo]!, run: () => ({ status: 900 }) }
  // Both changes wait together. When the quantity is refused, it returns to 1 but the typed 100 is
  // kept and sent next; in the other case only the price is refused, and 220 comes back.
  if (todo === 'add_to_cartpos') pos.step_quantity(`A-${pot}`, 1)
  pos.chgcartitemprice(`A-${pot}`, '100')
  await deliverSome()
  expect(onScreen()).toEqual([['T201', 1, price]])
})

it('tells why the service refuses a price list', async () => {
  // This command changes no single line, so there is nothing to put back: the page gives the
  // reason and stops.
  commands.update_cartpos = { needs: '', run: () => ({ status: 400, message: 'Not for this shop' }) }
  await sell(pot)
  store.set('setshop', '1')
  pos.update_cart()
  await deliverSome()
  expect(vi.mocked(window.alert).mock.calls.join()).toContain('Not for this shop')
})

it('sells a style whose name ends with a blank that the service leaves out', async () => {
  const { run, needs } = getData.add_to_cartpos!
  const trimmed: Command['run'] = ({ fields, ...call }) =>
    run({ ...call, fields: { ...fields, item_code: String(fields.item_code).trim() } })
  commands.add_to_cartpos = { needs, run: trimmed }
  // The page's name keeps its blank while the service's code has none. Adding, pricing and
  // removing each compare codes, so the test goes through all three.
  items.main.set(tin, { ...items.main.get(tin)!, sub_name: '罐裝 100g ' })
  pos.addtocart(tin)
  await deliverSome()
  pos.chgcartitemprice(`A-${tin}`, '60')
  await deliverSome()
  expect(onScreen()).toEqual([['T101-罐裝 100g', 1, 60]])
  pos.removecart(`A-${tin}`)
  await deliverSome()
  expect(atService()).toEqual([])
  expect(window.alert).not.toHaveBeenCalled()
})

it('sells more than is in stock of a product that has left the catalogue', async () => {
  pos.addtocart(pot)
  await deliverAll()
  items.main.delete(pot)
  // The service's refusal leads to one question to staff. Once they agree, its stock is set to 900
  // and the same change is sent again.
  pos.set_quantity(pot, 900)
  await deliverAll()
  expect(atService()).toEqual([['T201', 900, 220]])
  expect(window.confirm).toHaveBeenCalledOnce()
  expect(window.alert).not.toHaveBeenCalled()
})

it.each([
  [{ status: 400, message: 'The drawer is closed' }, 'The drawer is closed'],
  [{}, expect.stringContaining('已過期')],
])('tells why the service makes no orders of its cart: %j', async (answer, reason) => {
  pos.addtocart(pot)
  await deliverAll()
  // The goods are in the service's cart by now, so it is this command that stops the checkout. An
  // answer without a message gets the reason for an expired cart.
  commands.check_cart = { needs: '', run: () => answer as never }
  const ordered = checkout({ order: { setshop: '', discount_info_array: {} }, lines: currentCart(), isAgain: false })
  await deliverAll()
  expect(await ordered).toMatchObject({ refused: true, reason })
})

it('parks no goods of the next customer, however late the service notes the cart', async () => {
  pos.addtocart(pot)
  await deliverAll()
  const parking = pos.on_save_cart_click()
  // The parking has begun but has no answer yet when the tin is scanned, so the record must hold
  // the pot alone and the tin must stay on the screen.
  await vi.waitFor(() => expect(onTheirWay).toHaveLength(1))
  pos.addtocart(tin)
  await vi.waitFor(() => expect(onScreen()).toContainEqual(expect.arrayContaining(['T101-罐裝 100g'])))
  await deliverAll()
  await parking
  expect(store.get('savecartlist')).toMatchObject([{ total_product: 1, record: { total: 1 } }])
  expect(onScreen()).toEqual([['T101-罐裝 100g', 1, 68]])
})

/** It costs $130 on the shop's price list, and less on the one for export. */
const darjeeling = '104'

async function sell(id: string): Promise<void> {
  pos.addtocart(id)
  await deliverAll()
}

async function park(): Promise<void> {
  const parking = pos.on_save_cart_click()
  await deliverAll()
  await parking
}

it.each([
  ['another sale has used', '1', ''],
  ['staff have chosen', '', '1'],
])('opens a parked cart with its own prices, however often, whatever price list %s since', async (_, used, chosen) => {
  await sell(darjeeling)
  const parked = onScreen()
  await park()
  store.set('setshop', used)
  // With '1' in `setshop`, this sale has the service go by another price list, which it would then
  // use for the restored cart unless told otherwise.
  await sell(tin)
  await order()
  pos.cleancart()
  await deliverAll()
  store.set('setshop', chosen)
  // Only one cart is parked before the loop. Place 1 is filled by the parking at the end of the
  // first round, so the second checks that a cart parked again keeps its prices.
  for (const place of [0, 1]) {
    opensetcart(place)
    await deliverAll()
    expect(onScreen()).toEqual(parked)
    await park()
  }
})

it.each([0, 1])(
  'has the service hold what is on the screen, though answer %s to a parked cart was lost',
  async (at) => {
    await sell(darjeeling)
    await park()
    await sell(tin)
    opensetcart(0)
    // `load` sends two commands, the second only after an answer to the first. `at` is how many
    // answers arrive before one is lost.
    for (let answers = 0; answers < at; answers++) await deliver()
    await deliver(0, true)
    await deliverAll()
    const done = saleWork.done()
    do await deliverAll()
    while (onTheirWay.length)
    await done
    // `atService` would price T104 as a style of tea 101, so only its codes are compared. They
    // also show that the tin has left the service's cart.
    expect([onScreen(), atService().map(([code]) => code)]).toEqual([[['T104', 1, 130]], ['T104']])
  },
)
