/*
 * Checks that the till goes on selling without a network and that the shop ends up with each order
 * once. A sale made offline waits on the till, where data-count on #get_orderdetail_offline tells
 * how many there are and is empty when there are none. Tests cut the network with shop.cutOff,
 * sell through sell, come back with goBackOnline, upload, and compare shop.orders() with what was
 * sold. An answer marked lost stands for the hardest case: the shop has acted on the command, but
 * the till never hears of it.
 */
import type { Page } from '@playwright/test'
import {
  acceptBoxes,
  assam,
  attach,
  changeQuantity,
  expect,
  findOrder,
  openPaper,
  openSale,
  pay,
  puerh,
  type ShopHandle,
  scan,
  signIn,
  test,
} from './shop.ts'

/**
 * Sells the given codes for cash without a network. The cart may hold no other products at the
 * start and the codes must differ, because each scan has to add exactly one line; a repeated code
 * would only raise a quantity, and the wait would time out.
 */
async function sell(page: Page, ...codes: string[]) {
  const lines = page.locator('#cartarea .cartitem')
  for (const [at, code] of codes.entries()) {
    await scan(page, code)
    await expect(lines).toHaveCount(at + 1)
  }
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn_offline')
  await expect(page.locator('#grandtotal')).toContainText('0.00')
}

/**
 * Counts sales and not orders: a sale that is split into two orders still adds 1.
 */
const waiting = (page: Page) => page.locator('#get_orderdetail_offline')

async function goBackOnline(page: Page, shop: ShopHandle) {
  await shop.cutOff(false)
  await page.click('#sell_online')
}

/**
 * Returns only once nothing is waiting any more, so shop.orders() can be read straight afterwards.
 */
async function uploadAll(page: Page, shop: ShopHandle) {
  await goBackOnline(page, shop)
  await page.click('#upload_waiting')
  await expect(waiting(page)).toHaveAttribute('data-count', '')
}

/**
 * Pairs each price with the staff member on the order, which shows whether a late upload still
 * names the one who made the sale.
 */
const sold = async (shop: ShopHandle) =>
  (await shop.orders()).map(({ fields }) => [fields.checkoutprice, fields.staffmail])

test('the till sells on when the network goes in the middle of a sale, and when it starts without one', async ({
  page,
  shop,
  boxes,
}) => {
  // Triples the time limit, as this test waits through an unanswered order, a reload and an
  // upload.
  test.slow()
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#grandtotal')).toContainText('68.00')
  // The order reaches the shop but its answer doesn't reach the till. The till therefore can't
  // know whether the sale stands, and uploading it later is a repeat.
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await expect.poll(() => boxes.join()).toContain('服務沒有回應')
  await shop.cutOff(true)
  // A tap just as the notice comes up was meant for what lay there before.
  const met = page.evaluate(
    () =>
      new Promise((done) => {
        const button = document.querySelector('#sell_offline')!
        // Looks what a tap would hit in the moment in which the button appears.
        new MutationObserver(() => {
          const { x, y, width } = button.getBoundingClientRect()
          // A width of 0 means that the button isn't laid out yet. Once it is, the point 9 pixels
          // inside its corner must not belong to any button, or a tap already on its way would
          // trigger it.
          if (width) done(document.elementFromPoint(x + 9, y + 9)?.closest('button')?.id ?? 'nothing')
        }).observe(document, { subtree: true, childList: true, attributes: true })
      }),
  )
  await page.click('#cancelcheckout')
  expect(await met).toBe('nothing')
  await page.click('#sell_offline')
  await page.click('#gocheckout')
  await page.click('#gogocheckoutbtn_offline')
  await expect(waiting(page)).toHaveAttribute('data-count', '1')

  // Emptied so that the check after the reload sees only boxes that opened since then.
  boxes.length = 0
  await page.reload()
  await page.click('#sell_offline')
  // The notice is enough: no question opens as well.
  expect(boxes).toEqual([])
  await sell(page, assam, puerh)
  await expect(waiting(page)).toHaveAttribute('data-count', '2')
  await page.click('#print_last_offline')

  await uploadAll(page, shop)
  expect(boxes.join()).toContain('可能已經成立')
  // The shop takes the first order only once. The second sale is two orders, one for a consignor.
  const cashier = 'cashier@shop.test'
  // Each order of a split sale carries the price of the whole sale. The second sale is 68.00 +
  // 180.00 = 248.00, and that sum stands in both of its orders.
  expect(await sold(shop)).toEqual([
    ['68.00', cashier],
    ['248.00', cashier],
    ['248.00', cashier],
  ])
  expect((await shop.orders()).map(({ fields }) => fields.drawer_id)).toEqual(['31', '31', '31'])
})

// Runs once with the credit payment answered and once with its answer lost. In the first run the
// till knows that it has been paid; in the second it has to treat the payment as open.
for (const lost of [undefined, true] as const)
  test(`goods that credit ${lost ? 'may have' : 'has'} paid for keep their price when the network goes`, async ({
    page,
    shop,
    boxes,
  }) => {
    await openSale(page)
    // Five cost less apiece, and a member gets something off.
    await scan(page, assam, assam, assam, assam, assam)
    await attach(page)
    // Five at 61.20 make 306.00, and the member's 10 % brings that to 275.40. This price has to
    // last through the change to offline selling.
    await expect(page.locator('#grandtotal')).toContainText('275.40')
    await page.click('#gocheckout')
    await page.click('#call_voucher_pay')
    await scan(page, 'ctoken406')
    // Set only after the card is scanned, just before the click that sends the charge, so that no
    // earlier request uses up the lost answer.
    if (lost) await shop.next({ todo: 'search_qrcode_v2', lost })
    await page.click('#search_inv_id')
    if (lost) await expect(page.locator('#open_charge')).toBeVisible()
    else await page.click('.result [data-close]:visible')
    await shop.cutOff(true)
    await page.click('#checkout h2')
    await page.click('#sell_offline')
    // An unconfirmed charge doesn't count as payment, so the sale needs another one before it can
    // be finished.
    if (lost) await page.click('[datatext=信用卡]')
    await page.click('#gogocheckoutbtn_offline')
    await expect(waiting(page)).toHaveAttribute('data-count', '1')
    // Without a network, staff can't see whether the credit was taken. They may take money all the same, but are asked first.
    expect(boxes.filter((text) => text.includes('重複付款。是否仍然收取 $275.40'))).toHaveLength(lost ? 1 : 0)
    await uploadAll(page, shop)
    expect(await sold(shop)).toEqual([['275.40', 'cashier@shop.test']])
    // Back online, the till finds out that the credit had been taken after all and says that it
    // goes back to the member, who has also paid by card.
    await expect(page.locator('#complete_charge')).toHaveText(lost ? '已扣除，退回會員' : '')
  })

test('a waiting sale survives a sign-out and is ordered once, though this shop would take it twice', async ({
  page,
  shop,
  context,
}) => {
  test.slow()
  // The shop no longer recognises an order it already has, so sending the sale again would create
  // a second one. The till itself has to refrain from that.
  await shop.knowRepeats(false)
  await openSale(page)
  await page.click('[data-dialog=settingModal]')
  await page.selectOption('#offline_mode', '1')
  await page.click('#settingModal [data-close]')
  await sell(page, assam)
  await page.click('#sell_online')
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  await signIn(page, 'manager@shop.test')

  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  // The promise's executor runs at once, so goOn is the real release function before the route can
  // need it. The empty function only gives the variable a value until then.
  let goOn = () => {}
  const wanted = new Promise<void>((done) => (goOn = done))
  // Holds the order back in this tab, so that the upload is certainly still running when the
  // second tab opens.
  await page.route('**/api/**', async (route) => {
    if (route.request().postData()?.includes('todo=checkout_pos_v4')) await wanted
    await route.continue()
  })
  await page.click('#upload_waiting')
  await expect(page.locator('#offline_text')).toContainText('正在上傳訂單')
  // The sale was never lost, so no notice says that it was recovered.
  expect(await page.locator('.toast').allTextContents()).toEqual([])
  // A page of the same context shares the browser's storage, so it sees the same waiting sale. It
  // must not upload that sale while the first tab is at it.
  const other = await context.newPage()
  await other.goto('/index.html')
  await expect(other.locator('.modal-overlay')).toContainText('另一個分頁仍在完成')
  goOn()
  await acceptBoxes(other)
  await other.reload()
  await other.click('#get_orderdetail_offline')
  await expect(other.locator('#order_list_offline')).toContainText('沒有回應')
  await other.click('.viewhistory_offline')
  // Staff settle the unanswered order by hand, which takes it off the waiting list without sending
  // it again.
  await other.click('#order_stands')
  await expect(waiting(other)).toHaveAttribute('data-count', '')
  // The manager was signed in during the upload, yet the order names the cashier who sold the
  // goods.
  expect(await sold(shop)).toEqual([['68.00', 'cashier@shop.test']])
})

test('staff settle each order of a sale by itself, whether it was refused or never sent', async ({ page, shop }) => {
  await openSale(page)
  await page.click('[data-dialog=settingModal]')
  await page.selectOption('#offline_mode', '1')
  await page.click('#settingModal [data-close]')
  await sell(page, assam, puerh)
  await page.click('#sell_online')
  await page.click('#get_orderdetail_offline')
  await page.click('.viewhistory_offline')
  const goods = page.locator('#product_list_offline tr')
  // Restricted to visible buttons, so the match shrinks as orders are settled. The later
  // settle.click() relies on this, because a locator's click fails when more than one element
  // matches.
  const settle = page.locator('.order_stands:visible')
  await expect(goods).toHaveText([/未上傳/, /阿薩姆紅茶/, /未上傳/, /陳年普洱/])
  // Settles only the second order, before anything was sent. The first has to stay on 未上傳.
  await settle.last().click()
  await expect(goods).toHaveText([/未上傳/, /阿薩姆紅茶/, /已上傳/, /陳年普洱/])
  await shop.next({ todo: 'checkout_pos_v4', reply: { status: 400, msg: '未開倉' } })
  await page.click('#upload_waiting')
  await expect(goods.first()).toContainText('未開倉')
  await settle.click()
  await expect(waiting(page)).toHaveAttribute('data-count', '')
  await expect(goods).toHaveText([/阿薩姆紅茶/, /陳年普洱/])
  await expect(settle).toHaveCount(0)
  // One request for two orders: the order settled beforehand is skipped by the upload, and the
  // refused one isn't tried again after staff settle it.
  expect(await shop.requests('checkout_pos_v4')).toHaveLength(1)
})

test('an exchange during which the network goes is uploaded as a whole, and its goods can come back', async ({
  page,
  shop,
}) => {
  test.slow()
  await openSale(page)
  await findOrder(page, '109017')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#return_product_btn')
  await expect(page.locator('.watermark')).toBeVisible()
  await shop.cutOff(true)
  // This scan meets the dead network and brings up the notice with #sell_offline. The product
  // doesn't get into the cart, which is why one line is expected after the next scan.
  await scan(page, assam)
  await page.click('#sell_offline')
  await scan(page, puerh)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn_offline')
  await expect(waiting(page)).toHaveAttribute('data-count', '1')
  await goBackOnline(page, shop)
  // One product came back offline, so only the other can still be returned.
  await findOrder(page, '109017')
  await page.click('#return_product')
  await expect(page.locator('.select_return_product_checkbox')).toHaveCount(1)
  await page.click('#orderproductModal [data-close]')
  await page.click('#upload_waiting')
  await expect(waiting(page)).toHaveAttribute('data-count', '')

  await findOrder(page, '110002')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#return_product_btn')
  await pay(page)
  await expect(page.locator('#change_due')).toContainText('180.00')
  // The exchange becomes two orders, and both have to name 109017 as the order the goods came
  // from. The last entry returns goods that were themselves sold in the offline exchange.
  expect((await shop.orders()).map(({ fields }) => fields.return_order_id)).toEqual(['109017', '109017', '110002'])
})

test('goods that are paid for keep their price when the network goes or comes back, and gifts follow their quantity', async ({
  page,
  shop,
}) => {
  const gifts = page.locator('#cartarea [data-line^=d_]')
  // Pays 200.00 of the sale on the simulated card terminal, so part of it is paid before the
  // network or the quantity changes.
  const charge = async () => {
    await page.click('#gocheckout')
    await page.click('#call_macaupass_ecr_pay_macaupass')
    await page.fill('#macaupass_ecr_amount', '200')
    await page.click('#macaupass_ecr_sale')
    await shop.hold('card')
    await page.click('#macaupass_ecr_payModal header [data-close]')
  }
  await openSale(page, '?terminal=simulated')
  await scan(page, assam)
  await changeQuantity(page, 0, '9')
  await expect(gifts).toHaveCount(1)
  await expect(page.locator('#grandtotal')).toContainText('550.80')
  await charge()
  await shop.cutOff(true)
  await page.click('#sell_offline')
  await changeQuantity(page, 0, '3')
  await expect(gifts).toHaveCount(0)
  // Three would normally be too few for the lower price, but the paid sale keeps it: 3 x 61.20 =
  // 183.60. The gift is still bound to the quantity and goes.
  await expect(page.locator('#grandtotal')).toContainText('183.60')
  await changeQuantity(page, 0, '9')
  await expect(gifts).toHaveCount(1)
  // 9 x 61.20 = 550.80, less the 200.00 already paid by card.
  await expect(page.locator('#still_due')).toContainText('350.80')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn_offline')
  await expect(waiting(page)).toHaveAttribute('data-count', '1')

  await scan(page, assam)
  await changeQuantity(page, 0, '6')
  await charge()
  await page.click('[datatext=現金支付]')
  await goBackOnline(page, shop)
  // Offline this sale was priced at 6 x 68.00 = 408.00. Because it is partly paid, coming back
  // online must not lower it to 6 x 61.20 = 367.20.
  await expect(page.locator('#grandtotal')).toContainText('408.00')
  await page.click('#gogocheckoutbtn')
  // The pattern requires exactly one order, as the earlier offline sale is still waiting and
  // hasn't been uploaded.
  await expect.poll(() => shop.orders()).toMatchObject([{ fields: { checkoutprice: '408.00' } }])
})

test('the receipt of a sale without a network comes out of the printer', async ({ page, shop }) => {
  await openSale(page)
  const paper = await openPaper(page)
  await shop.cutOff(true)
  // The till notices the missing network through this scan, which makes #sell_offline available.
  await scan(page, assam)
  await page.click('#sell_offline')
  await sell(page, assam)
  await page.click('#print_last_offline')
  await expect(paper.locator('#sheets')).toContainText('Receipt(*離線*)')
  await expect(paper.locator('#sheets')).toContainText('阿薩姆紅茶罐裝 100g')
})
