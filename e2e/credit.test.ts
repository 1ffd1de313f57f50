/*
 * Sells credit to members and takes it as payment, and checks that neither side loses money when
 * an answer is late, lost or refused. The tests steer the service from outside: they hold an
 * answer back, lose it after the work is done, or have a request fail, and then look at the page,
 * the requests and the orders. A charge whose outcome is unknown stays on the page as
 * `#open_charge`, also after a reload, until staff settle it. Most amounts follow from one tea at
 * $68 and a member who starts with $300.
 */
import type { Page } from '@playwright/test'
import {
  assam,
  attach,
  darjeeling,
  expect,
  noticed,
  openSale,
  scan,
  signIn,
  speakEnglish,
  test,
  typeAnswer,
  typeIn,
} from './shop.ts'

/**
 * Selling and spending credit both end in such a result, so only the one on screen counts.
 */
const success = (page: Page) => page.locator('.credit .result:visible')

test('a sale is paid with credit and cash, after a payment was taken back', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await scan(page, 'ctoken128')
  await page.click('#search_inv_id')
  // The whole sale is taken from the member's 300.00, which leaves 300 − 68 = 232.
  await expect(success(page)).toContainText('232.00')
  await page.click('.result [data-close]:visible')
  // Parking or clearing would have the credit pay for another customer's goods.
  await page.setViewportSize({ width: 1280, height: 480 })
  for (const turnsAway of ['#save_cart', '#cleancart']) {
    // Hovering scrolls to this button first. In the low window, the payment then has to be brought
    // back into view when staff are turned away.
    await page.hover('#call_voucher_pay')
    await page.click('#checkout [data-navigation-target]')
    await page.click(turnsAway)
    await expect(page.locator('.voucher_list')).toBeInViewport()
  }

  await page.click('.voucher_list')
  // Closing the question keeps the payment. Only the button inside it, two steps further on, takes
  // the payment back.
  await page.click('#voucher_undo .body [data-close]')
  await expect(page.locator('.voucher_list')).toHaveCount(1)
  await page.click('.voucher_list')
  await page.click('#return_checkout_voucher')
  await expect(page.locator('.voucher_list')).toHaveCount(0)

  await page.click('#call_voucher_pay')
  await page.click('#amount')
  // The amount starts as what is due, 68, so two presses of back empty it. The 99 typed instead is
  // more than the sale costs and is refused.
  for (const key of ['back', 'back', '9', '9', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
  await scan(page, 'ctoken128')
  await page.click('#search_inv_id')
  await expect(page.locator('#voucher_payModal .notice')).toHaveText('尚欠金額只有 $68')
  await page.click('#amount')
  for (const key of ['back', 'back', '3', '0', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
  await scan(page, 'ctoken128')
  await page.click('#search_inv_id')
  // 300 − 30 = 270, which also shows that the first 68 went back to the member. Without that, 202
  // would be left.
  await expect(success(page)).toContainText('270.00')
  await page.click('.result [data-close]:visible')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => noticed(page)).toContain('成功落單')
  const [order] = await shop.orders()
  // Credit of 30 and cash of 38 make up the 68. The order names only the second charge, V1002, and
  // not the one that was taken back.
  expect(order!.fields).toMatchObject({
    pay_array: { 現金購物禮券: '30', 現金支付: '38' },
    voucher_array: '{"V1002":"30.0"}',
  })
})

test('a product that is scanned while the service takes credit is sold', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await scan(page, 'ctoken128')
  const answer = await shop.holdBack('search_qrcode_v2')
  await page.click('#search_inv_id')
  // The scan has to fall between the request and its answer, so wait until the service has the
  // request.
  await expect.poll(() => shop.requests('search_qrcode_v2')).toHaveLength(1)
  await scan(page, darjeeling)
  await expect(page.locator('.cartitem')).toHaveCount(2)
  await answer()
  await expect(success(page)).toContainText('232.00')
  await page.click('.result [data-close]:visible')
  // The goods now cost 68 + 130, and the credit paid for the 68 that were due when it was asked
  // for.
  await expect(page.locator('#still_due')).toHaveText(/130\.00/)
})

test('credit is sold to a member by phone, and spent by phone, in English', async ({ page, shop }) => {
  await openSale(page)
  await speakEnglish(page)
  await page.click('.voucher_modal')
  await page.click('.sale_voucher_list >> nth=1')
  await expect(page.locator('.perks')).toContainText('100 points')
  await page.click('#voucher_payment_option [datatext=現金支付]')
  await page.click('#vchg_voucher_btn')
  await scan(page, 'ctoken128')
  await page.click('#voucher_buy_Modal header [data-close]')
  await page.click('#vchg_voucher_btn')
  // The card scanned before the dialog was closed is gone, so it can't receive credit meant for
  // the next member.
  await expect(page.locator('#voucher_add_qrcode')).toHaveValue('')
  await page.click('[data-tab=voucher_add_tel_area]')
  await page.click('#voucher_add_tel')
  await page.click('[data-tab=voucher_add_qrcode_area]')
  // Coming back to this tab must also bring the focus back to its field, or the scan would land
  // elsewhere.
  await scan(page, 'ctoken204')
  await expect(page.locator('#voucher_add_qrcode')).toHaveValue('ctoken204')
  await page.click('[data-tab=voucher_add_tel_area]')
  // The number is typed with a space, as people write it. The later payment gives it without one.
  await page.fill('#voucher_add_tel', '6600 0305')
  await page.click('#vchg_voucher_tel')
  // The member types what was sent to the phone.
  await typeAnswer(page, '0305')
  await expect(success(page)).toContainText('Recharge successful')
  await expect(success(page)).toContainText('1,000.00')
  await page.click('.result [data-close]:visible')
  await expect(page.locator('#voucher_lacking')).toHaveText('Choose a voucher to sell')
  await page.click('#cancel_voucher')

  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await page.click('[data-tab=voucher_checkout_tel]')
  await typeIn(page, '#checkout_tel', '66000305')
  await typeAnswer(page, '0305')
  // 1,000 − 68 = 932.
  await expect(success(page)).toContainText('932.00')
  // One payment by phone, with the code typed along the way, makes two of these requests. A higher
  // count would mean that something was sent again.
  expect(await shop.requests('use_voucher_tel')).toHaveLength(2)
  await page.click('.result [data-close]:visible')
  // The credit covers the whole sale, so no other payment method is chosen first.
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toHaveLength(1)

  // Staff give up a recharge. Its payment method is forgotten, and it gets no card that is scanned later.
  await page.click('.voucher_modal')
  await page.click('#voucher_payment_option [datatext=信用卡]')
  await page.click('.entry[data-navigation-target=chat]')
  await page.click('.voucher_modal')
  await expect(page.locator('#voucher_payment_option .selected')).toHaveCount(0)
  await page.click('#cancel_voucher')
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await scan(page, 'ctoken128')
  // The scan reaches the payment's field, although a recharge was begun and given up just before.
  await expect(page.locator('#inv_id')).toHaveValue('ctoken128')
})

test('a member who buys a package with a new level gets its discount on the goods in the cart', async ({ page }) => {
  await openSale(page)
  await scan(page, assam, assam)
  await attach(page, '66000305')
  await expect(page.locator('#gocheckout')).toContainText('136.00')
  await page.click('.voucher_modal')
  await page.click('.sale_voucher_list >> nth=2')
  await page.click('#voucher_payment_option [datatext=現金支付]')
  await page.click('#vchg_voucher_btn')
  await scan(page, 'ctoken305')
  await page.click('#vchg_voucher_qrcode')
  await page.click('.result [data-close]:visible')
  // Two teas cost 136.00. The new level takes a tenth off, 136 × 0.9 = 122.40, without the member
  // being attached again or the goods scanned anew.
  await expect(page.locator('#gocheckout')).toContainText('122.40')
  await expect(page.locator('#voucher_total_sum')).toContainText('3,000.00')
  await expect(page.locator('#lv_name')).toHaveText('Gold')
})

test('credit that was taken while the page was loaded anew is asked about, and counts', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  // Cash is only chosen here: the customer hasn't handed it over.
  await page.click('[datatext=現金支付]')
  await page.click('#call_voucher_pay')
  await scan(page, 'ctoken128')
  // The function that would release the answer is dropped, so the page never hears whether the
  // credit was taken.
  await shop.holdBack('search_qrcode_v2')
  await page.click('#search_inv_id')
  await expect.poll(() => shop.requests('search_qrcode_v2')).toHaveLength(1)
  await page.reload()
  const notice = page.locator('#open_charge')
  await expect(notice).toContainText('未能確定是否已從會員 ctoken128 扣除 $68.00 購物金')
  // Until staff settle the question, the sale still costs its full 68.
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  await page.click('#complete_charge')
  // Staff confirm the charge with its voucher number, which then goes into the order.
  await typeAnswer(page, 'V1001')
  await expect(notice).toBeHidden()
  await page.click('#gocheckout')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toHaveLength(1)
  const [order] = await shop.orders()
  // Credit pays all of the 68. The cash chosen before the reload isn't counted as well.
  expect(order!.fields).toMatchObject({ voucher_array: '{"V1001":"68.0"}', pay_array: { 現金購物禮券: '68' } })
})

test('credit goes back to the member if its answer comes after that of an order that was paid in cash', async ({
  page,
  shop,
}) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await scan(page, 'ctoken128')
  // The shop does the work, and its answers are lost.
  await shop.next({ todo: 'search_qrcode_v2', lost: true })
  await page.click('#search_inv_id')
  // The credit is still unanswered when the sale is paid in cash, so the customer may have paid
  // twice.
  await page.click('[datatext=現金支付]')
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#refused_reason')).toContainText('請先查看訂單履歷')
  // The order may already exist with cash as its payment. The credit can then no longer pay for
  // it, and the button offers to return it.
  await expect(page.locator('#complete_charge')).toHaveText('已扣除，退回會員')

  // The order history has the order, so staff remove its goods. The next customer's stay.
  await page.click('#cancelcheckout')
  await scan(page, darjeeling)
  await page.locator('#cartarea .qremove_item').first().click()
  // Only the first customer's tea, at the top of the cart, is removed. The 130.00 belongs to the
  // next customer.
  await expect(page.locator('#gocheckout')).toContainText('130.00')
  await page.click('#complete_charge')
  await typeAnswer(page, 'V1001')
  await expect.poll(async () => (await shop.requests('return_checkout_voucher')).length).toBe(1)
  await page.click('#gocheckout')
  await expect(page.locator('#paylist_select')).toHaveText('請選擇支付方式')
  // The returned credit and the cash belonged to the sale before, so the next customer starts with
  // no payment at all.
  await expect(page.locator('.voucher_list')).toHaveCount(0)
})

test('credit that is answered in a tab that staff have left pays in the tab that sells now', async ({
  page,
  shop,
  context,
}) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await page.fill('#amount', '20')
  await page.fill('#inv_id', 'ctoken128')
  const credit = await shop.holdBack('search_qrcode_v2')
  await page.click('#search_inv_id')
  await expect.poll(() => shop.requests('search_qrcode_v2')).toHaveLength(1)
  // A tab in the same context shares localStorage with the first, so it finds the same sale and
  // the charge that is under way.
  const now = await context.newPage()
  await now.goto('/index.html')
  await expect(now.locator('#stop_waiting')).toBeVisible()
  // The answer arrives in the old tab, yet 68 − 20 = 48 must show in the new one.
  await credit()
  await now.click('#gocheckout')
  await expect(now.locator('#still_due')).toContainText('48.00')
})

test('a reload never brings back a balance from before a payment', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await attach(page)
  const balance = page.locator('#voucher_total_sum')
  await expect(balance).toContainText('300.00')
  await page.click('#gocheckout')
  // The first payment is answered and the second isn't. The page can't tell whether that second 10
  // has left the member's balance.
  for (const lost of [undefined, true] as const) {
    await page.click('#call_voucher_pay')
    await page.fill('#amount', '10')
    await page.fill('#inv_id', 'ctoken128')
    if (lost) await shop.next({ todo: 'search_qrcode_v2', lost })
    await page.click('#search_inv_id')
    if (!lost) await page.click('.result [data-close]:visible')
  }
  await expect(page.locator('#open_charge')).toContainText('未能確定')
  await page.reload()
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  // The member comes back without a balance. Both the 300 from before and the amount after the
  // first payment might be wrong by now.
  await expect(balance).toBeEmpty()
})

/** Begins to sell the package of $500, to be paid on the terminal. */
async function chargeOnTerminal(page: Page) {
  // The page must have been opened with the simulated terminal. This returns while the terminal is
  // still waiting, so the caller decides with shop.hold what happens to the card.
  await page.click('.voucher_modal')
  await page.click('.sale_voucher_list >> nth=0')
  await page.click('#call_macaupass_ecr_pay_macaupass_voucher')
  await page.click('#vchg_voucher_btn')
  // Not scanned: some tests stop the clock, and keys then seem too slow for a barcode reader.
  await page.fill('#voucher_add_qrcode', 'ctoken128')
  await page.click('#vchg_voucher_qrcode_mpecr')
}

test('money taken on the terminal waits for its credit through a reload', async ({ page, shop }) => {
  await signIn(page, undefined, '?terminal=simulated')
  // Set before the charge starts: the terminal takes the money, and then the request for the
  // credit fails.
  await shop.next({ todo: 'add_voucher_user_qrcode', status: 400, reply: { msg: '系統繁忙' } })
  await chargeOnTerminal(page)
  await shop.hold('card')
  const notice = page.locator('#open_charge')
  await expect(notice).toContainText('已收款 $480.00，但會員 c_token128 未獲得 $500.00 購物金。系統繁忙')
  await page.reload()
  await page.click('#complete_charge')
  // The second attempt adds the 500 to the member's 300.
  await expect(success(page)).toContainText('800.00')
  await expect(notice).toBeHidden()
  // Completing the charge asks only for the credit again. A second terminal request would take the
  // $480 twice.
  expect(await shop.requests('use_macaupass_ecr')).toHaveLength(1)
})

test('a terminal that refuses costs nothing, and one that is silent leaves the question to staff', async ({
  page,
  shop,
}) => {
  // The clock must be in place before the page loads, so that the page's timers run on it.
  await page.clock.install()
  await signIn(page, undefined, '?terminal=simulated')
  await chargeOnTerminal(page)
  await shop.hold('201')
  await expect(page.locator('#voucher_buy_Modal .notice')).toContainText('餘額不足')

  await shop.fail({ terminal: 'silent' })
  // The dialog stayed open after the refusal, so the same sale can be tried again from here.
  await page.click('#vchg_voucher_qrcode_mpecr')
  await expect(page.locator('.preloader-box')).toContainText('請拍卡扣款...MOP 480.0')
  // Takes the page past its wait for the terminal without the test waiting that long.
  await page.clock.runFor(21_000)
  await expect(page.locator('#open_charge')).toContainText('終端機沒有回應')
  await page.click('#forget_charge')
  await expect(page.locator('#open_charge')).toBeHidden()
  // Neither the refusal nor the silence gave the member any credit.
  expect(await shop.requests('add_voucher_user_qrcode')).toHaveLength(0)
})

test('a sale that is paid costs the same for the next cashier, whose price list and rounding are others', async ({
  page,
}) => {
  await openSale(page)
  await page.click('#pricechg_btn')
  await page.click('[data-dialog=settingModal]')
  await page.click('[data-tab=setting-sync]')
  // Changes the rounding for the first cashier only. The second signs in with settings of their
  // own.
  await page.selectOption('#discard_floor', '1')
  await page.click('#settingModal [data-close]')
  await scan(page, assam)
  await page.click('[data-dialog=newGroup]:visible')
  await typeIn(page, '#discount_p', '7')
  await expect(page.locator('#grandtotal')).toContainText('55.00')
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await typeIn(page, '#inv_id', 'ctoken128')
  await page.click('.result [data-close]:visible')
  await page.click('#logout_btn')
  await page.waitForURL(/login/)
  await signIn(page, 'second@shop.test')
  // Wait for the second cashier's price list, or the check below could pass before the list had a
  // chance to change the total.
  await page.waitForFunction(() => localStorage.getItem('store_discount_product_list'))
  await expect(page.locator('#grandtotal')).toContainText('55.00')
  await page.click('#gocheckout')
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
  await scan(page, assam)
  // This isn't twice 55.00: once a product is added, the total is no longer just what the first
  // cashier's settings gave.
  await expect(page.locator('#grandtotal')).toContainText('111.00')
})
