/*
 * Playwright tests of the parcel lockers' screen in a window as narrow as a phone. Most sign in
 * with `openLockers`, change lists with `openList`, tick orders by their position and press a
 * button that works on the ticked ones. The outcome is then read from several sides: the rows
 * left, the count of ticked and listed orders in `#total_resultB`, the notices, the message boxes
 * and the requests the shop received. Refused, lost or delayed answers are arranged on `shop`
 * before the step that is to meet them.
 */
import type { Page } from '@playwright/test'
import { connectStar, expect, noticed, openPaper, press, scan, signIn, test, typeAnswer, typeIn } from './shop.ts'

test.use({ viewport: { width: 390, height: 844 } })

/**
 * Waits for the first order, because `tick` and counts of rows need a list that has arrived. Tests
 * in which the first list fails call `signIn` themselves.
 */
async function openLockers(page: Page, query = ''): Promise<void> {
  await signIn(page, 'lockers@shop.test', query)
  await expect(page.locator('.viewhistory').first()).toBeVisible()
}

/**
 * The title changes only once the list is there; a refused list leaves the old title standing.
 * Waiting for it keeps the next step from working on the previous list's rows.
 */
async function openList(page: Page, entry: string, title: string): Promise<void> {
  await page.click(`#${entry}`)
  await expect(page.locator('#list_title')).toHaveText(title)
}

/**
 * Orders that a search or a chosen merchant hides stay in the page, so only visible rows are
 * counted.
 */
const rows = (page: Page) => page.locator('#tolvane_B_list > li:visible')
/**
 * Places count from 0 over the whole list, hidden rows included. The click event is sent straight
 * to the box, without scrolling or a check that it can be seen. It toggles, so ticking the same
 * place twice takes the tick away.
 */
const tick = (page: Page, ...places: number[]) =>
  Promise.all(places.map((place) => page.locator('.selectorderB').nth(place).dispatchEvent('click')))

test('an order goes from its merchant into the locker and out again', async ({ page, shop }) => {
  await openLockers(page)
  expect(await shop.requests('search_product2')).toEqual([])
  const first = rows(page).first()
  // The text runs on after the order's number. This number has 13 characters; the orders read in
  // other tests have shorter ones and are cut at 10 or 12.
  const number = (await first.locator('.viewhistory .num').first().textContent())!.slice(0, 13)
  // The site is noted now, since the row is gone from this list once the order is taken in.
  const place = (await first.locator('strong').textContent())!
  await tick(page, 0)
  await page.click('#comfirm_content')
  await expect(page.locator('#getB_paylist')).toContainText('雨前茶莊 餘額: 250 Credits')
  // One ticked order at 10 Credits comes to 10, against the merchant's balance of 250.
  await expect(page.locator('#getB_paylist')).toContainText('1單 × 10 Credits = 10 Credits')
  await page.click('#pickup')
  await expect.poll(() => noticed(page)).toMatch(/success.*已收件: 1 張訂單/)
  await expect(rows(page)).toHaveCount(8)

  await openList(page, 'vela_tolvane_all', '發至櫃點')
  await page.getByRole('button', { name: place }).click()
  // Each action moves the order on, so the second round finds in the next list what the first one
  // sent there. The first entry is empty because its list is already open and narrowed to the
  // order's site.
  for (const [entry, title, action] of [
    ['', '發至櫃點', 'sendtobox'],
    ['tolvane_ok', '已投櫃', 'takeoktab'],
  ] as const) {
    if (entry) await openList(page, entry, title)
    // The order is found by its number, as its position differs from list to list.
    const row = rows(page).filter({ hasText: number })
    await row.locator('.selectorderB').click()
    await page.click(`#${action}`)
    await expect(row).toHaveCount(0)
    await expect(page.locator('#total_resultB')).toContainText('0/')
  }
})

test("an order that isn't paid is taken in with a supervisor's code, typed or scanned", async ({ page, boxes }) => {
  await openLockers(page)
  const unpaid = rows(page).filter({ hasText: '未付款' })
  await unpaid.locator('.selectorderB').click()
  await page.click('#comfirm_content')
  await page.click('#pickup')
  // A wrong code ends the attempt with a message and leaves the order in the list, so the steps
  // are gone through again before the right one.
  await page.fill('#vcode', '1111')
  await page.click('#vcode_ok')
  await expect.poll(() => boxes.at(-1)).toContain('授權驗證碼不正確')
  await page.click('#comfirm_content')
  await page.click('#pickup')
  await expect(page.locator('#vcode')).toBeFocused()
  // Nothing is clicked after the scan: the code from the reader must confirm itself. The focus is
  // awaited first, so that the code lands in the field.
  await scan(page, '2580')
  await expect(unpaid).toHaveCount(0)
})

test('only the chosen merchant’s orders are changed, one after the other, and every one that was not is named', async ({
  page,
  shop,
  boxes,
}) => {
  await openLockers(page)
  await openList(page, 'tolvane_ok', '已投櫃')
  await page.click('#total_resultB')
  await expect(page.locator('#total_resultB')).toContainText('10/10')
  await page.locator('.select_store').first().click()
  await page.click('#total_resultB')
  // The pattern wants the same digit on both sides of the slash, as in 4/4. The earlier 10/10
  // doesn't fit, because 0 is followed by 1, so the expectation can't pass on the old text.
  await expect(page.locator('#total_resultB')).toContainText(/(\d)\/\1/)
  const shown = await rows(page).count()
  // Only the next request of this kind is refused; the rest of the batch is answered as usual.
  await shop.next({ todo: 'tolvane_post_back', status: 600, reply: { message: 'The locker is open' } })
  await page.click('#returnback')
  await expect.poll(() => boxes.at(-1)).toContain('The locker is open')
  expect(boxes.at(-1)).toMatch(/請查看: 1\nCO#\d+: The locker is open/)
  // As many requests as orders shown: a refusal doesn't stop the batch, and the other merchants'
  // orders aren't sent. The refused one alone stays, still ticked, ready for another try.
  expect(await shop.requests('tolvane_post_back')).toHaveLength(shown)
  await expect(rows(page)).toHaveCount(1)
  await expect(rows(page).locator('.selectorderB')).toBeChecked()
})

test('an order that was returned on another device is not returned again', async ({ page, shop, boxes }) => {
  await openLockers(page)
  await openList(page, 'tolvane_ok', '已投櫃')
  await tick(page, 0, 1)
  const returned = rows(page).first()
  const number = (await returned.locator('.viewhistory .num').first().textContent())!.slice(0, 10)
  const order_id = (await returned.locator('.viewhistory').getAttribute('data-id'))!
  const txtToken = await page.evaluate(() => localStorage.getToken)
  // Sent straight to the service with the page's own token, as a second device would do it. The
  // page isn't told and still shows the order as ticked.
  await page.request.post('/api/get_data.php', { form: { todo: 'tolvane_post_back', txtToken, order_id } })
  await page.click('#returnback')
  await expect.poll(() => boxes.at(-1)).toContain(number)
  // Of the ten orders, the one returned elsewhere has left and the other is still ticked, hence
  // 1/9. The second press returns that one, which gives 0/8.
  await expect(page.locator('#total_resultB')).toContainText('1/9')
  await page.click('#returnback')
  await expect(page.locator('#total_resultB')).toContainText('0/8')
  expect(await shop.requests('tolvane_post_back')).toHaveLength(2)
  await openList(page, 'tolvane_return', '已回收')
  await expect(rows(page)).toHaveCount(6)
})

test('without an answer the batch stops, and what was not sent stays ticked', async ({ page, shop, boxes }) => {
  await openLockers(page)
  await openList(page, 'tolvane_ok', '已投櫃')
  await tick(page, 0, 1, 2)
  // A lost answer differs from a refusal: the service has made the change, but the page can't know
  // that. The batch therefore stops after one request instead of going on blindly with the other
  // two.
  await shop.next({ todo: 'tolvane_post_ok', lost: true })
  await page.click('#takeoktab')
  await expect.poll(() => boxes.at(-1)).toContain('其餘 2 張未送出')
  expect(await shop.requests('tolvane_post_ok')).toHaveLength(1)
  // The answer got lost, but the order was changed, so it leaves the list.
  await expect(page.locator('#total_resultB')).toContainText('2/9')

  const mark = page.locator('.over48').first()
  await expect(mark).toHaveText('已過48小時')
  // The answer to the tap is lost as well, and the mark must still end up showing the new state.
  await shop.next({ todo: 'over48', lost: true })
  await mark.click()
  await expect(mark).toHaveText('48小時內')
})

test('what was taken in before the network went leaves the list, and the rest is found out once it is back', async ({
  page,
  context,
  boxes,
}) => {
  await openLockers(page)
  await tick(page, 0, 1, 2)
  await page.click('#comfirm_content')
  let sent = 0
  await page.route('**/api/**', async (route) => {
    // The ampersand matters: without it, `tolvane_chkntakeA`, which fetches a list, would be
    // counted too. `++sent` runs only for requests that match, so the second order taken in is the
    // one that loses its answer.
    const isSecond = route.request().postData()?.includes('todo=tolvane_chk&') && ++sent === 2
    // The service does it, and its answer never arrives.
    if (isSecond) await route.fetch()
    // The network goes only after `route.fetch()` has finished, or the service would never get the
    // request.
    if (isSecond) await context.setOffline(true)
    await (isSecond ? route.abort() : route.continue())
  })
  await page.click('#pickup')
  await expect.poll(() => boxes.at(-1)).toContain('其餘 1 張未送出')
  // Three were ticked: the first is confirmed, the second has no answer and has to be looked at,
  // and the third was never sent.
  expect(boxes.at(-1)).toMatch(/已收件: 1 張訂單\n請查看: 1\nCO#\d+: 沒有回應/)
  // Only the confirmed order has left the nine. Back online, the page finds that the second was
  // taken in too, and just the third stays ticked among seven.
  await expect(page.locator('#total_resultB')).toContainText('2/8')
  await context.setOffline(false)
  await expect(page.locator('#total_resultB')).toContainText('1/7')
})

test('the first list comes once there is a network, and so do new numbers of the locker sites', async ({
  page,
  shop,
}) => {
  // Set up before signing in, because the first list is asked for as soon as the page opens.
  await shop.next({ todo: 'tolvane_chkntakeA', lost: true })
  await signIn(page, 'lockers@shop.test')
  await expect(page.locator('.simple-toast')).toContainText('網絡已中斷')
  // Any tap checks the sign-in. The answer shows that the network is back.
  await page.click('#swkeyboard')
  await expect(rows(page)).toHaveCount(9)

  const order_id = (await page.locator('.viewhistory').first().getAttribute('data-id'))!
  // Adds up the numbers beside the sites, so the test needn't know to which site the order
  // belongs: 2 and 3 give 5, and one more order anywhere gives 6.
  const ordersAtSites = async () =>
    (await page.locator('.tolvane_postlocation b').allTextContents()).reduce((sum, count) => sum + Number(count), 0)
  await openList(page, 'vela_tolvane_all', '發至櫃點')
  const before = await ordersAtSites()
  const txtToken = await page.evaluate(() => localStorage.getToken)
  // The order is taken in behind the page's back, so the numbers on the screen are now one too
  // low. Since the next refresh gets lost, they can be put right only after the tap that follows.
  await page.request.post('/api/get_data.php', { form: { todo: 'tolvane_chk', txtToken, order_id } })
  await shop.next({ todo: 'vela_tolvane_all', lost: true })
  await page.click('#vela_tolvane_all')
  // One notice for each lost answer. The `s` flag lets the dot run across line breaks between
  // them.
  await expect.poll(() => noticed(page)).toMatch(/網絡已中斷.*網絡已中斷/s)
  await page.click('#swkeyboard')
  await expect.poll(ordersAtSites).toBe(before + 1)
})

test('if a list is refused, the last list stays, with the buttons that belong to it', async ({ page, shop, boxes }) => {
  await openLockers(page)
  await shop.next({ todo: 'tolvane_postok', status: 300 })
  await page.click('#tolvane_ok')
  await expect.poll(() => boxes).toContain('權限不足')
  // Title, orders and buttons have to stay together. If the buttons changed before the answer
  // came, staff could mark orders as collected that haven't even been taken in.
  await expect(page.locator('#list_title')).toHaveText('拎貨上門')
  await expect(page.locator('#comfirm_content')).toBeVisible()
  await expect(page.locator('#takeoktab')).toBeHidden()
})

test('a reader ticks parcels and nothing else, and other codes and texts are looked for', async ({ page }) => {
  await openLockers(page)
  // The text ends in eight digits that aren't part of the order's number. They are cut off, since
  // the reader is to give the number alone.
  const numbers = (await page.locator('.viewhistory .num:first-of-type').allTextContents()).map((text) =>
    text.replace(/\d{8}$/, ''),
  )
  await scan(page, numbers[2]!)
  await scan(page, numbers[4]!)
  await expect(page.locator('#total_resultB')).toContainText('2/9')
  // Written in small letters on purpose: the search must find CO# all the same.
  await page.fill('#searchorderinfos', 'co#2417')
  await expect(rows(page)).toHaveCount(3)

  // A scanned parcel that isn't in this list changes nothing.
  await scan(page, 'CO#99999999')
  await expect.poll(() => noticed(page)).toMatch(/error.*畫面上沒有 CO#99999999/)
  await expect(rows(page)).toHaveCount(3)
  await page.click('#clear_search')
  const unpaid = rows(page).filter({ hasText: '未付款' })
  // Two orders are still ticked from the scans. The first press ticks the rest and the second
  // clears them all, so the unpaid order is the only one ticked afterwards.
  await page.click('#total_resultB')
  await page.click('#total_resultB')
  await unpaid.locator('.selectorderB').click()
  await page.click('#comfirm_content')
  await page.click('#pickup')
  await expect(page.locator('#vcode')).toBeFocused()
  // A scanned parcel isn't taken for the supervisor's code.
  await scan(page, numbers[2]!)
  await expect.poll(() => noticed(page)).toContain(`未選取 ${numbers[2]}`)
  await expect(page.locator('#vcode')).toBeVisible()
})

test('parcels that were looked for one by one are changed together', async ({ page, shop, boxes }) => {
  await openLockers(page)
  await openList(page, 'tolvane_ok', '已投櫃')
  const ids = await page.locator('.selectorderB').evaluateAll((boxes) => boxes.map((box) => box.dataset.oid!))
  const collected = [ids[1]!, ids[4]!, ids[7]!]
  const all = page.locator('#total_resultB')
  for (const [at, id] of collected.entries()) {
    await page.fill('#searchorderinfos', id)
    await expect(rows(page)).toHaveCount(1)
    // The box speaks for the visible rows, and the count for the whole list. With one parcel
    // collected and the next looked up, it is unticked while the count still says 1/10.
    await expect(all).toHaveAttribute('aria-checked', 'false')
    await all.click()
    await expect(all).toContainText(`${at + 1}/10`)
    await expect(all).toHaveAttribute('aria-checked', 'true')
  }
  await page.click('#takeoktab')
  await expect.poll(() => noticed(page)).toContain('已領取: 3')
  // The question names the ticked orders that the search hides, since staff may have forgotten them.
  expect(boxes[0]).toMatch(new RegExp(`\\(3 張\\)\n包括未顯示的：\nCO#\\d+${collected[0]}\nCO#\\d+${collected[1]}$`))
  // The search still shows a single row, yet the hidden orders are sent as well, one request for
  // each.
  expect((await shop.requests('tolvane_post_ok')).map(({ order_id }) => order_id)).toEqual(collected)
})

test('each merchant gets a slip of its own, and Enter starts no second batch while one is under way', async ({
  page,
  shop,
  boxes,
}) => {
  await openLockers(page)
  await tick(page, 0, 1)
  await page.click('#comfirm_content')
  await page.click('#prnt_receipt')
  await expect.poll(async () => (await shop.requests('comfirm_list')).length).toBe(3)
  // The first request covers both ticked orders, which belong to different merchants, and then one
  // follows for each slip. Ids `[a, b]` in the first must therefore give `[a]` and `[b]` in the
  // others.
  const [both, ...slips] = await shop.requests('comfirm_list')
  expect(slips.map(({ order_id }) => order_id)).toEqual([...both!.order_id!].map((id) => [id]))
  await page.click('#comfirm [data-close]')

  await openList(page, 'tolvane_ok', '已投櫃')
  await tick(page, 0)
  // Holding the answer back keeps the first batch under way while Enter is pressed again.
  const taken = await shop.holdBack('tolvane_post_ok')
  // Emptied so that the count at the end covers this batch alone: one question, which shows that
  // the second Enter asked nothing.
  boxes.length = 0
  await page.focus('#takeoktab')
  await press(page, 'Enter')
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await press(page, 'Enter')
  await taken()
  await expect.poll(() => noticed(page)).toMatch(/success.*已領取: 1/)
  expect(boxes).toHaveLength(1)
})

test('the tapped order opens, whatever the length of its number', async ({ page, shop }) => {
  await openLockers(page)
  const stationery = rows(page).filter({ hasText: '海港文具' }).first()
  await stationery.locator('.viewhistory').click()
  const goods = page.locator('#orderdetaillist li')
  // The angle brackets belong to the product's name and must appear as text. If the name were put
  // in as markup, that part would vanish.
  await expect(goods.first()).toContainText('貓咪貼紙 <限定版>')
  await expect(goods.first()).toContainText('59.70')
  await expect(goods.first().getByRole('link')).toHaveAttribute('href', 'https://paper.test/items/S3001')
  const number = await page.locator('#order_number').textContent()
  const [asked] = await shop.requests('gettolvaneorder')
  // The id that was asked for has five digits here, and with CO#2417 before it makes up the number
  // on the screen. Cutting a fixed number of digits off the end would open the wrong order for ids
  // of another length.
  expect([asked!.order_id!.length, `CO#2417${asked!.order_id}`]).toEqual([5, number])

  await page.click('#orderdetailarea [data-close]')
  await shop.next({ todo: 'gettolvaneorder', status: 300 })
  await stationery.locator('.viewhistory').click()
  // The whole list has to be this one entry, so the goods of the order opened before mustn't
  // remain.
  await expect(goods).toHaveText(['找不到此訂單'])
})

test.describe('while nobody answers', () => {
  // With this option the question stays open on the screen, so the test can see what a scan does
  // to it.
  test.use({ answersItself: true })

  test('the next parcel that is scanned answers no question', async ({ page, shop }) => {
    await openLockers(page)
    await tick(page, 0, 1)
    await page.click('#comfirm_content')
    await page.click('#pickup')
    await scan(page, '200298968')
    await expect.poll(() => noticed(page)).toContain('未選取 200298968')
    await expect(page.locator('.modal-overlay')).toContainText('(2 張)')
    // Had the scan confirmed the question, the two ticked orders would have been sent.
    expect(await shop.requests('tolvane_chk')).toEqual([])
  })
})

test('the merchant in sight is topped up, once, by a positive amount', async ({ page, shop, boxes }) => {
  await openLockers(page)
  await tick(page, 1)
  await page.click('#comfirm_content')
  await expect(page.locator('#getB_paylist')).toContainText('花城餅家 餘額: 35.50 Credits')
  await page.click('#add_point')
  // A negative amount is turned down in the page; the requests compared at the end don't contain
  // it.
  await typeAnswer(page, '-5')
  await expect.poll(() => boxes.at(-1)).toContain('不是有效的金額')
  await page.click('#add_point')
  // A parcel scanned now isn't taken for the amount.
  await scan(page, '200298968')
  await typeAnswer(page, '100')
  await expect(page.locator('#store_credit')).toHaveText('135.50')
  // The credit is booked but its answer is lost. Sending it again by itself could charge twice, so
  // the page warns and shows the new balance: 35.50 + 100 + 100 = 235.50, from exactly two
  // requests.
  await shop.next({ todo: 'add_credits', lost: true })
  await page.click('#add_point')
  await typeAnswer(page, '100')
  await expect.poll(() => boxes.at(-1)).toContain('充值可能已完成')
  await expect(page.locator('#store_credit')).toHaveText('235.50')
  expect((await shop.requests('add_credits')).map(({ store_id, credit }) => [store_id, credit])).toEqual([
    ['2002', '100'],
    ['2002', '100'],
  ])
})

test('labels come out of whatever printers the app holds, each by itself, and staff hear where', async ({
  page,
  shop,
  boxes,
}) => {
  const paper = await openPaper(page)
  await openLockers(page, '?platform=android')
  await tick(page, 0, 2)
  await page.click('#tolvane_print')
  await expect.poll(() => boxes).toEqual(['請注意\n\n您確認要打印Label嗎？\n(2 張)'])
  await expect(page.locator('#unprinted')).toContainText('沒有打印機可用')
  await page.click('#unprinted [data-dialog=printers]')
  await page.click('#btprnt')
  await page.selectOption('#btpPrinter', 'MTP-II')
  await page.click('#connect_bt')
  await expect(page.locator('#printer_health')).toContainText('藍芽打印機 MTP-II 已連接')
  await page.click('#printers [data-close]')
  // Printing again from here needs no new ticks: the labels that found no printer are still
  // waiting.
  await page.click('#print_again')
  await expect.poll(() => noticed(page)).toContain('藍芽打印機已打印 2 張標籤')
  const onBluetooth = paper.locator('article[data-device=bluetooth]')
  await expect(onBluetooth).toHaveCount(2)

  // The printer tells only when it prints that it has no paper, and later that it has.
  const button = page.locator('#starprnt, #mpop').locator('visible=true')
  await expect(button).toHaveClass(/success_badge/)
  await paper.selectOption('[data-device=bluetooth]', 'no-paper')
  await page.click('#tolvane_print')
  await expect(button).toHaveClass(/warning_badge/)
  await paper.selectOption('[data-device=bluetooth]', '')
  await page.click('#print_again')
  await expect(button).toHaveClass(/success_badge/)
  // Two labels from before and two now. The attempt without paper added none, and none came out
  // twice.
  await expect(onBluetooth).toHaveCount(4)

  // The app keeps the Bluetooth printer for the next staff, who connect only the Star printer.
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  await openLockers(page, '?platform=android')
  await connectStar(page)
  await tick(page, 0, 2)
  await page.click('#tolvane_print')
  await expect.poll(() => noticed(page)).toContain('Star 打印機、藍芽打印機已打印 2 張標籤')
  // The Bluetooth printer goes from four labels to six without having been connected again, while
  // the Star printer puts out its own two, each with a cut.
  await expect(onBluetooth).toHaveCount(6)
  await expect(paper.locator('article[data-device=star] [title="✂"]')).toHaveCount(2)

  // Printed orders stay ticked, to be taken in next. If a label fails, only its order stays ticked.
  await expect(page.locator('#total_resultB')).toContainText('2/9')
  await tick(page, 1)
  await expect(page.locator('#total_resultB')).toContainText('3/9')
  await shop.next({ todo: 'tolvane_print_label', status: 600, reply: { message: 'No label' } })
  await page.click('#tolvane_print')
  await expect(page.locator('#total_resultB')).toContainText('1/9')
  await expect(rows(page).first().locator('.selectorderB')).toBeChecked()
})

test('in the app a message opens its order, but not while orders are ticked', async ({ page }) => {
  const paper = await openPaper(page)
  await openLockers(page, '?platform=android')
  const number = (await rows(page).nth(1).locator('.viewhistory .num').first().textContent())!.slice(0, 12)
  // The app's message carries only the last five digits, and the page has to find the full number
  // of twelve characters from them.
  await typeIn(paper, '#push_order', number.slice(-5))
  await expect(page.locator('#order_number')).toHaveText(number)
  await expect(page.locator('#orderdetaillist li')).not.toHaveCount(0)
  await page.click('#orderdetailarea [data-close]')

  await tick(page, 0, 2)
  // With orders ticked, the message is merely offered. Opening it at once would cover the work
  // under way, so the details stay shut and the two ticks are kept until staff ask for the order.
  await typeIn(paper, '#push_order', number.slice(-5))
  await expect(page.locator('#order_message')).toBeVisible()
  await expect(page.locator('#orderdetailarea')).toBeHidden()
  await expect(page.locator('#total_resultB')).toContainText('2/9')
  await page.click('#open_order_message')
  await expect(page.locator('#order_number')).toHaveText(number)
  await expect(page.locator('#order_message')).toBeHidden()
})

test("the till on the same computer keeps its printer and its keyboard, whatever the lockers' staff choose", async ({
  page,
}) => {
  // This runs on each page load, so `??=` matters: a plain assignment would put back '1' every
  // time and hide a choice that the lockers' page had wrongly stored.
  await page.addInitScript(() => (localStorage.select_printer ??= '1'))
  await openLockers(page)
  await page.click('#swkeyboard')
  await page.click('#starprnt')
  await expect(page.locator('#web_printer_ip')).toBeVisible()
  await page.click('#web_printer_ip input:visible')
  await page.click('[name=select_printer]')
  // The printer's setting must still be the till's, and the tap on the keyboard button must have
  // left nothing under `keyboardshowhide`.
  const kept = await page.evaluate(() => [localStorage.select_printer, localStorage.keyboardshowhide])
  expect(kept).toEqual(['1', undefined])
})
