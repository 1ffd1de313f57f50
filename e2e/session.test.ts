/*
 * Follows a login through its life: signing in by role, losing the network, sharing one browser
 * between tabs, reloading and signing out. Tabs of one context share localStorage, and the tests
 * check that one tab sells at a time while the open sale moves to whichever takes over. Many tests
 * hold back an answer of the service, act while it is pending, then release it, so the order of
 * these steps is what they test. `boxes` collects the texts of the dialogs, by which the tests
 * tell what staff were asked or told.
 */
import type { Page } from '@playwright/test'
import {
  acceptBoxes,
  assam,
  attach,
  darjeeling,
  expect,
  findOrder,
  noticed,
  openSale,
  pay,
  press,
  type ShopHandle,
  scan,
  search,
  signIn,
  test,
  typeIn,
} from './shop.ts'

/** Sells a tea. The answer to its order waits until the test calls what this returns. */
async function sendOrder(page: Page, shop: ShopHandle, refusal = {}): Promise<() => Promise<void>> {
  await openSale(page)
  await scan(page, assam)
  // Must come before the payment, or the order could be answered before anything holds it.
  const answer = await shop.holdBack('checkout_pos_v4', refusal)
  await pay(page)
  // The page stores refused_order while the answer is still pending. Once it is there, a second
  // tab or a sign-out meets an order that is on its way.
  await page.waitForFunction(() => localStorage.refused_order)
  return answer
}

test('without having signed in, the sales screen sends to the login page', async ({ page }) => {
  await page.goto('/index.html')
  await page.waitForURL(/login\.html/)
  await expect(page.locator('#login_btn')).toBeVisible()
})

test('the staff of the parcel lockers reach their own page, and can leave it', async ({ page }) => {
  await signIn(page, 'lockers@shop.test')
  await page.waitForURL(/tolvane\.html/)
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
})

test('a role without a store signs in and keeps no store settings', async ({ page }) => {
  await signIn(page, 'guest@shop.test')
  const stored = await page.evaluate(() => ({ ...localStorage }))
  expect(stored).toMatchObject({ role_id: '2', my_email: 'guest@shop.test' })
  for (const key of ['store_id', 'my_id', 'mygoeasy']) expect(stored).not.toHaveProperty(key)
})

test('a tap asks once whether the login still holds', async ({ page, shop }) => {
  await openSale(page)
  const asked = async () => (await shop.requests('checktoken')).length
  // Wait until the sign-in and the start of the page have made their own checks.
  await page.waitForLoadState('networkidle')
  // The count is taken before the tap, since signing in has already added checks of its own.
  const before = await asked()
  await page.click('.rail [data-navigation-target=chat] .icon')
  await expect.poll(asked).toBe(before + 1)
  // The poll above ends at the first new check. Only after the network has been quiet does an
  // equal count show that no second one followed.
  await page.waitForLoadState('networkidle')
  expect(await asked()).toBe(before + 1)
})

test('one notice says that the network is lost, also in the app, and covers nothing until it is back', async ({
  page,
  context,
}) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openSale(page, '?platform=android')
  const notice = page.locator('#offline_state')
  await context.setOffline(true)
  await expect(notice).toContainText('🌐 網絡已中斷，請檢查您的連線')
  // Playwright refuses to click what another element covers, so these two clicks prove that the
  // notice leaves the cart usable while the network is down.
  await page.click('.to-cart')
  await page.click('#gocheckout')
  await context.setOffline(false)
  await expect.poll(() => noticed(page)).toContain('🌐 網絡已恢復')
  await expect(notice).toBeHidden()
})

test('signing out keeps the sales that the service does not know yet for their own merchant', async ({
  page,
  shop,
  boxes,
}) => {
  await signIn(page)
  const signedOut = await shop.holdBack('poslogout')
  // These three entries must come back when the same merchant signs in again. The parked cart that
  // is added to them below is not expected back from storage.
  const unsettled = {
    order_data: '[{"order":1}]',
    voucher_array: '{"V1":"30.0"}',
    use_macaupass_ecr_payment_array: '{"sale":{"1":"5.0"}}',
  }
  await page.evaluate((kept) => Object.assign(localStorage, kept, { savecartlist: '[{}]' }), unsettled)
  // The tap asks whether the login still holds, which it no longer does.
  const told = page.waitForResponse((answer) => !!answer.request().postData()?.includes('checktoken'))
  await page.click('#logout_btn')
  await told
  // Released after the failed check has been answered, so the page learns that its login is gone
  // while the sign-out is still pending. The exact list of boxes below shows that this adds no
  // message to the question.
  await signedOut()
  await page.waitForURL(/login\.html/)
  expect(boxes).toEqual(['請注意\n\n你是否登出系統嗎？'])
  expect(
    await page.evaluate(() => [localStorage.getToken, localStorage.savecartlist, localStorage.order_data]),
  ).toEqual([undefined, undefined, undefined])
  await signIn(page)
  expect(await page.evaluate(() => ({ ...localStorage }))).toMatchObject(unsettled)
})

test('goods that money was taken for stay in the cart, though staff reload, sign out or choose another shop', async ({
  page,
  boxes,
}) => {
  await openSale(page)
  await scan(page, assam)
  const total = page.locator('#gocheckout')
  await expect(total).toContainText('68.00')
  // A voucher entry in storage marks the sale as one for which money was taken. That is what has
  // to keep the goods through the steps below.
  await page.evaluate(() => localStorage.setItem('voucher_array', '{"V1":"30.0"}'))
  await page.click('#reloadpage')
  await page.waitForURL(/login\.html/)
  await page.waitForURL(/index\.html/)
  await expect(total).toContainText('68.00')
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  await openSale(page)
  await page.click('[data-dialog=settingModal]')
  await page.click('#chgshopnow')
  await expect(total).toContainText('68.00')
  // Another shop has none of these goods.
  await page.click('[data-dialog=settingModal]')
  // Unlike the change to the same shop above, this one must be refused: the message asks staff to
  // finish the order first, and shop_id stays 1.
  await page.selectOption('#setshopname', '2')
  await page.click('#chgshopnow')
  await expect.poll(() => boxes.join()).toContain('請先完成落單')
  expect(await page.evaluate(() => localStorage.shop_id)).toBe('1')
  await expect(total).toContainText('68.00')
})

test('only the tab opened last sells, until staff go on in another', async ({ page, context }) => {
  await openSale(page)
  await scan(page, assam)
  const second = await context.newPage()
  await second.goto('/index.html')
  await search(second, '紅茶')
  await expect(second.locator('[id="11011"]')).toBeVisible()
  await scan(second, assam)
  // The second tab took over the open sale with its one tea, and its own scan makes two: 2 × 68.00
  // = 136.00.
  await expect(second.locator('#gocheckout')).toContainText('136.00')

  await page.bringToFront()
  // This tab no longer sells, so the scan must be dropped. Had it counted, the total would be
  // 204.00 and not 136.00 when the tab takes over again.
  await scan(page, assam)
  // Browsers of 2022 don't know `inert`.
  await page.$$eval('[inert]', (parts) => {
    for (const part of parts) part.removeAttribute('inert')
  })
  // With `inert` gone, the focus has to be kept on the button by other means, however often staff
  // press Tab.
  await press(page, 'Tab', 'Tab', 'Tab')
  await expect(page.locator('#sell_here')).toBeFocused()
  await page.click('#sell_here')
  await expect(page.locator('#gocheckout')).toContainText('136.00')
  await expect(second.locator('#sell_here')).toBeVisible()
})

test('staff who go on in a tab wait for the order that it has sent', async ({ page, context, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  await page.click('#gocheckout')
  await page.click('[datatext=信用卡]')
  const order = await shop.holdBack('checkout_pos_v4')
  await page.click('#gogocheckoutbtn')
  await page.waitForFunction(() => localStorage.refused_order)
  const second = await context.newPage()
  await second.goto('/index.html')
  await page.bringToFront()
  // Awaited after the answer is released: the tab that takes over loads again, and the overlay
  // shows that it first waits for its own order.
  const loaded = page.waitForEvent('load')
  await page.click('#sell_here')
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await order()
  await loaded
  await expect(page.locator('#cartarea')).toContainText('未有商品')
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await expect(second.locator('#sell_here')).toBeVisible()
  await expect(page.locator('#sell_here')).toHaveCount(0)
})

test('a tab that is opened during an order waits for it, and the next customer gets nothing of that sale', async ({
  page,
  context,
  shop,
}) => {
  await openSale(page)
  await scan(page, assam)
  await attach(page)
  await page.click('[data-dialog=newGroup]')
  await typeIn(page, '#discount_p', '30')
  // 30 percent off 68.00 leaves 47.60.
  await expect(page.locator('#gocheckout')).toContainText('47.60')
  await page.click('#gocheckout')
  await page.click('[moptext="100"]')
  await page.click('[datatext=現金支付找續]')
  const order = await shop.holdBack('checkout_pos_v4')
  await page.click('#gogocheckoutbtn')
  await page.waitForFunction(() => localStorage.refused_order)

  const second = await context.newPage()
  await second.goto('/index.html')
  await expect(second.locator('.modal-overlay')).toContainText('另一個分頁仍在完成工作')
  await order()
  // The change of the finished sale is shown in the new tab, where staff now look: 100 − 47.60 =
  // 52.40.
  await expect(second.locator('#change_amount')).toHaveText('$ 52.40')
  await expect(second.locator('.cartitem')).toHaveCount(0)
  // Neither the member nor the discount may pass to the next customer, so the next tea costs the
  // full 68.00 again, also after a reload.
  await expect(second.locator('#mem_name')).toHaveText('到店')
  await scan(second, assam)
  await expect(second.locator('#gocheckout')).toContainText('68.00')
  await second.reload()
  await expect(second.locator('#gocheckout')).toContainText('68.00')
})

test('what is scanned before a page can sell waits until it can', async ({ page, context, shop }) => {
  const order = await sendOrder(page, shop)
  const second = await context.newPage()
  await second.goto('/index.html')
  await expect(second.locator('.modal-overlay')).toContainText('另一個分頁仍在完成工作')
  // The second tab is still waiting here, so it has to remember the code. The total of 130.00
  // further down is this tea alone, without the 68.00 of the order that was sent.
  await scan(second, darjeeling)
  await order()
  await expect(second.locator('.cartitem')).toHaveCount(1)
  await expect(second.locator('#gocheckout')).toContainText('130.00')
})

test('staff need not wait for a tab that does not finish, and what it does later changes nothing', async ({
  page,
  context,
  shop,
}) => {
  const order = await sendOrder(page, shop)
  const second = await context.newPage()
  await second.goto('/index.html')
  await second.click('#stop_waiting')
  // The sale has moved here with an order whose outcome is unknown, so the checkout has to show a
  // reason before staff charge again.
  await second.click('#gocheckout')
  await expect(second.locator('#refused_reason')).not.toBeEmpty()
  await order()
  await page.click('#sell_here')
  await expect(second.locator('#sell_here')).toBeVisible()
  // The late answer reached a tab that had lost the sale. If it had still cleared the cart, the
  // item would be gone now.
  await expect(page.locator('.cartitem')).toHaveCount(1)
})

test('a question that comes once another tab sells is answered with no', async ({ page, context, shop }) => {
  await openSale(page)
  await scan(page, assam)
  // Stops the payment at the stock check, before an order exists, so that the other tab can take
  // over in between.
  const stock = await shop.holdBack('check_stock')
  await pay(page)
  const second = await context.newPage()
  await second.goto('/index.html')
  await expect(page.locator('#sell_here')).toBeVisible()
  await stock()
  // The sale has arrived in the second tab. In the first, the one overlay is the cover with its
  // button, and no order may go out from there.
  await expect(second.locator('.cartitem')).toHaveCount(1)
  await expect(page.locator('.modal-overlay')).toHaveCount(1)
  expect(await shop.orders()).toEqual([])
})

test('a tab that asks for a supervisor keeps no other from selling', async ({ page, context }) => {
  await signIn(page, 'parttime@shop.test')
  await findOrder(page, '109013')
  await page.selectOption('#ordertype', 'B')
  await page.click('#chgordertype')
  // The first tab now waits for a supervisor's code, which is no order on its way. The second must
  // therefore open ready to sell, without a wait.
  await expect(page.locator('#vcode')).toBeFocused()
  const second = await context.newPage()
  await second.goto('/index.html')
  await expect(second.locator('#gocheckout')).toContainText('0.00')
  await page.click('#sell_here')
  await expect(second.locator('#sell_here')).toBeVisible()
})

test('signing out on the page for the parcel lockers leaves no sale to the next cashier', async ({ page, context }) => {
  await signIn(page, 'owner@shop.test')
  // The member makes this an open sale that a sign-out has to clear.
  await attach(page)
  const lockers = await context.newPage()
  await acceptBoxes(lockers)
  await lockers.goto('/tolvane.html')
  const covered = await context.newPage()
  await covered.goto('/index.html')
  // One tab now sells and one is covered. The sign-out comes from a third page, and both must
  // leave for the login.
  await expect(page.locator('#sell_here')).toBeVisible()
  await lockers.click('#logout_btn')
  for (const tab of [page, covered]) await tab.waitForURL(/login\.html/)
})

test('the page for the parcel lockers does not stay open for the next staff member', async ({ page, context }) => {
  await signIn(page, 'owner@shop.test')
  const lockers = await context.newPage()
  await lockers.goto('/tolvane.html')
  await expect(lockers.locator('#logout_btn')).toBeVisible()
  await page.click('#logout_btn')
  await lockers.waitForURL(/login\.html/)
})

test('signing out on the page for the parcel lockers waits for an order on its way, and the next cashier keeps the sale', async ({
  page,
  context,
  shop,
}) => {
  const order = await sendOrder(page, shop)
  const lockers = await context.newPage()
  await acceptBoxes(lockers)
  await lockers.goto('/tolvane.html')
  const waiting = await context.newPage()
  await waiting.goto('/index.html')
  await expect(waiting.locator('#stop_waiting')).toBeVisible()
  await lockers.click('#logout_btn')
  // The sign-out has to wait as well: if it went through now, the answer to the order would arrive
  // after the login had ended.
  await expect(lockers.locator('#stop_waiting')).toBeVisible()
  await order()
  for (const tab of [page, waiting, lockers]) await tab.waitForURL(/login\.html/)
  // The next cashier signs in where the last one signed out. The cart must start empty and then
  // keep its own tea, untouched by the tabs that were open before.
  await openSale(lockers)
  await expect(lockers.locator('.cartitem')).toHaveCount(0)
  await scan(lockers, assam)
  await expect(lockers.locator('#gocheckout')).toContainText('68.00')
  expect(page.url()).toContain('login.html')
})

test('an order that is refused after staff have left is reported at the next sign-in, and can be sent again', async ({
  page,
  context,
  shop,
  boxes,
}) => {
  const refuse = await sendOrder(page, shop, { status: 400, reply: { msg: '此店已休業' } })
  const lockers = await context.newPage()
  // Adds the dialogs of this page to the same array that the first page fills, so the checks below
  // read one sequence.
  await acceptBoxes(lockers, (text) => boxes.push(text))
  await lockers.goto('/tolvane.html')
  await lockers.click('#logout_btn')
  await expect(lockers.locator('#stop_waiting')).toBeVisible()
  await refuse()
  for (const tab of [page, lockers]) await tab.waitForURL(/login\.html/)
  await openSale(lockers)
  // The reason arrived when nobody was signed in, so it has to be kept until now. The goods are
  // kept too, which lets the checkout below send them again.
  await expect.poll(() => boxes.at(-1)).toContain('此店已休業')
  await lockers.click('#gocheckout')
  await lockers.click('#gogocheckoutbtn')
  await expect.poll(shop.orders).toHaveLength(1)
  await lockers.click('#logout_btn')
  // The test could hang if it closed a tab that is still loading a page.
  await lockers.waitForURL(/login\.html/)
  // Once the order has gone through, the old refusal must not be reported again.
  expect(boxes.at(-1)).not.toContain('此店已休業')
})

test('a refused sign-out changes nothing, and staff were told that it would empty the cart', async ({
  page,
  shop,
  boxes,
}) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  await shop.next({ todo: 'poslogout', status: 500, reply: { message: 'Not now' } })
  await page.click('#logout_btn')
  await expect.poll(() => boxes.join()).toContain('Not now')
  // The first box is the question before the sign-out. It has to warn about the cart even though,
  // after the refusal, the cart stays full.
  expect(boxes[0]).toContain('購物清單會清空')
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  expect(page.url()).toContain('index.html')
  expect(await page.evaluate(() => localStorage.getToken)).toBeTruthy()
})

test('staff who sign out just after parking their first cart find it again, and the next cashier here does not', async ({
  page,
  shop,
}) => {
  await signIn(page, 'trainee@shop.test')
  await page.waitForFunction(() => localStorage.store_discount_product_list)
  await scan(page, assam)
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  await page.click('#save_cart')
  // Follows the parking at once, with no wait for a save in between. The sign-out itself must see
  // to it that the cart has reached the service.
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  // Takes the first upload, which must already hold the parked cart.
  const [saved] = (await shop.requests('upload_tmp')).map(({ savecartlist }) => JSON.parse(savecartlist!))
  expect(saved).toHaveLength(1)
  await signIn(page, 'manager@shop.test')
  await page.click('#savecart_btn')
  await expect(page.locator('#savelistarea')).toHaveText('未有暫存訂單')
})

test('staff are asked before codes that wait for the catalogue are lost with a reload or a sign-out', async ({
  page,
  boxes,
}) => {
  // Only the catalogue's requests fail. The login works, while scanned codes can't be turned into
  // goods and stay listed as early scans.
  await page.route('**/api/**', (route) =>
    route.request().postData()?.includes('todo=search_product2') ? route.abort() : route.continue(),
  )
  for (const button of ['#reloadpage', '#logout_btn']) {
    // On the first pass no dialog has come yet, so the test signs in. After the reload the page
    // finds its own way back to the sales screen, and the second pass just waits for it.
    if (boxes.length) await page.waitForURL(/index\.html/)
    else await signIn(page)
    await expect(page.locator('#search_unknown')).toBeVisible()
    await scan(page, assam)
    await expect(page.locator('#early_scans')).toHaveText(assam)
    // Empties the array in place, because the fixture goes on adding to this same one.
    boxes.length = 0
    await page.click(button)
    await page.waitForURL(/login\.html/)
    expect(boxes.join()).toContain(assam)
  }
})

test('a sign-out counts though its answer is lost, and nobody is told that somebody else has signed in', async ({
  page,
  shop,
  boxes,
}) => {
  await openSale(page)
  await shop.next({ todo: 'poslogout', lost: true })
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  expect(boxes.join()).toContain('未能連接服務')
  // The login has ended at the service, and a later check could look as if another device had
  // taken it over. Staff may hear of the lost connection but not of that.
  expect(boxes.join()).not.toContain('其他設備')
})

test('reloading starts the screen afresh once the settings are saved, and keeps the login', async ({ page, shop }) => {
  await openSale(page)
  // The fresh start will forget this member.
  await attach(page)
  await page.evaluate(() => localStorage.setItem('btport', 'BT:mPOP'))
  const token = await page.evaluate(() => localStorage.getToken)
  const settings = await shop.holdBack('upload_tmp')
  const saved = page.waitForResponse((answer) => !!answer.request().postData()?.includes('todo=upload_tmp'))
  await page.click('#reloadpage')
  // The settings are still on their way, and the page must not leave before they are saved, or
  // they would be lost with it.
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await settings()
  expect((await saved).status()).toBe(200)
  await page.waitForURL(/login\.html/)
  await page.waitForURL(/index\.html/)
  // The login survives the fresh start, while btport, set by hand above, is cleared with the rest.
  expect(await page.evaluate(() => [localStorage.getToken, localStorage.btport])).toEqual([token, undefined])
  await expect.poll(() => page.evaluate(() => JSON.parse(localStorage.open_sale).foundBy)).toBe('')
})

test('what is scanned while the pages load for a fresh start is sold to the next customer', async ({ page }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#cartarea .line')).toHaveCount(1)
  let load = () => {}
  const loading = new Promise<void>((done) => (load = done))
  // Holds the login page, so that the old page stays up under its overlay and receives the next
  // scan.
  await page.route('**/login.html*', (route) => loading.then(() => route.continue()))
  await page.click('#reloadpage')
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await scan(page, darjeeling)
  load()
  await page.waitForURL(/login\.html/)
  await page.waitForURL(/index\.html/)
  // An array demands exactly as many lines as it has entries: the first tea is gone with its sale,
  // and the one scanned in between is all there is.
  await expect(page.locator('#cartarea .line')).toHaveText([/大吉嶺/])
})

test('the app signs in and out under its push token', async ({ page, shop }) => {
  await page.goto('/login.html?platform=ios')
  // The token has to be in storage before the sign-in, which sends it along. Its inner quotes
  // belong to the stored value and are sent too.
  await expect.poll(() => page.evaluate(() => localStorage.devicetoken)).toBe('"simulated-ios"')
  await signIn(page, undefined, '?platform=ios')
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  const device = { devicetoken: '"simulated-ios"', devicePlatform: 'iOS' }
  expect(await shop.requests('poslogin')).toMatchObject([device])
  expect(await shop.requests('poslogout')).toMatchObject([device])
})
