/*
 * Takes the older generations of the till through sales, parked carts, order history, reports and
 * the customer display, and pins down where they differ. The table `screens` holds what one long
 * test expects of each screen, while the later tests name their screens themselves. The tests act
 * on the page through the helpers from `shop.ts`, then compare what the page shows with the
 * requests and orders that `shop` has recorded. Answers that are lost, refused or held back are
 * arranged just before the step that they should hit.
 */
import type { Page } from '@playwright/test'
import {
  assam,
  attach,
  changeQuantity,
  connectStar,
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

/**
 * These are the field names of an order in the sequence in which they are sent. The test compares
 * the joined keys as one string, so a field that moves fails it just like one that is missing. The
 * variants in the table are cut from this string with `replace`, which needs the names and the
 * spaces to match exactly.
 */
const order =
  'todo txtToken shop_id setshop checkoutprice pay_array voucher_array discount_type disval discount cart_list subdomain setrand staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel'

/** The first two generations have one price for all styles of a product. */
const earliest = {
  addresses: ['get_data.php', 'mails.php'],
  row: '110001',
  bagPrice: '$61.2',
  sum: '306.00',
  paid: '275.40',
  phone: '66000128',
  listed: '全部處理中',
}

/** The screens of the fourth generation send a discount for each sale type. */
const fourth = {
  todo: 'checkout_pos_v4',
  order: `${order.replace(' discount_type disval discount', '')} warehouse_id discount_info_array coupon_discount_info_array`,
  addresses: ['get_data.php', 'index.php', 'index2.php', 'mails.php'],
  row: 'COID110001',
  bagPrice: '$43.2',
  sum: '288.00',
  paid: '259.20',
  phone: '66000128',
  listed: '今日訂單',
}

/** The oldest screens add the member's login name to the phone number. This member signs in with the phone number. */
const both = '66000128 (66000128)'

/** The screens that list orders by month, each with the command and the fields of its orders. */
const screens = [
  { name: 'index_v5', ...fourth, addresses: ['get_data.php', 'index.php', 'index5.php', 'mails.php'] },
  { name: 'index_v4', ...fourth },
  { name: 'index_v401', ...fourth },
  { name: 'index_v402', ...fourth },
  { name: 'xindex_v4_ios', ...fourth },
  { name: 'index_v2', todo: 'checkout_pos_v2', order, ...earliest },
  {
    name: 'index_v1',
    todo: 'checkout_progress_pos',
    order:
      'todo txtToken shop_id setshop subdomain staffmail mem_id mem_name mem_email mem_tel lv_name lv_off sel_eco setshiptel setrand setshopname pay_array pay_array2 selectcheckout checkoutcode testmod totaltype discount setpayment',
    ...earliest,
    phone: both,
  },
  { name: 'xindex_v2', todo: 'checkout_pos_v2', order: order.replace(' voucher_array', ''), ...earliest, phone: both },
]

/**
 * A locator is looked up anew at each use, so calling this again after a reload or a sale finds
 * the current lines.
 */
const lines = (page: Page) => page.locator('#cartarea .line')

// Each row of the table becomes a test of its own, so one failing screen doesn't hide the results
// of the others.
for (const { name, todo, order, addresses, row, bagPrice, sum, paid, phone, listed } of screens) {
  test(`a short day at the till of ${name}`, async ({ page, shop, boxes }) => {
    // This triples the timeout, since the test goes from sign-in to sign-out.
    test.slow()
    const paper = await openPaper(page)
    // The filter leaves out other slips from the same printer, so that the counts below concern
    // receipts with this product.
    const receipts = paper.locator('article[data-device=star]').filter({ hasText: '阿薩姆' })
    const places = new Set<string>()
    // The listener is attached before the sign-in, so the addresses used there count too. The set
    // keeps each path once, however often it is called.
    page.on('request', (request) => request.method() === 'POST' && places.add(new URL(request.url()).pathname))
    await enter(page, name)
    await connectStar(page)
    await page.click('#swkeyboard')

    // Five pieces of a product cost 10 % less, whatever their styles.
    await search(page, '阿薩姆')
    const [tins, bags] = await page.locator('#search_result .addtoclass').all()
    // Four tins and one bag make the five pieces. With one price for both styles that is 5 × 61.20
    // = 306.00; on the fourth generation the bag costs 43.20, which gives 4 × 61.20 + 43.20 =
    // 288.00.
    for (const tile of [tins!, bags!, tins!, tins!, tins!]) await tile.click()
    await expect(lines(page).first()).toContainText('$61.2')
    await expect(lines(page).last()).toContainText(bagPrice)
    await page.click('#save_cart')
    await expect(lines(page)).toHaveCount(0)
    // The reload drops whatever the page held in memory, so the parked cart has to come back from
    // what was stored.
    await page.reload()
    await page.click('#savecart_btn')
    await page.click('.opensetcart')
    await expect(page.locator('#grandtotal')).toContainText(sum)

    // The only discount here is the member's level.
    await attach(page)
    // The level takes 10 % off the sum: 306.00 becomes 275.40, and 288.00 becomes 259.20.
    await expect(page.locator('#grandtotal')).toContainText(paid)
    await pay(page)
    await expect(lines(page)).toHaveCount(0)
    await expect(receipts).toHaveCount(1)
    const [sent] = await shop.requests(todo)
    // Object keys keep the order in which they were added, so this checks the sequence of the
    // fields as well as their names.
    expect(Object.keys(sent!).join(' ')).toBe(order)
    expect(sent!.mem_tel).toBe(phone)
    await expect(paper.locator('article[data-device=mail]')).toHaveCount(2)

    await page.click('#order_history_btn')
    await expect(page.locator('#order_list_name')).toHaveText(listed)
    // The heading tells the first two generations apart from the rest. The order is closed again
    // so that the steps below start from the list on every screen.
    if (listed === earliest.listed) {
      await scan(page, 'CO#1536110001')
      await expect(page.locator('#orderid_text')).toHaveText('CO#1536110001')
      await page.click('#orderdetail [title=關閉]')
    }
    await page.click('#order_search_btn')
    await page.click('#todaylist')
    // An id that begins with a digit, such as 110001, can't be written as a plain `#` selector,
    // hence the attribute form.
    await page.click(`[id="${row}"]`)
    await expect(page.locator('#product_list a').first()).toHaveAttribute('href', 'https://shop.test/items/101')
    // The `s` flag lets the dot cross line breaks, as the two styles may stand on different lines.
    await expect(page.locator('#product_list')).toContainText(/罐裝 100g.*茶包/s)
    await expect(page.locator('#shiptype')).toHaveText('門市取貨')
    await page.click('#reprint')
    // The first receipt came with the sale, so a reprint makes two.
    await expect(receipts).toHaveCount(2)
    await page.selectOption('#updatepayway', '信用卡')
    await page.click('#chgpayment')
    await expect(page.locator('#pay_way_text')).toHaveText('信用卡')
    await page.selectOption('#ordertype', 'B')
    await page.click('#chgordertype')
    await expect(page.locator('#order_status_text')).toHaveText('已確認')

    // Staff list this month's confirmed orders, and find an order by the code on its receipt.
    await page.click('#orderdetail [title=關閉]')
    await page.click('#order_search_btn')
    await page.selectOption('#list_order_type', 'B')
    await page.click('#getshoporderlist')
    await expect(page.locator('#order_list')).toContainText('CO#1536110001')
    await page.click('#order_search_btn')
    // The number is typed with a space in it and must still find the order.
    await typeIn(page, '#order_inputs', 'CO#1536 110001')
    await expect(page.locator('#orderid_text')).toHaveText('CO#1536110001')
    await expect(page.locator('#order_body')).toBeVisible()

    await page.click('[data-navigation-target=reportarea]')
    await expect(page.locator('#report_pay_list')).toContainText(paid)
    // The locator has to match a single heading, so a second group of payments in the report would
    // fail here as well.
    await expect(page.locator('#report_pay_list h3')).toHaveText('其他支付方式')
    await page.click('#report_pay_list .viewhistory')
    await expect(page.locator('#orderid_text')).toHaveText('CO#1536110001')

    await page.click('#logout_btn')
    // `replace` changes the first match inside the name, so `xindex_v2` leads to `xlogin_v2` and
    // keeps its prefix.
    await page.waitForURL(`**/${name.replace('index', 'login')}.html?platform=ios`)
    // The paths are sorted before the comparison, so the lists in the table must be in
    // alphabetical order too. An address that is called but not listed fails the test, as does a
    // listed one that is never called.
    expect([...places].filter((place) => place.startsWith('/api/')).sort()).toEqual(
      addresses.map((address) => `/api/${address}`),
    )
    // Comparing the filtered texts with an empty list, rather than counting them, makes a failure
    // show the messages themselves.
    expect(boxes.filter((text) => /older screen|knows no command|lacks|未能/.test(text))).toEqual([])
  })
}

for (const name of ['index_v4', 'index_v2', 'index_v1']) {
  test(`a parked cart keeps its prices on ${name}, whatever list staff have chosen since`, async ({ page, shop }) => {
    await enter(page, name)
    await page.click('#swkeyboard')
    // The list is switched before the product is added. The total below is then 122.00 less 10 %
    // for the member, which is 109.80, while the usual price of 130.00 would give 117.00.
    await page.click('#pricechg_btn')
    await search(page, '大吉嶺')
    await attach(page)
    await expect(page.locator('#grandtotal')).toContainText('109.80')
    await page.click('#save_cart')
    // The cart must be gone from the screen before the list is switched again, or the switch would
    // apply to the open cart rather than to a parked one.
    await expect(lines(page)).toHaveCount(0)
    await page.click('#pricechg_btn')
    await page.click('#pricechg_btn')
    await page.click('#savecart_btn')
    await page.click('.opensetcart')
    // The price depends on the member's discount, so the test waits until the member is back
    // before it pays.
    await expect(page.locator('.member.attached')).toBeVisible()
    await pay(page)
    await expect(lines(page)).toHaveCount(0)
    expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['109.8'])
  })
}

for (const name of ['index_v2', 'index_v1']) {
  test(`a product whose style has no name joins its own line in a cart parked on ${name}`, async ({ page, shop }) => {
    await enter(page, name)
    await page.click('#swkeyboard')
    await search(page, '竹茶則')
    await expect(page.locator('#search_result .card')).toContainText(' T205 ')
    await page.click('#save_cart')
    await expect(lines(page)).toHaveCount(0)
    await page.click('#savecart_btn')
    await page.click('.opensetcart')
    // This finds by its code the product that was found by name before. The total of 44.00 is two
    // pieces at 22.00, and the single line shows that the second piece was recognised as the
    // product from the parked cart.
    await search(page, 'T205')
    await expect(page.locator('#grandtotal')).toContainText('44.00')
    await expect(lines(page)).toHaveCount(1)
    await pay(page)
    await expect(lines(page)).toHaveCount(0)
    expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['44.0'])
  })
}

test('goods for points cost no money on the fourth generation, also if the member of a parked cart comes late', async ({
  page,
  shop,
}) => {
  await enter(page, 'index_v4')
  await page.click('#swkeyboard')
  await attach(page)
  await search(page, '會員限定')
  await expect(lines(page)).toHaveCount(1)
  await page.click('#save_cart')
  await expect(lines(page)).toHaveCount(0)
  // The request for the member gets no answer when the cart is opened, so the cart is first priced
  // without a member.
  await shop.next({ todo: 'nqrc_myid', lost: true })
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  // With each new product, the whole cart is priced again.
  await search(page, '大吉嶺')
  // While the member is absent, the goods for points count as 1.00 beside the 130.00 of the other
  // product. Once the member is known they cost nothing, and the order comes to 130.00 less 10 %,
  // or 117.0.
  await expect(page.locator('#grandtotal')).toContainText('131.00')
  await pay(page)
  await expect(lines(page)).toHaveCount(0)
  expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['117.0'])
})

for (const name of ['xindex_v2', 'xindex_v4_ios', 'index_v5']) {
  test(`parcels for the lockers are received on ${name}`, async ({ page, boxes }) => {
    // This test signs in with an account of its own choice instead of the helper's default.
    await enter(page, name, 'ios', 'owner@shop.test')
    await page.click('#order_history_btn')
    await page.click('#order_search_btn')
    await page.click('#tolvane_A')
    await expect(page.locator('#orderlist h2')).toHaveText('收貨檢驗 (9)')
    // Another shop's order, with the goods that are in it.
    await page.click('text=CO#200298718')
    await expect(page.locator('#product_list')).toContainText(/手工杏仁餅.*鳳凰卷/s)
    await expect(page.locator('#orderid_text')).toHaveText('CO#200298718')
    await page.click('#closedetail')
    // The order is now picked in the list by its label, whereas the click on its text above opened
    // its details.
    await page.click('[aria-label="CO#200298718"]')
    await page.click('[data-dialog=edit_status]')
    await page.selectOption('#pl_ordertype', 'B')
    await page.click('#pl_chgorderstatus')
    // The confirmed order leaves the list, so the count falls from 9 to 8.
    await expect(page.locator('#orderlist h2')).toHaveText('收貨檢驗 (8)')
    expect(boxes.at(-1)).toContain('CO#200298718 → 已確認')
  })
}

for (const { name, platform } of [
  { name: 'index_v2', platform: 'android' },
  { name: 'index_v1', platform: 'ios' },
]) {
  test(`${name} starts with the products that the app has kept, until the next sign-in`, async ({ page, shop }) => {
    // The number of catalogue requests shows whether the products came from the service or from
    // what was kept.
    const downloads = async () => (await shop.requests('search_product2')).length
    // The function runs in the browser and can't see the variables of the test, so the name is
    // handed over as an argument. The key begins with the name of the screen.
    const kept = () => page.evaluate((name) => localStorage.getItem(`${name}:loadready_search_product`), name)
    await enter(page, name, platform)
    // The flag must be set before the reload, which could otherwise interrupt the storing and
    // cause a second download.
    await expect.poll(kept).toBe('1')
    await page.reload()
    await page.click('#swkeyboard')
    await search(page, '大吉嶺')
    await expect(page.locator('#grandtotal')).toContainText('130.00')
    // The product was found and priced after the reload, yet the count is still 1. After signing
    // out and in again it rises to 2.
    expect(await downloads()).toBe(1)
    await page.click('#logout_btn')
    await page.waitForURL('**/login*')
    await enter(page, name, platform)
    expect(await downloads()).toBe(2)
  })
}

test('the second generation takes credit, pays expenses, and changes one style of a product', async ({
  page,
  shop,
}) => {
  await enter(page, 'index_v2')
  await page.click('#swkeyboard')
  await search(page, '阿薩姆')
  // The search lists the two styles as separate articles, and the later checks look at the same
  // one, so a change has to show up on that style.
  const bags = page.locator('#search_result article').last()
  await bags.locator('.xchgqty').click()
  await page.fill('#newqtys', '0')
  await page.click('#chgqtybtn')
  await expect(bags.locator('.xchgqty')).toHaveText('0')
  await bags.locator('.chgsku').click()
  await page.click('#grenewsku')
  // The button proposes a code that begins with 2. The test then overwrites it, which shows that
  // staff may also choose their own.
  await expect(page.locator('#newskus')).toHaveValue(/^2/)
  await page.fill('#newskus', 'ABC')
  await page.click('#chgskubtn')
  await expect(bags.locator('.skutext')).toHaveText('ABC')

  // Without an answer about prices, staff are told, and the till asks again before the payment.
  await shop.next({ todo: 'get_wholesale_price', lost: true })
  // The new code was saved in capitals and is searched for in small letters.
  await search(page, 'abc')
  await expect.poll(() => noticed(page)).toContain('價格可能不是最新')

  // A member's level replaces a typed discount only if it gives a discount itself.
  await page.click('[data-dialog=newGroup]')
  await page.click('#count_c')
  // The price of 68.00 less 8 gives the 60.00 below. This member's level gives no discount, so the
  // typed one stays.
  await typeIn(page, '#discount_c', '8')
  await attach(page, '66000305')
  await expect(page.locator('#grandtotal')).toContainText('60.00')
  await page.click('#detach_member')
  await page.click('[data-dialog=newGroup]')
  // Typed alone, 9 off would leave 59.00. The level of the next member replaces it and gives 68.00
  // less 10 %, so the total is 61.20 although the typed discount was the larger one.
  await typeIn(page, '#discount_c', '9')
  await attach(page)
  await expect(page.locator('#grandtotal')).toContainText('61.20')
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  // The voucher covers 20 of the 61.20, and the remaining 41.2 is paid in cash. The order must
  // name both parts.
  await page.fill('#amount', '20')
  await typeIn(page, '#inv_id', 'ctoken128')
  await page.click('#voucher_payModal .result [data-close]')
  await page.click('#cart_payment_option [datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect(lines(page)).toHaveCount(0)
  const [order] = await shop.orders()
  expect(order!.fields.pay_array).toEqual({ 現金購物禮券: '20', 現金支付: '41.2' })
  // This service doesn't say which products may be oversold, so no warning comes.
  expect(await noticed(page)).not.toContain('庫存')

  await page.click('[data-navigation-target=reportarea]')
  await page.click('[data-dialog=r_ol_moneyout]')
  await page.fill('#payout_amount', '20')
  await page.fill('#payout_remark', '茶杯')
  await page.click('#payout_btn')
  await expect(page.locator('#report_pay_list')).toContainText('茶杯')
})

test('the fourth generation sells goods for members for points alone, recharges credit, and closes orders with one code', async ({
  page,
  shop,
  boxes,
}) => {
  // The commands are recorded with their address, because the sequence in which the two services
  // are asked is checked at the end.
  const sent: string[] = []
  page.on('request', (request) => {
    // A request without a body has no post data, and the empty string then simply yields no
    // command.
    const todo = new URLSearchParams(request.postData() ?? '').get('todo')
    if (todo?.startsWith('order_')) sent.push(`${new URL(request.url()).pathname} ${todo}`)
  })
  await enter(page, 'index_v4')
  await page.click('#swkeyboard')
  // On later screens, a tap on this button without a member begins a take-away sale.
  await expect(page.locator('#lv_name')).toBeHidden()
  await attach(page)
  await expect(page.locator('#lv_name')).toHaveText('Gold')
  await search(page, '大吉嶺')
  await search(page, '會員限定')
  await search(page, '會員限定')
  // The product costs 130.00 less 10 %, and the two pieces of goods for members add no money.
  await expect(page.locator('#grandtotal')).toContainText('117.00')
  await expect(lines(page).last()).toContainText('80')
  await pay(page)
  await expect(lines(page)).toHaveCount(0)
  const [order] = await shop.orders()
  // Two pieces at 80 points each make the 160 points used.
  expect(order!.fields).toMatchObject({ order_pt_use: '160', order_pt_get: '13' })

  await page.click('[data-navigation-target=chat]')
  await page.click('.voucher_modal')
  await page.click('.sale_voucher_list >> nth=0')
  await page.click('#voucher_payment_option [datatext=現金支付]')
  await page.click('#vchg_voucher_btn')
  await page.fill('#voucher_add_qrcode', 'ctoken128')
  await page.click('#vchg_voucher_qrcode')
  await expect(page.locator('#voucher_buy_result')).toContainText(/陳大文\s+餘下購物券金額/)
  expect(boxes.at(-1)).toContain('你是否確認充值金額為$480.0的購物金嗎？')
  await page.click('#pickuparea_voucher [data-close]')

  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  await page.click('#checktotal')
  await page.click('[data-dialog=edit_status]')
  // This status asks for a code before it is applied, unlike the status `B` in the test for the
  // lockers.
  await page.selectOption('#pl_ordertype', 'Y')
  await page.click('#pl_chgorderstatus')
  await page.fill('#vcode', '2580')
  await page.click('#vcode_ok')
  await expect(page.locator('#edit_status')).toBeHidden()
  // Both the list and the change of status ask `index.php` first and `get_data.php` second, so the
  // four entries form two pairs.
  expect(sent.slice(0, 4)).toEqual([
    '/api/index.php order_order_status_pos2',
    '/api/get_data.php order_order_status_pos',
    '/api/index.php order_order_status_pos2',
    '/api/get_data.php order_order_status_pos',
  ])
})

test('the fourth generation’s first screen prices the cart by itself, also after a reload', async ({ page, shop }) => {
  await enter(page, 'xindex_v4_ios')
  await page.click('#swkeyboard')
  await search(page, '4890000101014')
  // Five pieces at 68.00 come to 340.00, and the reduction of 10 % for five gives 306.00.
  await changeQuantity(page, 0, '5')
  await expect(page.locator('#grandtotal')).toContainText('306.00')
  // Without the answer, the prices are asked for once more before anybody pays.
  await shop.next({ todo: 'get_wholesale_price', lost: true })
  await page.reload()
  // The third request is the one whose answer gets lost after the reload. The total must
  // nevertheless stay at 306.00, from the prices that the till already had.
  await expect.poll(async () => (await shop.requests('get_wholesale_price')).length).toBe(3)
  await expect(page.locator('#grandtotal')).toContainText('306.00')
  await pay(page)
  await expect(lines(page)).toHaveCount(0)
  expect(await shop.requests('get_wholesale_price')).toHaveLength(4)
  // The cart is priced without any call to `update_cart`, which is what sets this screen apart.
  expect(await shop.requests('update_cart')).toEqual([])
  expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['306.0'])
})

test('the fifth generation tells what is wrong in the words that its staff know', async ({ page, context }) => {
  await enter(page, 'index_v5')
  await page.click('#swkeyboard')
  await search(page, assam)
  await changeQuantity(page, 0, '60')
  await expect.poll(() => noticed(page)).toContain('!庫存不足')
  // This cuts off the browser itself, whereas `shop.next` spoils a single answer.
  await context.setOffline(true)
  await expect(page.locator('.simple-toast')).toHaveText('網絡連接失敗請檢查您的網絡連接！')
})

test('the first generation sells what its service has in the cart', async ({ page, shop, boxes }) => {
  test.slow()
  // Each request becomes a short text of its command, product code and quantity, without the parts
  // that it lacks. The filter keeps the commands that change the cart, the stock or an order, and
  // drops two that would otherwise match the word "cart".
  const sent = async () =>
    (await shop.requests())
      .map(({ todo, item_code, qty }) => [todo, item_code, qty].filter(Boolean).join(' '))
      .filter((text) => /cart|progress|item_qty/.test(text) && !/^(pos_cart|chknowcart)/.test(text))
  const paper = await openPaper(page)
  await enter(page, 'index_v1')
  await expect(page.locator('#tolvane_A')).toHaveCount(0)
  await connectStar(page)
  await page.click('#swkeyboard')

  // The service keeps the cart, so the till first removes what an earlier sale has left there. Staff may sell more than is
  // in stock.
  await search(page, '東方美人')
  await changeQuantity(page, 0, '8')
  // Eight pieces at 168.00 make 1,344.00. The sequence below shows the new quantity being sent,
  // then `update_item_qty`, then the same quantity once more.
  await expect(page.locator('#grandtotal')).toContainText('1,344.00')
  await expect.poll(() => boxes.at(-1)).toContain('存貨不足')
  await expect
    .poll(sent)
    .toEqual([
      'cleancart_pos',
      'add_to_cartpos T114 1',
      'add_to_cartpos T114 8',
      'update_item_qty',
      'add_to_cartpos T114 8',
    ])
  // Goods for members aren't sold without a member, and the cart stays as it was.
  await search(page, '會員限定')
  await expect.poll(() => noticed(page)).toMatch(/warning.*會員限定/)
  // The refused product must not leave a line behind, neither a new one nor a changed one.
  await expect(lines(page)).toHaveCount(1)

  // The consignor's goods are ordered apart. The shop's own order is refused: it is paid for, but has no receipt.
  await search(page, '陳年普洱')
  // The consignor's product adds 180.00 to the 1,344.00.
  await expect(page.locator('#grandtotal')).toContainText('1,524.00')
  // With this condition the refusal hits the shop's half of the sale, while the consignor's half
  // goes through.
  const only = { selectcheckout: 'shop' }
  await shop.next({ todo: 'checkout_progress_pos', only, status: 400, reply: { message: 'Not today' } })
  await pay(page)
  await expect(lines(page)).toHaveCount(0)
  expect(boxes.at(-1)).toMatch(/1\/2 shop 0：\$1344\.00，Not today$/)
  const receipts = paper.locator('article[data-device=star]').filter({ hasText: '總計' })
  // The order that went through is the consignor's, so its receipt is the one that is printed.
  await expect(receipts).toHaveCount(1)
  // Sold goods stay in the service's cart until the till clears it.
  await expect.poll(async () => (await sent()).at(-1)).toBe('cleancart_pos')

  await search(page, '東方美人')
  await changeQuantity(page, 0, '8')
  await expect(page.locator('#grandtotal')).toContainText('1,344.00')
  // This refusal has no condition and the cart holds a single kind of goods, so the whole sale
  // fails and the checkout stays open. That is why the next attempt can press the payment button
  // directly.
  await shop.next({ todo: 'checkout_progress_pos', status: 400, reply: { message: 'Not now' } })
  await pay(page)
  await expect.poll(() => boxes.at(-1)).toContain('Not now')

  // Of an order without an answer, only the order history tells whether it was placed. Here it was.
  await shop.next({ todo: 'checkout_progress_pos', lost: true })
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#refused_reason')).toContainText('請先查看訂單履歷')
  await page.click('#cancelcheckout')
  await page.click('#cleancart')
  await expect(lines(page)).toHaveCount(0)

  await search(page, '大吉嶺')
  await search(page, '陳年普洱')
  await pay(page)
  await expect(lines(page)).toHaveCount(0)
  // The first sale printed one receipt and this one prints two, one for each of its orders. The
  // order without an answer printed none.
  await expect(receipts).toHaveCount(3)
  const prices = (await shop.orders()).map(({ fields }) => fields.checkoutprice)
  // The first 180.0 is the consignor's half of the first sale, whose other half was refused. Then
  // comes the 1344.0 whose answer was lost, and last the two orders of the split sale.
  expect(prices).toEqual(['180.0', '1344.0', '130.0', '180.0'])

  // What costs nothing has no payment.
  await search(page, '大吉嶺')
  await page.click('[data-dialog=newGroup]')
  await page.click('#count_c')
  // The discount equals the price of 130.00, so nothing is left to pay and the order is still
  // placed, with a price of 0.0.
  await typeIn(page, '#discount_c', '130')
  await expect(page.locator('#grandtotal')).toContainText('0.00')
  await pay(page)
  await expect(lines(page)).toHaveCount(0)
  expect((await shop.orders()).at(-1)!.fields).toMatchObject({ checkoutprice: '0.0', lv_name: '普通會員' })
})

test('on the first generation a price list chosen without a network counts, and an order sent again keeps its own prices', async ({
  page,
  shop,
}) => {
  await enter(page, 'index_v1')
  await page.click('#swkeyboard')
  await search(page, '大吉嶺')
  await search(page, '青瓷茶壺')
  await expect(page.locator('#grandtotal')).toContainText('350.00')
  // The network is gone while the list is switched, so the till can't fetch the new prices at that
  // moment.
  await shop.cutOff(true)
  await page.click('#pricechg_btn')
  await expect.poll(() => noticed(page)).toContain('價格可能不是最新')
  await shop.cutOff(false)
  await page.click('#cartarea .qremove_item')
  // At the first list's prices, the remaining product would cost 350.00 − 130.00 = 220.00. The
  // 205.00 shows that the list chosen without a network is in force.
  await expect(page.locator('#grandtotal')).toContainText('205.00')

  // The service places this order, but the till gets no answer and can't know that. Hence there
  // are two orders at the end.
  await shop.next({ todo: 'checkout_progress_pos', lost: true })
  await pay(page)
  await expect(page.locator('#refused_reason')).toBeVisible()
  await page.click('#cancelcheckout')
  // Switching the list between the two attempts would change the price of a new sale. The order
  // that is sent again must keep its 205.0.
  await page.click('#pricechg_btn')
  await page.click('#gocheckout')
  await page.click('#gogocheckoutbtn')
  await expect(lines(page)).toHaveCount(0)
  expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['205.0', '205.0'])
})

// The group has no title and serves to limit the option inside it to this one test.
test.describe(() => {
  test.use({ answersItself: true })

  test('a question can be answered while a cart waits to be parked, by a tap and by Escape', async ({ page, shop }) => {
    await enter(page, 'index_v1')
    await page.click('#swkeyboard')
    for (const answer of [() => page.keyboard.press('Escape'), () => page.click('.btn-ok')]) {
      await search(page, '東方美人')
      await expect(page.locator('#grandtotal')).toContainText('168.00')
      // The answer about the new quantity is held back, so that the cart is still waiting for it
      // when staff park it.
      const letGo = await shop.holdBack('add_to_cartpos')
      await changeQuantity(page, 0, '8')
      await page.click('#save_cart')
      // The overlay proves that parking has begun and is waiting. If the answer were let go
      // sooner, the question could open before the cart is being parked.
      await expect(page.locator('.preloader-overlay')).toBeVisible()
      await letGo()
      await expect(page.locator('.modal-box')).toContainText('存貨不足')
      await answer()
      await expect(lines(page)).toHaveCount(0)
    }
    const parked = await page.evaluate(() => JSON.parse(localStorage['index_v1:savecartlist']))
    // Escape declines to sell beyond the stock, so the first cart goes back to 1 piece. The OK
    // button accepts it, and the second cart is parked with 8.
    expect(parked.map(({ total_product }: { total_product: number }) => total_product)).toEqual([1, 8])
  })
})

// The two displays mask the phone number 66000128 differently: one shows its last four digits, the
// other its last five.
for (const [name, display, phone] of [
  ['index_v4', 'index_c', '****0128'],
  ['index_v2', 'index_c', '****0128'],
  ['xindex_v2', 'display', '****00128'],
  ['index_v1', 'display', '****00128'],
]) {
  test(`the customer display beside ${name} shows the sale`, async ({ page, browser, baseURL }) => {
    // A context of its own gives the display separate storage and a separate sign-in, as on a
    // second device.
    const context = await browser.newContext({ baseURL, viewport: { width: 1180, height: 820 } })
    const customer = await context.newPage()
    await customer.goto('/login_c.html')
    await customer.fill('#email', 'cashier@shop.test')
    await customer.fill('#password', 'demo')
    await customer.click('#login_btn')
    await customer.waitForURL('**/index_c.html')
    await customer.goto(`/${display}.html`)
    // The display must show its five digits before the till can be paired, because the test reads
    // them from this button.
    await expect(customer.locator('#cloud_btn')).toHaveText(/^\d{5}$/)

    await enter(page, name!)
    await page.click('#swkeyboard')
    await page.click('#cloud_btn')
    await page.fill('#ipadcodes', (await customer.textContent('#cloud_btn'))!.trim())
    await page.click('#connect_ipad')
    await expect(page.locator('#m_cloud')).toBeHidden()
    await search(page, '大吉嶺')
    await attach(page)
    await expect(customer.locator('#cartarea')).toContainText('大吉嶺')
    await expect(customer.locator('#grandtotal')).toHaveText(/117\.0/)
    // One sign that isn't a letter or digit may stand before the points.
    await expect(customer.locator('#nowpt')).toHaveText(/^\W?1280/)
    await expect(customer.locator('#mem_tel')).toHaveText(phone!)
    // Only staff see which discount the typed one replaces.
    await page.click('[data-dialog=newGroup]')
    await typeIn(page, '#discount_p', '5')
    await expect(customer.getByText('5% OFF')).toBeVisible()
    await expect(customer.getByText('取代')).toBeHidden()
    // The display fetches what is too long for a message. Here it misses all messages about the lines.
    await customer.routeWebSocket('**/ws', (socket) => {
      // Handling the service's messages here stops Playwright from passing them on by itself, so
      // each one is sent to the page explicitly unless it is about the lines. What the page sends
      // still goes through on its own.
      const service = socket.connectToServer()
      service.onMessage((message) => String(message).includes('cartlines') || socket.send(message))
    })
    // The route applies to sockets opened from now on, so the page has to connect again.
    await customer.reload()
    await expect(customer.locator('#price_option_area')).toContainText('13')
    // The test opened this context itself, so it also has to close it.
    await context.close()
  })
}

test('Enter in the filter finds an order on the first generation that its list lacks', async ({ page, shop }) => {
  await enter(page, 'index_v1')
  await page.click('#order_history_btn')
  await page.click('#swkeyboard')
  const rows = page.locator('#order_list > li')
  await expect(rows).not.toHaveCount(0)
  // The later comparison with this number shows that narrowing the list is done on the page,
  // without asking the service again.
  const asked = (await shop.requests('getshoporderlist')).length
  // A phone number that ends like an order's number doesn't open that order.
  await typeIn(page, '#searchorderinfos', '66109014')
  await expect(rows).toHaveCount(0)
  await typeIn(page, '#searchorderinfos', '109012')
  await expect(rows).toHaveCount(1)
  expect(await shop.requests('getshoporderlist')).toHaveLength(asked)
  // This order isn't among the listed ones, and typing its number opens it directly.
  await typeIn(page, '#searchorderinfos', '109005')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536109005')
})

for (const name of ['index_v4', 'index_v2', 'index_v1']) {
  test(`receipts that are scanned one after the other on ${name} open their orders, until staff leave the order history`, async ({
    page,
  }) => {
    await enter(page, name, 'android')
    for (const product of ['大吉嶺', '青瓷茶壺']) {
      await page.click('#swkeyboard')
      await search(page, product)
      await pay(page)
      await expect(lines(page)).toHaveCount(0)
      // The button is pressed a second time to undo the first press, so that each round, and the
      // scans after the loop, start from the same state.
      await page.click('#swkeyboard')
    }
    await page.click('#order_history_btn')
    for (const [number, product] of [
      ['110001', '大吉嶺'],
      ['110002', '青瓷茶壺'],
    ]) {
      await scan(page, number!)
      await expect(page.locator('#orderid_text')).toContainText(number!)
      await expect(page.locator('#order_body')).toContainText(product!)
    }
    // No order has this number. The till must report that nothing was found and must not sell
    // anything, as the order history is still open.
    await scan(page, '101')
    await expect(page.locator('#order_list_none')).toBeVisible()
    await expect(lines(page)).toHaveCount(0)
    await page.click('.entry[data-navigation-target=chat]')
    // Once staff have left the order history, a scan puts a product in the cart again.
    await scan(page, '4890000104015')
    await expect(lines(page)).toHaveCount(1)
  })
}
