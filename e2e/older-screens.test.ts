/*
 * Works through the older sales screens, which differ in the address they send commands to, the
 * fields of their orders and the features they offer. A table drives one long day at the till for
 * five of them, with sale, return, report and recharge in a single test, so each step builds on
 * the orders and the state the earlier ones left. The tests after it cover what sets single
 * generations apart, such as options, coupons, gifts, points and carts on hold. Several end by
 * searching boxes for complaints about commands that the service doesn't know.
 */
import {
  assam,
  attach,
  changeQuantity,
  connectStar,
  darjeeling,
  enter,
  expect,
  noticed,
  openPaper,
  pay,
  scan,
  search,
  test,
  typeIn,
} from './shop.ts'

/** The fields of an order, as they are sent. */
const order =
  'todo txtToken shop_id setshop checkoutprice pay_array voucher_array cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel warehouse_id discount_info_array coupon_discount_info_array return_order_id order_pt_get order_pt_use'

/**
 * Puts the two discard fields right after checkoutprice and other_fee at the end. The position
 * matters, because the test compares the field names as one string, in the order in which they
 * were sent.
 */
const ninth = `${order} other_fee`.replace('checkoutprice', 'checkoutprice discard_floor_val discard_floor')

/** Older sales screens, by what their pages' names end with: where their commands go, and which fields their orders have. */
const screens = [
  { name: 'v6', address: 'index6.php', order: order.replace(' order_pt_get order_pt_use', '') },
  { name: 'v7', address: 'index7.php', order },
  { name: 'v9', address: 'index9.php', order: ninth },
  { name: 'v90', address: 'index7.php', order: ninth },
  { name: 'v91', address: 'index9.php', order: ninth },
]

// The order taken from the table hides the constant of the same name, so inside the test it means
// this screen's own fields. A screen's name doesn't give away its address: v90 uses index7.php and
// v91 uses index9.php.
for (const { name, address, order } of screens) {
  test(`a short day at the till of ${name}`, async ({ page, shop, boxes }) => {
    test.slow()
    const paper = await openPaper(page)
    const receipts = paper.locator('article[data-device=star]')
    // Collects the path of each POST from before the sign-in onwards. A set is enough, as only the
    // different addresses matter at the end.
    const places = new Set<string>()
    page.on('request', (request) => request.method() === 'POST' && places.add(new URL(request.url()).pathname))

    await enter(page, `index_${name}`)
    await connectStar(page)
    await page.click('#swkeyboard')

    await search(page, darjeeling)
    await expect(page.locator('#cartarea')).toContainText('130.00')
    await page.click('#save_cart')
    await expect(page.locator('#cartarea .line')).toHaveCount(0)
    // The reload clears whatever the page held in memory, so a cart that can be opened afterwards
    // must have been stored.
    await page.reload()
    await page.click('#savecart_btn')
    await page.click('.opensetcart')
    await expect(page.locator('#cartarea')).toContainText('130.00')

    // A member of a level pays 10 % less.
    await attach(page)
    await expect(page.locator('#grandtotal')).toContainText('117.00')
    await pay(page)
    await expect(page.locator('#cartarea .line')).toHaveCount(0)
    await expect(receipts.filter({ hasText: '大吉嶺' })).toHaveCount(1)
    // Exactly the first checkout request is examined here; the return further down sends another.
    const [sent] = await shop.requests('checkout_pos_v4')
    expect(Object.keys(sent!).join(' ')).toBe(order)
    // These screens send the price with one decimal, 117.0, although the page shows 117.00.
    expect(sent!.checkoutprice).toBe('117.0')
    // The shop leaves it to the screen to have the order mailed.
    await expect(paper.locator('article[data-device=mail]')).toHaveCount(2)

    await page.click('#order_history_btn')
    // The first order that a test places gets the number 110001, so the element's id is known in
    // advance.
    await page.click('#COID110001')
    await expect(page.locator('#shiptype')).toHaveText('門市取貨')
    await page.click('#reprint')
    // The count includes the receipt from the sale, so 2 means that the reprint added one.
    await expect(receipts.filter({ hasText: '大吉嶺' })).toHaveCount(2)

    // Returned goods are paid back as they were paid.
    await page.click('#return_product')
    await page.click('.select_return_product_checkbox')
    // Some screens take the member's discount off the refund only if staff tick it as a fee.
    if (order.includes('other_fee')) await page.click('#other_fee_use')
    await page.click('#return_product_btn')
    await expect(page.locator('#grandtotal')).toContainText('-117.00')
    await pay(page)
    await expect(page.locator('#cartarea .line')).toHaveCount(0)
    // The refund mirrors the sale, with the level discount included. Paying back the undiscounted
    // 130.00 would give the customer 13.00 too much.
    expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['117.0', '-117.0'])

    await page.click('[data-navigation-target=reportarea]')
    await page.click('[data-dialog=r_ol_moneyout]')
    await page.fill('#payout_amount', '20')
    await page.fill('#payout_remark', '茶杯')
    await page.click('#payout_btn')
    await expect(page.locator('#report_pay_list')).toContainText('茶杯')
    // The till changes to today's report, where money that comes back from an expense belongs.
    await page.click('[data-dialog=r_ol_setting]')
    // Moves the report to the last seven days first. Otherwise today's report would already be
    // open, and the change back to it after the money is returned couldn't be seen.
    await page.click('#r_7dayslist')
    await expect(page.locator('#report_type')).toHaveText('最近七天')
    await page.click('[data-dialog=return_pay]')
    await page.fill('#pay_return_amount', '5')
    await page.fill('#pay_return_remark', '找零')
    await page.click('#pay_return_btn')
    await expect(page.locator('#report_type')).toHaveText('今天')
    await expect(page.locator('#report_pay_list')).toContainText('找零')

    await page.click('[data-navigation-target=chat]')
    await page.click('.voucher_modal')
    await page.click('.sale_voucher_list >> nth=0')
    await page.click('#voucher_payment_option [datatext=現金支付]')
    await page.click('#vchg_voucher_btn')
    // The dialog stays open, so the next card gets the same package.
    for (const [code, name] of Object.entries({ ctoken128: '陳大文', ctoken204: '張三' })) {
      // The code is entered on the page that stands for the devices and not on the till, so this
      // also checks that a scan made there reaches the open dialog.
      await typeIn(paper, '#scan', code)
      await expect(page.locator('#voucher_buy_result')).toContainText(name)
    }
    await page.click('#pickuparea_voucher [data-close]')

    await page.click('#logout_btn')
    await page.waitForURL(`**/login_${name}.html?platform=ios`)
    // Screens must not mix addresses: one command sent to another generation's address would add a
    // second path to the set.
    expect([...places].filter((place) => place.startsWith('/api/'))).toEqual([`/api/${address}`])
    expect(boxes.filter((text) => /older screen|knows no command|lacks|未能/.test(text))).toEqual([])
  })
}

// The two generations share the steps and differ only in what happens to a product that has
// options.
for (const { name, asks } of [
  { name: 'sixth', asks: true },
  { name: 'fifth', asks: false },
]) {
  test(`the ${name} generation sells a package like any other product, and ${asks ? 'asks for options' : 'knows no options'}`, async ({
    page,
  }) => {
    await enter(page, asks ? 'index_v6' : 'index_v5')
    await page.click('#swkeyboard')
    await search(page, '茶葉禮盒')
    await expect(page.locator('#cartarea')).toContainText('320.00')
    await expect(page.locator('#search_result .tags')).toHaveCount(0)
    await search(page, '手沖熱茶')
    // Without options the tea goes straight into the cart: 320.00 + 32.00 = 352.00. With options
    // the dialog has to open first.
    if (asks) await expect(page.locator('#superoptionModal')).toBeVisible()
    else await expect(page.locator('#grandtotal')).toContainText('352.00')
  })
}

// An empty list of writers is a real expectation: toHaveText with an empty array passes only if no
// such element is found.
for (const [name, writers] of [
  ['index_v9', ['by - 張三', 'by - 李小玲']],
  ['index_v5', []],
] as const) {
  test(`the shop’s messages stand on the right on ${name}, and ${writers.length ? 'tell' : 'don’t tell'} who wrote them`, async ({
    page,
  }) => {
    await enter(page, name)
    await page.click('#order_history_btn')
    await scan(page, '109012')
    const messages = page.locator('#smscontent li')
    // The position is read from the computed style, so it holds whichever class or rule puts the
    // shop's messages at the end and the customer's at the start.
    await expect(messages.filter({ hasText: '多謝' })).toHaveCSS('justify-self', 'end')
    await expect(messages.filter({ hasText: '已轉賬' })).toHaveCSS('justify-self', 'start')
    // Names that are in the page but hidden are left out, because what counts is whether staff can
    // see them.
    await expect(messages.getByText('by - ').filter({ visible: true })).toHaveText(writers)
  })
}

test('the seventh generation sells more of a package, offers coupons, and closes orders with one code', async ({
  page,
  boxes,
}) => {
  await enter(page, 'index_v7')
  await page.click('#swkeyboard')
  await search(page, '下午茶組合')
  // The third choice of the package carries a surcharge of 18, which is part of the 158.00.
  // Doubling the quantity has to double the surcharge too: 2 x 158.00 = 316.00.
  await page.selectOption('.package_option >> nth=2', { label: '芝麻〔18〕' })
  await page.click('#package_add')
  await expect(page.locator('#grandtotal')).toContainText('158.00')
  await changeQuantity(page, 0, '2')
  await expect(page.locator('#grandtotal')).toContainText('316.00')
  await attach(page)
  await page.click('[data-dialog=member_menu]')
  await page.click('.coupon_list')
  await expect(page.locator('#coupon_list_html')).toContainText('正價貨品(特價品除外)')
  await page.click('.coupon:has-text("九折") .use_coupon')
  await page.click('#couponModal [data-close]')
  // The member's 10 % and the coupon's 10 % are added and not applied one after the other: 316.00
  // less 20 % is 252.80, whereas two steps would give 255.96.
  await expect(page.locator('#grandtotal')).toContainText('252.80')

  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  // Ticks all listed orders, so the status and the code that follow are entered once for the whole
  // list.
  await page.click('#checktotal')
  await page.click('[data-dialog=edit_status]')
  await page.selectOption('#pl_ordertype', 'Y')
  await page.click('#pl_chgorderstatus')
  await page.fill('#vcode', '2580')
  await page.click('#vcode_ok')
  await expect(page.locator('#edit_status')).toBeHidden()
  await expect(page.locator('#order_list > li')).toHaveCount(0)
  expect(boxes.filter((text) => /older screen|knows no command|lacks|未能/.test(text))).toEqual([])
})

test('the ninth generation gives gifts, cuts fractions off an order, and sells it again', async ({
  page,
  shop,
  boxes,
}) => {
  await enter(page, 'index_v9')
  await page.click('#swkeyboard')
  await page.click('[data-dialog=settingModal]')
  await page.click('[data-tab=setting-sync]')
  // toHaveText with an array also fixes the number of entries, so this screen may offer these two
  // choices and no third.
  await expect(page.locator('#discard_floor option')).toHaveText(['關閉', '訂單'])
  await page.selectOption('#discard_floor', '1')
  await page.click('#settingModal [data-close]')

  // Five packs cost 10 % less than the web price.
  await search(page, assam)
  // 324.00 is 5 x 64.80, which is a web price of 72.00 less 10 %.
  await changeQuantity(page, 0, '5')
  await expect(page.locator('#grandtotal')).toContainText('324.00')
  await search(page, '青瓷茶壺')
  const gift = page.locator('.line', { hasText: '贈送' })
  await expect(gift).toContainText('試飲茶包')

  await attach(page, '66000204')
  await page.click('[data-dialog=member_menu]')
  await page.click('.pt_auto_save_add')
  await expect(page.locator('.member .pt_auto_save_html')).toHaveText('(積分計劃)')
  // The teapot brings the goods to 544.00, and this member's 5 % leaves 516.80. Cutting off the
  // fraction makes 516.00.
  await expect(page.locator('#grandtotal')).toContainText('516.00')
  await expect(gift).toHaveCount(1)
  await pay(page)
  await expect(page.locator('#cartarea .line')).toHaveCount(0)
  const [order] = await shop.orders()
  // The 0.80 that was cut off travels with the order in discard_floor_val, so that 516.0 + 0.80
  // gives the sum before the cut.
  expect(order!.fields).toMatchObject({ checkoutprice: '516.0', discard_floor_val: '0.80', discard_floor: '1' })

  await page.click('#order_history_btn')
  await page.click('#COID110001')
  await page.click('#add_order_product')
  // Selling the order again starts from the goods at 544.00, without the member's 5 % and the cut
  // fraction. The gift has to come once: copying it from the old order and giving it anew would
  // make two.
  await expect(page.locator('#grandtotal')).toContainText('544.00')
  await expect(gift).toHaveCount(1)
  expect(boxes.filter((text) => /older screen|knows no command|lacks|未能/.test(text))).toEqual([])
})

// The ending of the sign-in page's name has to survive both ways. Losing it would send staff to
// the page or the sign-in of another screen.
test('the lockers’ staff find their page from any screen, and come back to its sign-in', async ({ page }) => {
  for (const name of ['_v9', '_v1']) {
    await page.goto(`/login${name}.html`)
    await page.fill('#email', 'lockers@shop.test')
    await page.fill('#password', 'demo')
    await page.click('#login_btn')
    await page.waitForURL(`**/tolvane${name}.html`)
    await expect(page.locator('#tolvane_B_list > li').first()).toBeVisible()
    await page.click('#logout_btn')
    await page.waitForURL(`**/login${name}.html`)
  }
})

test('if a member’s price comes after credit has paid, staff are told how much they have to give back', async ({
  page,
  shop,
  boxes,
}) => {
  await enter(page, 'index_v9')
  await page.click('#swkeyboard')
  await scan(page, assam, darjeeling)
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await typeIn(page, '#inv_id', 'ctoken128')
  await page.click('#voucher_payModal .result [data-close]')
  // The credit has already paid the price without a member. Attaching one now lowers the total
  // below what was paid, and the difference appears in #to_refund.
  await attach(page)
  await expect(page.locator('#to_refund')).toBeVisible()
  await page.click('#gogocheckoutbtn')
  // The overpayment doesn't block the sale: the order goes through, and staff are told the amount
  // in a box because this screen can't return credit.
  await expect.poll(() => shop.orders()).toHaveLength(1)
  expect(boxes.join()).toMatch(/購物金多付了 \$\d+\.\d\d，此畫面不能退回/)
})

for (const name of ['index_v4', 'index_v7', 'index_v9']) {
  test(`a cart that an older till has put on hold for a member keeps its prices on ${name}`, async ({ page, shop }) => {
    // Signs in as the owner, for whom a cart is already on hold. The test doesn't save one itself.
    await enter(page, name, 'ios', 'owner@shop.test')
    await page.click('#savecart_btn')
    await page.click('.opensetcart')
    await expect(page.locator('.member.attached')).toBeVisible()
    // Opening the cart attaches its member, and that must not price the goods anew: the total
    // stays at the 289.80 with which the cart was put on hold.
    await expect(page.locator('#grandtotal')).toContainText('289.80')
    await pay(page)
    await expect(page.locator('#cartarea .line')).toHaveCount(0)
    // The next sale has the prices of today.
    await page.click('#swkeyboard')
    await search(page, darjeeling)
    // The kept prices belong to that one cart. If they outlived the payment, this product could be
    // sold at an old price.
    await expect(page.locator('#grandtotal')).toContainText('130.00')
    expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['289.8'])
  })
}

test('where the whole order earns points, they all go when its discounted goods come back on the seventh generation', async ({
  page,
  shop,
}) => {
  await enter(page, 'index_v7')
  // Written straight into the browser's storage under this screen's own prefix, before the member
  // is attached and the goods are added.
  await page.evaluate(() => (localStorage['index_v7:save_pt'] = '0'))
  await page.click('#swkeyboard')
  await attach(page)
  for (const product of ['大吉嶺', '青瓷茶壺']) await search(page, product)
  // 130.00 + 220.00 = 350.00, less the member's 10 %.
  await expect(page.locator('#grandtotal')).toContainText('315.00')
  await page.click('#gocheckout')
  // The 35.0 points match a tenth of the undiscounted 350.00; a tenth of the 315.00 paid would be
  // 31.5.
  await expect(page.locator('#checkout .agpt_val')).toHaveText('35.0')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#cartarea .line')).toHaveCount(0)
  await page.click('#order_history_btn')
  await page.click('#COID110001')
  await page.click('#return_product')
  // Each box is picked by its position, since a click on the locator as a whole would fail with
  // two matches.
  for (const line of [0, 1]) await page.locator('.select_return_product_checkbox').nth(line).click()
  await page.click('#return_product_btn')
  await expect(page.locator('#grandtotal')).toContainText('-315.00')
  await pay(page)
  await expect(page.locator('#cartarea .line')).toHaveCount(0)
  const orders = await shop.orders()
  // Returning both lines takes back exactly the 35 points of the sale, so the member ends up with
  // neither a gain nor a loss.
  expect(orders.map(({ fields }) => fields.order_pt_get)).toEqual(['35', '-35'])
  // Only a price that staff have typed has this field.
  expect(JSON.stringify(orders)).not.toContain('item_price_nochg')
})

for (const name of ['index_v7', 'index_v4']) {
  test(`after a recharge on ${name} the next card is recharged too, but no card twice unless staff begin that, and none once staff go on selling`, async ({
    page,
    shop,
    boxes,
  }) => {
    // Lists the cards that were really charged, in order. asked counts the questions about the
    // amount, and comparing both at the end shows that no question came up for a card that was
    // then left alone.
    const recharged = async () => (await shop.requests('checkout_voucher_v2')).map(({ qrcode }) => qrcode)
    const asked = () => boxes.filter((text) => text.includes('充值金額')).length
    await enter(page, name)
    await page.click('.voucher_modal')
    await page.click('.sale_voucher_list >> nth=0')
    await page.click('#voucher_payment_option [datatext=現金支付]')
    await page.click('#vchg_voucher_btn')
    await scan(page, 'ctoken128')
    await expect(page.locator('#voucher_buy_result')).toContainText('陳大文')
    // The card still lies on the reader.
    await scan(page, 'ctoken128')
    // The recharge dialog is still open, yet a product's code has to go into the cart and not be
    // taken for a card.
    await scan(page, assam)
    await expect(page.locator('.cartitem')).toHaveCount(1)
    await page.click('#pickuparea_voucher [data-close]')
    await scan(page, 'ctoken128')
    // The card that was just recharged is not charged again. It is reported like a code that found
    // no product, so staff learn that the scan had no effect.
    await expect.poll(() => noticed(page)).toContain('請核對這些條碼是否已加入購物車：ctoken128')
    // A different card is recharged although the dialog was closed, because the chosen package and
    // payment still apply.
    await scan(page, 'ctoken204')
    await expect(page.locator('#voucher_buy_result')).toContainText('張三')
    await page.click('#pickuparea_voucher [data-close]')
    await scan(page, 'ctoken204')
    // Pressing the button is how staff begin a second recharge of the same card on purpose. The
    // field has to be empty, as a code left in it could charge the card without a new scan.
    await page.click('#vchg_voucher_btn')
    await expect(page.locator('#voucher_add_qrcode')).toHaveValue('')
    await scan(page, 'ctoken204')
    await expect(page.locator('#voucher_buy_result')).toContainText('張三')
    await page.click('#pickuparea_voucher [data-close]')

    // Ends the recharging. From here on a card must neither be charged nor attach its member to
    // the sale.
    await page.click('#cancel_voucher')
    await scan(page, 'ctoken305')
    await scan(page, darjeeling)
    // Waiting for the second product gives the scan of ctoken305 before it time to show any
    // effect, so the counts below are not taken too early.
    await expect(page.locator('.cartitem')).toHaveCount(2)
    // Of the cards scanned, ctoken128 was charged once and ctoken204 twice, the second time at the
    // staff's wish. That makes three charges and three questions.
    expect([await recharged(), asked()]).toEqual([['ctoken128', 'ctoken204', 'ctoken204'], 3])
    await expect(page.locator('.member.attached')).toHaveCount(0)
  })
}
