/*
 * Plays staff who work with orders that already exist or were just sold: finding, exchanging,
 * refunding, paying, sending off, and opening from messages. A test acts on the sales screen, then
 * compares what the page shows with the requests and orders that `shop` reports, the boxes that
 * came up and, where something is printed, the output on the page from `openPaper`. Steps build on
 * each other inside a test, since a sale made there gets the number 110001 and the next one
 * 110002. An answer that has to come late is held back before the click that asks for it.
 */
import {
  assam,
  attach,
  darjeeling,
  expect,
  findOrder,
  noticed,
  openPaper,
  openSale,
  pay,
  scan,
  search,
  signIn,
  speakEnglish,
  test,
  typeIn,
} from './shop.ts'

// Pairs a button with the request that it sends, whose answer the test delays.
for (const [button, todo] of [
  ['.viewmemhistory', 'get_member_order_history'],
  ['#return_product', 'getshoporder'],
] as const) {
  test(`what ${button} has asked for doesn’t open once staff have gone on to the products`, async ({ page, shop }) => {
    await openSale(page)
    await findOrder(page, '109005')
    // `holdBack` gives a function that lets the answer through. It has to be set up before the
    // click, or the answer could slip past.
    const answer = await shop.holdBack(todo)
    await page.click(button)
    await page.click('.entry[data-navigation-target=chat]')
    await page.click('#search_input')
    await page.keyboard.type('green ', { delay: 100 })
    // The answer arrives between the two words. A dialog that opened now could take the focus, and
    // the field would no longer end in `tea`.
    await answer()
    await page.keyboard.type('tea', { delay: 100 })
    await expect(page.locator('#search_input')).toBeFocused()
    await expect(page.locator('#search_input')).toHaveValue(/tea$/)
  })
}

test('the search stays open when the list comes that staff no longer wait for', async ({ page, shop }) => {
  await openSale(page)
  const list = await shop.holdBack('getshoporderlist')
  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await list()
  // Orders on the page prove that the late list has been drawn. Without this wait, the next check
  // could pass before the list had a chance to close the search.
  await expect(page.locator('.order')).not.toHaveCount(0)
  await expect(page.locator('#m_ol_setting')).toBeVisible()
})

test('one of two pieces is exchanged for something dearer, and both orders are found', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam, assam)
  // Two pieces at 68 make 136. Waiting for the sum also makes sure that both scans have counted
  // before the payment starts.
  await expect(page.locator('.grand-total').first()).toHaveText(/136/)
  await pay(page)
  await expect.poll(() => noticed(page)).toContain('成功落單')

  await findOrder(page, '110001')
  await page.click('#reprint')
  // No printer was ever chosen here. A sale does without, but staff who ask for a receipt are told.
  await expect(page.locator('#unprinted')).toContainText('請選擇打印機')
  await expect(page.locator('#unprinted_count')).toHaveText('')
  expect(await shop.requests('reprint_receipt')).toMatchObject([{ order_id: '110001', subdomain: 'pos' }])

  await page.click('#return_product')
  // The order has two pieces and one step down leaves one to give back. That is why the order
  // later shows one piece as exchanged and offers a quantity of 1 for the next return.
  await page.click('.return_step[data-step="-1"]')
  await page.click('#return_product_btn')
  await expect(page.locator('.watermark')).toBeVisible()
  await scan(page, darjeeling)
  // Staff collect only the difference: with 68 credited for the returned piece, 62.00 remains to
  // be paid for the new one.
  await expect(page.locator('#grandtotal')).toHaveText(/62\.00/)
  await pay(page, '信用卡')
  // `shop.orders()` is read just once below, so the test first waits for the empty cart that
  // follows the exchange.
  await expect(page.locator('#cartarea .empty')).toBeVisible()
  // The first entry is the original sale, which is skipped. The exchange is an order of its own
  // that points back to 110001.
  const [, exchange] = await shop.orders()
  expect(exchange!.fields).toMatchObject({ return_order_id: '110001', pay_array: { 信用卡: '62.0' } })

  await page.click('#order_history_btn')
  await expect(page.locator('#COID110002')).toContainText('62.00')
  await page.click('#COID110001')
  await expect(page.locator('#product_list')).toContainText('已退換: 1')
  await page.click('#return_product')
  await expect(page.locator('.return_qty')).toHaveValue('1')
  // To tick a product ticks no order, so the list loads again when staff come back to it.
  await page.click('.select_return_product_checkbox')
  await page.click('#orderproductModal [data-close]')
  // Counted before the click, so that `before + 1` stands for the load which that click causes.
  const before = (await shop.requests('getshoporderlist')).length
  await page.click('#order_history_btn')
  await expect.poll(async () => (await shop.requests('getshoporderlist')).length).toBe(before + 1)

  await page.click('.entry[data-navigation-target=reportarea]')
  await page.click('#r_todaylist')
  await page.click('#AABB110002')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536110002')
  await page.click('#closedetail')
  // Closing the details leads back to the report they were opened from.
  await expect(page.locator('#AABB110002')).toBeVisible()
})

test('what a customer gets back for returned goods stays in sight until the next sale', async ({ page, boxes }) => {
  await openSale(page)
  await findOrder(page, '109005')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#other_fee_use')
  await page.click('#return_product_btn')
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await expect(page.locator('#to_refund')).toHaveText(/122\.40/)
  await page.click('#gogocheckoutbtn')
  // `\D*` lets no digit stand between the word for a refund and the amount, so no other figure can
  // be taken for it.
  await expect(page.locator('#change_due')).toHaveText(/退款\D*122\.40\s*現金支付/)
  // Scanning the first piece of the next sale is what takes the old amount off the screen.
  await scan(page, assam)
  await expect(page.locator('#change_due')).toBeHidden()
  expect(boxes).toHaveLength(1)
})

test('three ticked orders are completed with the code of a supervisor', async ({ page, shop, boxes }) => {
  await signIn(page, 'parttime@shop.test')
  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  for (const id of ['109013', '109014', '109010']) await page.click(`[data-oid="${id}"]`)
  await page.click('#orderlist [data-dialog=edit_status]')
  await page.selectOption('#pl_ordertype', 'E')
  // 88.4 is also the amount on the receipt of 109013 in a later test, so the other two ticked
  // orders add nothing to this sum.
  await expect(page.locator('.totaldonapay')).toHaveText('88.4')
  await page.selectOption('#pl_pay_way', '信用卡')
  await page.click('#pl_chgorderstatus')
  await typeIn(page, '#vcode', '2580')
  await expect.poll(() => noticed(page)).toMatch(/success.*3/)
  await expect(page.locator('[data-oid="109014"]')).toHaveCount(0)
  // Each order is changed by a request of its own, although staff enter the code once and get a
  // single notice that counts all three.
  expect(await shop.requests('order_order_status_pos')).toHaveLength(3)
  expect(boxes).toHaveLength(1)
})

test('a member’s orders are found from the sale, and a parcel for each phone is sent off', async ({ page, shop }) => {
  await openSale(page)
  await attach(page)
  await page.click('.ship_status_e_order')
  await expect(page.locator('.order')).toHaveCount(2)

  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  for (const id of ['109013', '109014', '109015']) await page.click(`[data-oid="${id}"]`)
  await page.click('#kavo_order_info')
  await page.selectOption('#kavo_type', '2')
  await page.click('#kavo_order_btn')
  // Three orders make two parcels, because orders with the same phone go together.
  await expect(page.locator('#kavo_order_auto_html li')).toHaveCount(2)
  await page.click('#kavo_order_auto_btn')
  await expect(page.locator('#COID109013')).toContainText('已創建本地交收')
  const requests = await shop.requests('kavo_order_auto')
  // 109013 has no delivery id here and is still marked as handed over, so it travels in a parcel
  // named after another order.
  expect(requests.map(({ delivery_id }) => delivery_id)).toEqual(['1536109014m3', '1536109015'])
  await page.click('[data-oid="109013"]')
  // An order that has its parcel must not offer to create a second one.
  await expect(page.locator('#kavo_order_info')).toBeHidden()
})

test('an order’s payment is changed and refunded, and its receipt comes out again', async ({ page, shop, server }) => {
  // An init script runs before the scripts of the page, so the till finds its printer's address as
  // soon as it starts.
  await page.addInitScript((host) => localStorage.setItem('staripadd', host), new URL(server).host)
  const paper = await openPaper(page)
  await openSale(page)
  await findOrder(page, '109013')
  await page.selectOption('#ordertype', 'E')
  await page.click('#chgordertype')
  // Completing the order is refused while its payment way is unchanged. The button used next sets
  // both, which the paid status and the `E` show.
  await expect.poll(() => noticed(page)).toContain('您尚未更改支付方式')
  await page.selectOption('#updatepayway', '信用卡')
  await page.click('#chgpayment2')
  await expect(page.locator('#payment_status_text')).toHaveText('已付款')
  await expect(page.locator('#ordertype')).toHaveValue('E')
  await expect(paper.locator('.kick')).toHaveCount(1)

  await page.fill('#paydate', '2026-12-01')
  await page.click('#chgpayday')
  await expect.poll(() => noticed(page)).toContain('已成功更改日期')
  // Payment way and date are changed separately, and neither change may undo the other. The date
  // is checked in the same way after the next change.
  await expect(page.locator('#updatepayway')).toHaveValue('信用卡')
  await page.selectOption('#updatepayway', '支付寶')
  await page.click('#chgpayment')
  await expect(page.locator('#pay_way_text')).toHaveText('支付寶')
  await expect(page.locator('#paydate')).toHaveValue('2026-12-01')
  await page.click('#reprint')
  await expect(paper.locator('article[data-device=network]').first()).toContainText(/Order 109013.*支付寶 +\$88\.40/s)
  // Still one kick: neither the change to another payment way nor the second receipt opens the
  // drawer again.
  await expect(paper.locator('.kick')).toHaveCount(1)

  await page.click('#refundpayment')
  await expect(page.locator('#payment_status_text')).toHaveText('已退款')
  await expect(page.locator('#refundpayment')).toBeDisabled()
  // The refund has to name the payment way as last changed, not the card that the order was first
  // paid with.
  expect(await shop.requests('refundpayway')).toMatchObject([
    {
      order_id: '109013',
      updatepayway: '支付寶',
      shop_name: '新馬路總店',
      drawer_id: '31',
      shop_id: '1',
      my_id: '101',
    },
  ])
})

test('a member’s orders are listed from the search, in English too', async ({ page }) => {
  await openSale(page)
  await speakEnglish(page)
  await page.click('[data-dialog=member_search_area]')
  await page.fill('#member_searchs', '66000128')
  await page.click('#member_search_btn')
  await page.click('.search_member')
  await expect(page.locator('.order')).toHaveCount(4)
  await expect(page.locator('#COID109011')).toContainText(/Confirmed.*\(Paid, Ready for pick-up\)/s)
})

test('several orders share a parcel, whose labels come out of the label printer', async ({ page, shop, boxes }) => {
  await page.addInitScript(() => localStorage.setItem('installedPrinterName1', 'QL-800 標籤'))
  const paper = await openPaper(page)
  await openSale(page)
  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  for (const id of ['109013', '109015']) await page.click(`[data-oid="${id}"]`)
  await page.click('#kavo_order_info')
  await page.selectOption('#kavo_type', '1')
  await page.click('#kavo_order_btn')
  // The pattern is anchored at both ends and `.` stops at a line break, so there are exactly three
  // notices and each is an error. No receiver has been chosen yet.
  await expect.poll(() => noticed(page)).toMatch(/^(toast scale error .*\n){3}$/)
  await page.selectOption('#kavo_receiver', '109013')
  await page.click('#kavo_order_btn')
  await expect(page.locator('#COID109015')).toContainText('已創建本地交收')
  // The two addresses differ, which brings up a question. The request below shows that the parcel
  // is created after it.
  expect(boxes.at(-1)).toContain('Kavo地址不同是否要繼續')
  // An array given to `toMatchObject` must match in length too, so both orders went out in one
  // request.
  expect(await shop.requests('kavo_order')).toMatchObject([
    { kavo_receiver: '109013', kavo_id: '12', delivery_id: '109013m2', kavo_receiver_mobile: '66000204' },
  ])

  await page.click('#COID109013')
  await page.click('#prnt_label_kavo')
  const labels = paper.locator('article[data-device=label]')
  await expect(labels.first()).toContainText(/KAVO.*CO#1536109013.*No\. KV109013/s)
  await page.click('#prnt_label')
  // The newest label stands first on the paper, so the same locator now finds the second one.
  await expect(labels.first()).toContainText(/送貨標籤.*CO#1536109013/s)
})

test('in the app a message opens its order, whose label comes out by Bluetooth', async ({ page }) => {
  const paper = await openPaper(page)
  await openSale(page, '?platform=android')
  // Goods in the cart don't keep the message waiting, as a payment would.
  await scan(page, assam)
  await page.click('#cartarea .cartitem')
  await page.click('#closeinfo')
  await page.click('#mpop')
  await page.click('#connect_bt')
  await expect.poll(() => noticed(page)).toContain('已連接藍芽打印機')
  await page.click('#printers [data-close]')
  // The paper page also plays the part that sends messages to the app: an order number typed there
  // arrives at the till.
  await typeIn(paper, '#push_order', '109007')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536109007')
  await page.click('#prnt_label')
  await expect(paper.locator('article[data-device=bluetooth]')).toContainText(/送貨標籤.*CO#1536109007/s)
  await page.click('#closedetail')
  await expect(page.locator('#orderdetail')).toBeHidden()
})

test('a message that comes while staff sell waits until they look at it', async ({ page, shop }) => {
  const paper = await openPaper(page)
  await openSale(page, '?platform=ios')
  await search(page, '手沖熱茶')
  await expect(page.locator('#super_option_add')).toBeDisabled()
  // The options of a product are still being chosen, so the message must wait instead of covering
  // them.
  await typeIn(paper, '#push_order', '109007')
  const waiting = page.locator('#order_message')
  await expect(waiting).toContainText('訂單 #109007 有新消息')
  await page.click('.super_option_list_btn >> text=龍井')
  await page.click('.super_option_list_btn >> text=半糖')
  await page.click('#super_option_add')
  await page.click('#gocheckout')
  await typeIn(paper, '#push_order', '109005')
  // The second message joins the first: the notice names the newer order and counts two.
  await expect(waiting).toContainText(/#109005.*× 2/)
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toHaveLength(1)

  // Waiting messages open from the newest to the oldest, and the notice goes away after the last.
  for (const number of ['109005', '109007']) {
    await expect(waiting).toContainText(number)
    await page.click('#open_order_message')
    await expect(page.locator('#orderid_text')).toHaveText(`CO#1536${number}`)
  }
  await expect(waiting).toBeHidden()

  await page.click('.entry[data-navigation-target=chat]')
  await page.click('.voucher_modal')
  await typeIn(paper, '#push_order', '109007')
  await expect(waiting).toBeVisible()
  // An open dialog holds a message back as well, even with no sale under way.
  await expect(page.locator('#voucher_list')).toBeVisible()
})
