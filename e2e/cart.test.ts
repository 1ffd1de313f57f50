/*
 * Sells, parks, reopens and pays carts in the till while the shop's answers come late, in the
 * wrong order or as refusals. Most races are built alike: holdBack is called before the action
 * that sends the request, and the function it returns lets the answer through later. What counts
 * is then read from the cart's lines, the total, the requests made and the orders the shop
 * received. Checks through expect.poll and locators retry, while plain values are read once and
 * need a settled page. Prices in the expectations follow from quantity steps, price lists and the
 * member's discount.
 */
import type { Locator, Page } from '@playwright/test'
import {
  acceptBoxes,
  assam,
  attach,
  darjeeling,
  expect,
  noticed,
  openSale,
  pay,
  press,
  scan,
  search,
  signIn,
  test,
  typeIn,
} from './shop.ts'

/** 12 cookies cost $45, and 24 cost $84. From three packs on, each is $5 less. Six packs earn a gift. */
const [twelve, twentyFour] = ['15011', '15013']

/**
 * The tile has to be there before tap is used, which looks it up by its id and fails on a missing
 * one.
 */
async function showCookies(page: Page) {
  await search(page, '杏仁餅')
  await expect(page.locator(`[id="${twelve}"]`)).toBeVisible()
}

/** Taps faster than any finger. Each tap looks for the tile again, since a new catalogue replaces all tiles. */
const tap = (page: Page, id: string, times: number) =>
  page.evaluate(
    ([id, times]) => {
      // The loop runs without a pause, so no answer of the shop can be handled between two taps.
      for (let i = 0; i < times; i++) document.getElementById(id)!.click()
    },
    [id, times] as const,
  )

/** Each line's pieces, name and amount. */
const lines = (page: Page) =>
  page.locator('#cartarea .line').evaluateAll((rows) =>
    rows.map((row) => {
      // Runs of white space become one space, so the layout of the markup doesn't matter. A part
      // that is missing gives an empty string in the joined line instead of an error.
      const text = (selector: string) => row.querySelector(selector)?.textContent?.replace(/\s+/g, ' ').trim()
      return [text('.picture b'), text('.name'), text('.amount')].join(' ')
    }),
  )
const total = (page: Page) => page.locator('#grandtotal')

test('while the shop is slow, no product is lost or sold twice, and no removed one comes back', async ({
  page,
  shop,
}) => {
  await openSale(page)
  await showCookies(page)
  // Each call holds one answer. These two belong to the first two of the six taps, and the other
  // four taps are answered at once.
  const first = await shop.holdBack('get_wholesale_price')
  const second = await shop.holdBack('get_wholesale_price')
  const prices = await shop.holdBack('update_cart')
  // Each tap asks for a price: six here, then two for the larger pack. With one request for the
  // presses on “+”, that makes nine.
  await tap(page, twelve, 6)
  await tap(page, twentyFour, 1)
  await expect(page.locator('#cartarea .line')).toHaveCount(2)
  // Holds the price of the second tap on the larger pack. It arrives after the line was removed
  // and must not bring it back.
  const removed = await shop.holdBack('get_wholesale_price')
  await tap(page, twentyFour, 1)
  await page.click(`[id="cartitem${twentyFour}"] .qremove_item`)
  await page.click(`[id="cartitem${twelve}"] button.name`)
  await page.click('#cartitem_qtyp')
  await page.click('#cartitem_qtyp')
  // The newest answer comes first and the oldest ones last, so a till that trusts the latest
  // arrival would end up with old quantities.
  for (const answer of [removed, second, first, prices]) await answer()

  // The two presses on “+” make one request, two seconds later.
  await expect.poll(async () => (await shop.requests('get_wholesale_price')).length).toBe(9)
  // Six taps and two presses make 8 packs at 45 less 5, so 8 × 40 = 320. The second line is the
  // gift for six packs.
  await expect.poll(() => lines(page)).toEqual(['8 杏仁餅 $ 320.00', '1 花磚磁石貼 $ 0.00'])
  await page.reload()
  await expect(total(page)).toContainText('320.00')
})

test('the line that was added last is in view, and stays there', async ({ page, shop }) => {
  await openSale(page)
  await showCookies(page)
  await tap(page, twelve, 1)
  await expect(total(page)).toContainText('45.00')
  // Stores a cart with lines of several heights, again and again until the page no longer overwrites it.
  await expect(async () => {
    await page.evaluate(() => {
      const cart = JSON.parse(localStorage.show_cart_data)
      const [[key, line]] = Object.entries(cart) as [[string, object]]
      // Line i gets i line breaks in its option text, so the eleven copies all differ in height.
      // With the original there are 12 lines.
      for (let i = 1; i < 12; i++) cart[`${key}:${i}`] = { ...line, super_option_text: '甜度\n'.repeat(i) }
      localStorage.show_cart_data = JSON.stringify(cart)
    })
    // Gives the page time to write its own cart over this one. If it does, fewer than 12 lines are
    // left and the whole block runs again.
    await page.waitForTimeout(500)
    expect(await page.evaluate(() => Object.keys(JSON.parse(localStorage.show_cart_data)).length)).toBeGreaterThan(11)
  }).toPass()
  await tap(page, twentyFour, 1)
  const last = page.locator(`[id="cartitem${twentyFour}"]`)
  await expect(page.locator('#cartarea')).toContainText('花磚磁石貼')
  expect(await shop.requests('add_store_discount_product')).not.toEqual([])
  // By now the gift has joined the cart as well. The tapped line must still be at least nine
  // tenths visible after that change.
  await expect(last).toBeInViewport({ ratio: 0.9 })
})

test('a customer who pays at once still gets the gift that is on its way', async ({ page, shop }) => {
  await openSale(page)
  await showCookies(page)
  const gifts = await shop.holdBack('add_store_discount_product')
  await tap(page, twelve, 6)
  await expect(total(page)).toContainText('240.00')
  await pay(page)
  // The payment is through on the till's side, but the order waits for the held answer about
  // gifts. Sent now, it would lack the gift.
  expect(await shop.orders()).toEqual([])
  await gifts()
  await expect.poll(async () => (await shop.orders()).length).toBe(1)
  const [order] = await shop.orders()
  // The order has the six packs under one key and the gift under another, so neither is missing or
  // doubled.
  expect(Object.keys(order!.fields.cart_list as object)).toEqual([`A-${twelve}`, 'd_15081'])
})

test('a sale is parked with what was tapped last, and taken up and paid on another device', async ({
  page,
  shop,
  browser,
}) => {
  test.slow()
  await openSale(page)
  await showCookies(page)
  await attach(page)
  const first = await shop.holdBack('get_wholesale_price')
  const second = await shop.holdBack('get_wholesale_price')
  await tap(page, twelve, 2)
  // Parking is pressed while both prices are still on their way, and they then arrive in reverse
  // order. The parked cart must still hold both pieces.
  await page.click('#save_cart')
  await second()
  await first()
  await expect.poll(() => noticed(page)).toContain('已成功暫存')
  await tap(page, twentyFour, 1)
  // The parked packs are gone from the till, and late answers have not put them back. One larger
  // pack costs 84.
  await expect.poll(() => lines(page)).toEqual(['1 杏仁餅 $ 84.00'])

  // A new context shares no storage with the first, so the cart can reach this device only through
  // the shop.
  const phone = await browser.newContext({ viewport: { width: 390, height: 844 }, hasTouch: true })
  const other = await phone.newPage()
  await acceptBoxes(other)
  await signIn(other)
  await other.click('[data-menu]')
  await other.click('#savecart_btn')
  await other.click('.opensetcart')
  await expect(other.locator('#mem_name')).toHaveText('陳大文')
  // Two packs are below the step of three, so they cost 2 × 45 = 90.
  await expect.poll(() => lines(other)).toEqual(['2 杏仁餅 $ 90.00'])
  await other.click('#gocheckout')
  await other.click('[datatext=現金支付]')
  await other.click('#gogocheckoutbtn')
  await other.click('[data-menu]')
  await other.click('#savecart_btn')
  // The paid cart stays in the list but is marked, so that staff don't sell it a second time.
  await expect(other.locator('.opensetcart')).toContainText('已付款')
  await phone.close()
})

test('what a member gets for points is sold to nobody else, nor for more points than are left', async ({
  page,
  shop,
}) => {
  await openSale(page)
  await attach(page)
  await page.click('.setsitem_pt >> nth=0')
  await page.click('.item_pt_modal >> text=琺瑯旅行杯')
  await page.fill('#slider2', '1')
  await page.click('#item_pt_add')
  const missing = page.locator('#paylist_select')
  // The answer to the member's lookup differs in each round: first a member with 3 points, too few
  // for the cup, then status 900, where no member is found.
  for (const [found, message] of [
    [{ reply: { user_id: '128', now_pt: 3 } }, '會員積分不足'],
    [{ status: 900 }, '請先加入以積分換購的會員'],
  ] as const) {
    // Holds in the second round too, because the cart opened in the first is still there after the
    // reload.
    await expect(page.locator('.cartitem')).toHaveCount(1)
    await page.click('#save_cart')
    await expect(page.locator('.cartitem')).toHaveCount(0)
    await page.click('#savecart_btn')
    // The answer is set just before the cart is opened, since opening it looks up the member.
    await shop.next({ todo: 'nqrc_myid', ...found })
    await page.click('.opensetcart >> nth=-1')
    await page.click('#gocheckout')
    await expect(missing).toHaveText(message)
    await page.reload()
  }
  await attach(page)
  await pay(page)
  // One order in all: neither of the two refused checkouts reached the shop.
  await expect.poll(async () => (await shop.orders()).length).toBe(1)
})

test('a parked cart is sold by its own price list, and the next sale by the till’s', async ({ page }) => {
  await openSale(page)
  await page.click('#pricechg_btn')
  await scan(page, assam)
  await expect(total(page)).toContainText('60.00')
  await page.click('#save_cart')
  await expect(page.locator('.cartitem')).toHaveCount(0)
  // Each press moves to the next list. Waiting for the label makes sure that the first press has
  // taken effect before the second.
  for (const list of ['特', '店']) {
    await page.click('#pricechg_btn')
    await expect(page.locator('#pricechg_btn')).toHaveText(list)
  }
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  await expect(page.locator('#pricechg_btn')).toHaveText('外')
  await page.reload()
  await scan(page, assam)
  // The parked piece and the new one are both sold at 60, also after a reload. Had the till's list
  // won, the total would be higher.
  await expect(total(page)).toContainText('120.00')
  await pay(page)
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await scan(page, assam)
  // The till was at “店” when the cart was opened. That list comes back after the payment, and the
  // tea costs 68 again.
  await expect(total(page)).toContainText('68.00')
})

test('a parked cart that is opened gets no gift of the cart before it', async ({ page, shop }) => {
  await openSale(page)
  await showCookies(page)
  await tap(page, twentyFour, 1)
  await expect(total(page)).toContainText('84.00')
  await page.click('#save_cart')
  await expect.poll(() => noticed(page)).toContain('已成功暫存')

  // The first cart is parked by now, so the answer that is held belongs to the second cart.
  const answer = await shop.holdBack('add_store_discount_product')
  await tap(page, twelve, 6)
  // The wait is set up before the answer is let go. Without it, the checks below could pass simply
  // because the late answer hadn't arrived yet.
  const gifts = page.waitForResponse((answer) => !!answer.request().postData()?.includes('=add_store_discount_product'))
  await expect(page.locator('#show_discount_product_html')).toContainText('餅食 6 件送磁石貼')
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  await answer()
  await (await gifts).finished()
  await expect(page.locator('#show_discount_product_html')).toBeEmpty()
  expect(await lines(page)).toEqual(['1 杏仁餅 $ 84.00'])
})

test('a line becomes a pre-sale at another price, until the catalogue’s price is restored', async ({ page, boxes }) => {
  await openSale(page)
  await showCookies(page)
  await tap(page, twelve, 3)
  const line = page.locator(`[id="cartitem${twelve}"]`)
  await line.locator('.pqcartitem').click()
  await typeIn(page, '#cnewqtys', '7')
  await line.locator('button.name').click()
  await page.click('#line_type')
  expect(boxes).toEqual(['請注意\n\n請問是否更改為預售商品嗎？'])

  await page.click('#edit_arr_date')
  // The remark contains markup on purpose. Further down it must appear in the line letter by
  // letter, tags included, which shows that it isn't read as HTML.
  await page.fill('#arrive_remark_modal', '週一 <b>3</b> 點')
  await page.click('#arrive_remark_save')
  await page.click('#cartitem_price')
  await typeIn(page, '#cnewprices', '10.1')
  await expect(line).toContainText('週一 <b>3</b> 點')
  await expect(line.locator('.chgitemtype')).toHaveText('預售')
  // 7 × 10.1 = 70.70. The typed price replaces the quantity price of 40.
  await expect(total(page)).toContainText('70.70')

  await line.locator('button.name').click()
  await page.click('.reset_product_price')
  // Restoring brings back the price for this quantity, 7 × 40 = 280, and not the single price of
  // 45.
  await expect(total(page)).toContainText('280.00')
})

test('the last product can’t be removed while the customer’s money was taken for it', async ({ page }) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.keyboard.type('20', { delay: 100 })
  await page.click('[datatext=現金支付]')
  // The tea costs 68 and 20 were paid, so 48 remain. This payment is what keeps the line from
  // being removed below.
  await expect(page.locator('#still_due')).toContainText('48.00')
  await page.click('#cancelcheckout')
  await page.click('#cartarea .qremove_item')
  await expect(page.locator('#still_due')).toContainText('48.00')
  expect(await lines(page)).toHaveLength(1)
})

test('a typed quantity counts though the field showed it already, and OK without typing undoes no scan', async ({
  page,
}) => {
  await openSale(page)
  await scan(page, darjeeling)
  const quantity = page.locator('.pqcartitem')
  await quantity.click()
  await scan(page, darjeeling)
  await expect(quantity).toHaveText('2')
  // The field was opened at 1 and the scan made it 2. OK must not write the old 1 back.
  await page.click('#chgcartqtybtn')
  await expect(quantity).toHaveText('2')
  await quantity.click()
  await scan(page, darjeeling)
  await expect(quantity).toHaveText('3')
  // The field was opened when the quantity was 2, and a scan has since made it 3. Typing the same
  // 2 is a real change, so the quantity has to go back.
  await page.keyboard.type('2', { delay: 100 })
  // As on tablets, where a tapped button leaves the focus in the field.
  await page.dispatchEvent('#chgcartqtybtn', 'click')
  await expect(quantity).toHaveText('2')

  await page.click('.line .name')
  await page.click('#cartitem_price')
  await page.keyboard.type('130', { delay: 100 })
  await press(page, 'Enter')
  // Two pieces at 130 are 260, and less a tenth that is 234.
  await attach(page)
  // The member's 10 % comes off the typed price of 130.
  await expect(total(page)).toContainText('234.00')
})

test('a gift leaves as its line becomes a pre-sale, and the total follows a rounding that is chosen later', async ({
  page,
  boxes,
}) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('.pqcartitem')
  await typeIn(page, '#cnewqtys', '10')
  // Ten pieces are 20 % cheaper: 10 × 68 = 680, less 136, is 544.
  await expect(total(page)).toContainText('544.00')
  await expect(page.locator('#cartarea')).toContainText('試飲茶包')
  await page.click('.cartitem button.name')
  await page.click('#line_type')
  expect(boxes).toHaveLength(1)
  await expect(page.locator('#cartarea')).not.toContainText('試飲茶包')

  await page.click('[data-dialog=settingModal]')
  await page.click('[data-tab=setting-sync]')
  await page.selectOption('#discard_floor', '2')
  // The chosen rounding drops the last 4 of 544. The cart isn't touched, so the total has to be
  // worked out again by the setting itself.
  await expect(total(page)).toContainText('540.00')
})

test('when a device has no storage left, staff are told, and nothing that was there is lost', async ({ page }) => {
  await openSale(page)
  await showCookies(page)
  await tap(page, twelve, 1)
  await expect(page.locator('.cartitem')).toHaveCount(1)
  await page.evaluate(() => {
    // Each size is stored until the browser refuses, then half of it is tried, down to a single
    // character. Large blocks alone would leave a gap in which a cart still fits.
    for (let size = 2 ** 22; size >= 1; size /= 2) {
      try {
        for (let i = 0; ; i++) localStorage.setItem(`filler:${size} ${i}`, 'x'.repeat(size))
      } catch {}
    }
  })
  // The till makes room for some products by deleting data that it can load again.
  await search(page, '茶')
  await page.evaluate(() => {
    for (const tile of document.querySelectorAll<HTMLElement>('.addtoclass')) tile.click()
  })
  await expect.poll(() => noticed(page)).toContain('儲存空間已滿')
  const stored = await page.evaluate(() => Object.keys(JSON.parse(localStorage.show_cart_data)))
  expect(stored).toContain(`A-${twelve}`)
  // The lines on the screen must equal those stored. A line shown but not stored would be lost at
  // the next reload.
  await expect(page.locator('.cartitem')).toHaveCount(stored.length)
})

test('a tile sells and a row opens wherever nothing else is to be tapped', async ({ page }) => {
  await openSale(page)
  await showCookies(page)
  const tile = page.locator('.card', { has: page.locator(`[id="${twelve}"]`) })
  const sold = page.locator('#cartarea .line .picture b')
  /** Taps the glass at the lower edge of something, whatever lies there. */
  const touch = async (part: Locator) => {
    // A click at coordinates goes to whatever lies on top. A locator's click would instead wait
    // until the element itself can be hit and so hide an overlay.
    const { x, y, width, height } = (await part.boundingBox())!
    await page.mouse.click(x + width / 2, y + height - 3)
  }
  // The index counts from 0, so after the part at index 0 one piece is sold, and after the last
  // one four.
  for (const [times, part] of ['.picture', '.name', '.prices', '.code'].entries()) {
    await touch(tile.locator(part))
    await expect(sold).toHaveText(String(times + 1))
  }
  for (const part of ['.name', '.amount', '.about']) {
    await touch(page.locator(`#cartarea ${part}`))
    await expect(page.locator('#contact-information')).toBeVisible()
    await page.click('#closeinfo')
  }
  await touch(page.locator('#cartarea .pqcartitem'))
  await expect(page.locator('#c_chgqty')).toBeVisible()
  // Opening the line and its quantity must not sell anything, so the four pieces from the tiles
  // remain.
  await expect(sold).toHaveText('4')
})

test('what is scanned while a cart waits to be parked is the next customer’s', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('.cartitem')).toHaveCount(1)
  // While this answer is held, the member typed below isn't known yet, and the parking has to wait
  // for it.
  const member = await shop.holdBack('nqrc_myid')
  await typeIn(page, '#inputmyids', '66000128')
  await page.click('#save_cart')
  await scan(page, darjeeling)
  await member()
  await expect(page.locator('#savecart_btn')).toHaveAttribute('data-count', '1')
  await expect(page.locator('.cartitem')).toHaveText(/大吉嶺/)
  await page.click('#savecart_btn')
  // The parked cart has just the tea scanned before parking. The later scan stays with the till's
  // new cart.
  await expect(page.locator('.opensetcart')).toContainText('1 件')
})

test('a product scanned while a dialog covers the cart is sold, and staff are told which', async ({ page }) => {
  await openSale(page)
  await page.click('[data-dialog=settingModal]')
  await scan(page, assam)
  await expect.poll(() => noticed(page)).toContain('阿薩姆紅茶')
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
})

test('a parked cart loses the member’s price if its member isn’t found, even if it is parked again before that answer', async ({
  page,
  shop,
}) => {
  await openSale(page)
  await attach(page)
  await scan(page, darjeeling)
  await expect(page.locator('#cartarea')).toContainText('110.00')
  await page.click('#save_cart')
  await page.click('#savecart_btn')
  // Status 900 means that the member isn't found. The cart opens at the member's 110 and keeps it
  // until that answer comes.
  const sought = await shop.holdBack('nqrc_myid', { status: 900 })
  await page.click('.opensetcart')
  await expect(page.locator('#cartarea')).toContainText('110.00')
  await page.click('#save_cart')
  await sought()
  // The late answer belongs to a cart that is parked again, so it must not bring that cart back to
  // the screen.
  await expect(page.locator('#cartarea .empty')).toBeVisible()
  await page.click('#savecart_btn')
  // The correction reaches the parked copy: without a member the tea costs 130 instead of 110.
  await expect(page.locator('.opensetcart').last()).toContainText('130.00')
})
