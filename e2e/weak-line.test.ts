/*
 * Plays sales over a network that fails at chosen moments, and checks that no cart, order,
 * discount or credit is lost or counted twice. The tests tell `shop` beforehand which request goes
 * wrong and how, then act as staff do, and compare the page with the requests and orders that the
 * service has received. A failure therefore has to be set up before the click that sends its
 * request. `lost` stands for a request that the service carried out without its answer coming
 * back, and a bad gateway for one that came to nothing.
 */
import type { Page } from '@playwright/test'
import {
  assam,
  attach,
  changeQuantity,
  darjeeling,
  expect,
  noticed,
  openSale,
  pay,
  puerh,
  type ShopHandle,
  scan,
  test,
  typeIn,
} from './shop.ts'

const total = '#gocheckout .grand-total'

/** Whether the device has the products for a start without a network. */
const keepsCatalogue = (page: Page) =>
  page.evaluate(async () => {
    // To open a database that isn't there yet would create it.
    if (!(await indexedDB.databases()).some(({ name }) => name === 'ridodi.db')) return false
    // IndexedDB reports through events, and this turns the success of one request into a promise.
    const finished = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((done) => {
        request.onsuccess = () => done(request.result)
      })
    const database = await finished(indexedDB.open('ridodi.db'))
    const kept = await finished(database.transaction('products').objectStore('products').getAllKeys())
    // A connection left open could hold up the page when it wants to upgrade or delete the
    // database.
    database.close()
    return kept.some((name) => String(name).startsWith('catalogue '))
  })

test('no parked cart is lost to an answer that comes later than the next save', async ({ page, shop }) => {
  await openSale(page)
  // `parked` is the number of parked carts afterwards, this one included. Waiting for a single
  // cart line first also shows that the cart before has left the screen.
  const park = async (code: string, parked: number) => {
    await scan(page, code)
    await expect(page.locator('.cartitem')).toHaveCount(1)
    await page.click('#save_cart')
    await expect(page.locator('#savecart_btn')).toHaveAttribute('data-count', String(parked))
  }
  await park(assam, 1)
  await expect.poll(async () => (await shop.requests('upload_tmp')).length).toBeGreaterThan(0)
  // The reload below happens without a network, so the products have to be on the device by then.
  await expect.poll(() => keepsCatalogue(page)).toBe(true)
  await shop.cutOff(true)
  await page.reload()
  await page.click('#sell_offline')
  await park(darjeeling, 2)
  await shop.cutOff(false)
  // The till asks twice: for its start, which had failed, and to save the cart that it has parked since.
  await shop.next({ todo: 'download_tmp' })
  // Only the second answer is held back, so that it arrives after the next save and still lists
  // the carts from before.
  const late = await shop.holdBack('download_tmp')
  // Both counts are taken before the till goes online, since the requests start with that click.
  const asked = (await shop.requests('download_tmp')).length
  const saved = (await shop.requests('upload_tmp')).length
  await page.click('#sell_online')
  await expect.poll(async () => (await shop.requests('download_tmp')).length).toBe(asked + 2)
  // The save has to go out while the old list is still held back, for that order is what the test
  // is about.
  await expect.poll(async () => (await shop.requests('upload_tmp')).length).toBeGreaterThan(saved)
  // Starts to listen before the answer is let go, as one that came sooner would be missed. It is
  // awaited only below.
  const answered = page.waitForResponse((answer) => !!answer.request().postData()?.includes('todo=download_tmp'))
  await late()
  await (await answered).finished()
  await park(puerh, 3)
  // Looks at the last save alone: it has to carry all three carts, also the one parked offline.
  await expect.poll(async () => JSON.parse((await shop.requests('upload_tmp')).at(-1)!.savecartlist!).length).toBe(3)
})

test('a cart that may not be saved is parked all the same, and staff don’t scan the next goods twice', async ({
  page,
  shop,
  boxes,
}) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('.cartitem')).toHaveCount(1)
  await shop.next({ todo: 'upload_tmp', lost: true })
  await page.click('#save_cart')
  await expect.poll(() => noticed(page)).toContain('可能只保存在此裝置')
  // A short notice is enough here. A box would interrupt staff, and they might scan goods
  // meanwhile.
  expect(boxes).toEqual([])
})

/**
 * Spoils the next two price requests, one for each letter, and returns the step that ends the
 * trouble: here, to wait until staff are told that prices may be out of date.
 */
const wait = async (page: Page, shop: ShopHandle) => {
  for (const _ of 'AB') await shop.next({ todo: 'update_cart', raw: 'Bad gateway' })
  return async () => expect.poll(() => noticed(page)).toContain('價格可能不是最新')
}

/**
 * Has the same shape as `wait`, so the test below can use either: it starts the trouble at once
 * and returns the way back.
 */
const goOffline = async (page: Page, shop: ShopHandle) => {
  // Otherwise the next answer would tell that the network is back.
  await shop.cutOff(true)
  // Tells the page at once what the browser would report without a network.
  await page.evaluate(() => dispatchEvent(new Event('offline')))
  await page.click('#sell_offline')
  return async () => {
    await shop.cutOff(false)
    await page.click('#sell_online')
    await expect(page.locator('body.offline')).toHaveCount(0)
  }
}

for (const [why, part] of [
  ['got no answer', wait],
  ['the service has not seen', goOffline],
] as const)
  test(`a parked cart whose prices ${why} is priced once it is opened`, async ({ page, shop }) => {
    await openSale(page)
    await scan(page, assam)
    // The first price request has to be over, or it would use up one of the bad answers meant for
    // the change of quantity.
    await expect.poll(() => shop.requests('update_cart')).toHaveLength(1)
    const parted = await part(page, shop)
    await changeQuantity(page, 0, '5')
    await expect(page.locator(total)).toContainText('340.00')
    await page.click('#save_cart')
    await expect(page.locator('.cartitem')).toHaveCount(0)
    await parted()
    // Another sale in between shows that the parked cart keeps its need for prices while it is
    // away.
    await scan(page, darjeeling)
    await pay(page)
    await expect(page.locator('.cartitem')).toHaveCount(0)
    await page.click('#savecart_btn')
    // The list still shows the device's own sum, 5 times 68. Only opening the cart brings the
    // service's 306.00.
    await expect(page.locator('.opensetcart')).toContainText('340.00')
    await page.click('.opensetcart')
    await expect(page.locator(total)).toContainText('306.00')
  })

const endings = {
  'never arrived': { raw: 'Bad gateway' },
  'was refused': { status: 400, reply: { msg: '未開倉' } },
}

// `first` is the order that gets through, `left` the product that then remains in the cart, and
// `buttons` the number of orders that staff may look for in the history.
for (const [first, left, ending, buttons] of [
  ['own', '陳年普洱', 'never arrived', 2],
  ['consigned', '阿薩姆', 'never arrived', 2],
  // Nobody can find an order that was surely refused.
  ['own', '陳年普洱', 'was refused', 1],
] as const)
  test(`staff find the ${first} order of two in the history, and send the other again, which ${ending}`, async ({
    page,
    shop,
    boxes,
  }) => {
    await openSale(page)
    await scan(page, assam, puerh)
    await expect(page.locator('.cartitem')).toHaveCount(2)
    await page.click('[data-dialog=newGroup]')
    await page.click('#count_p')
    await typeIn(page, '#discount_p', '10')
    // A tenth off 68 and 180 together: 248 less 24.80.
    await expect(page.locator(total)).toContainText('223.20')
    const ids = { own: '0', consigned: '7' }
    const other = first === 'own' ? 'consigned' : 'own'
    // One payment sends two orders, told apart by `cs_id`. This one is placed though its answer is
    // lost, and the other fails in the way of `ending`.
    await shop.next({ todo: 'checkout_pos_v4', only: { cs_id: ids[first] }, lost: true })
    await shop.next({ todo: 'checkout_pos_v4', only: { cs_id: ids[other] }, ...endings[ending] })
    await pay(page)
    await expect.poll(() => boxes.join()).toContain('請先查看訂單履歷')
    const asked = boxes.length

    // A second tap means the order that is gone, and not the one that has taken its place.
    const there = page.locator('.order_is_there')
    await expect(there).toHaveCount(buttons)
    // The own order's button comes first. A refused order has none, so the index holds in all
    // three cases.
    await there.nth(first === 'own' ? 0 : 1).dblclick()
    await expect(there).toHaveCount(buttons - 1)
    await expect(page.locator('#refused_goods')).toContainText(left)
    await expect(page.locator('#refused_reason')).toHaveText(buttons === 1 ? '未開倉' : /請先查看訂單履歷/)
    expect(boxes).toHaveLength(asked)
    await page.click('#gogocheckoutbtn')
    await expect(page.locator('.cartitem')).toHaveCount(0)
    const orders = (await shop.orders()).map(({ fields }) => fields)
    // Exactly two orders, in this sequence: the one that was found isn't sent again.
    expect(orders.map(({ cs_id }) => cs_id)).toEqual([ids[first], ids[other]])
    const off = orders.flatMap(({ discount_info_array }) =>
      Object.values((discount_info_array ?? {}) as Record<string, { discount_amount: string }>),
    )
    // The discount is shared between the orders, and sending one of them later must neither drop
    // its share nor give it twice.
    expect(off.reduce((sum, { discount_amount }) => sum + Number(discount_amount), 0)).toBe(24.8)
  })

test('the credit that staff have to check appears once the line is back', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await attach(page)
  const balance = page.locator('#voucher_total_sum')
  await expect(balance).toContainText('300.00')
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await page.fill('#inv_id', 'ctoken128')
  await shop.next({ todo: 'search_qrcode_v2', lost: true })
  // The search charges the card but its answer is lost, and this spoils the look at the balance
  // that would reveal it.
  await shop.next({ todo: 'nqrc_myid', raw: 'Bad gateway' })
  await page.click('#search_inv_id')
  await expect(page.locator('#open_charge')).toContainText('之前有 $300.00')
  // 300.00 less 61.20: the charge did go through, and the page learns of it without another click
  // by staff.
  await expect(balance).toContainText('238.80')
})

test('the last receipt of an order that was found in the history is not the customer’s before', async ({
  page,
  shop,
}) => {
  await openSale(page, '?platform=ios')
  // Leaves a receipt of an earlier sale behind, which the button for the last receipt would print
  // by mistake.
  await scan(page, darjeeling)
  await pay(page)
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await scan(page, assam)
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await page.click('.order_is_there')
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await page.click('[data-dialog=printers]')
  await page.click('#print_last')
  // The till never got the answer for this order, so it points to the history instead of printing.
  await expect.poll(() => noticed(page)).toContain('可從收銀機的訂單履歷補印')
})

test('an order that was parked, opened and found in the history is over, though no save of that was answered', async ({
  page,
  shop,
}) => {
  await openSale(page)
  await scan(page, assam)
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await expect(page.locator('.order_is_there')).toBeVisible()
  await page.click('#cancelcheckout')
  await page.click('#save_cart')
  await page.click('#savecart_btn')
  // These saves would tell the service that the cart has been opened and is over. Without them,
  // its list still holds the parked cart.
  for (const _ of 'AB') await shop.next({ todo: 'upload_tmp', raw: 'Bad gateway' })
  await page.click('.opensetcart')
  await page.click('#gocheckout')
  await page.click('.order_is_there')
  await expect(page.locator('.cartitem')).toHaveCount(0)
  // Listens before the reload, so that the list is surely in when the parked carts are looked at.
  const list = page.waitForResponse((answer) => !!answer.request().postData()?.includes('todo=download_tmp'))
  await page.reload()
  await (await list).finished()
  await page.click('#savecart_btn')
  await expect(page.locator('#savelistarea')).not.toContainText('未完成')
})
