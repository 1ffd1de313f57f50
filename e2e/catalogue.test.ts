/*
 * Looks for products by word, code, chip and category, and checks how the till lives with a
 * catalogue that is late, lost or refused. A search or scan that finds exactly one product sells
 * it, while several hits are just shown, and many steps rely on this difference. Sales are read
 * from the price requests, and failures from notices or dialog boxes. Faults are prepared through
 * the shop's handle or by intercepting requests, and have to be in place before the reload or tap
 * that triggers the download.
 */
import type { Page } from '@playwright/test'
import {
  assam,
  darjeeling,
  expect,
  noticed,
  openSale,
  pay,
  press,
  type ShopHandle,
  scan,
  search,
  signIn,
  test,
} from './shop.ts'

/**
 * Reads the tiles as they are, without waiting. The list must be drawn by the time the preceding
 * search or click returns.
 */
const names = (page: Page) => page.locator('.card .name').allTextContents()
/**
 * Adding a product asks for its price, so these requests serve as a record of what was sold, in
 * order and with repeats.
 */
const added = async (shop: ShopHandle) => (await shop.requests('get_wholesale_price')).map(({ stock_id }) => stock_id)

test('products are found by word, chip and category', async ({ page, shop }) => {
  await openSale(page)
  await expect(page.locator('#search_start')).toBeVisible()

  await search(page, 'DONG ding')
  await expect(page.locator('#hitext')).toHaveText('2')
  // Both tiles have the same name because they are variants of one product.
  expect(await names(page)).toEqual(['凍頂烏龍', '凍頂烏龍'])

  // Capitals in a variant's name don't matter, and a name may look like markup.
  await search(page, 'roasted')
  await expect(page.locator('.variant')).toHaveText('濃香 100g')
  await search(page, '<500ml')
  expect(await names(page)).toEqual(['輕量保溫瓶 <500ml', '輕量保溫瓶 <500ml'])

  await page.click('.savekeywordarea >> text=組合')
  expect(await names(page)).toEqual(['茶葉禮盒', '三味品茶組', '下午茶組合'])
  await page.click('.savekeywordarea >> text=積分換購')
  expect(await names(page)).toEqual(['竹製茶盤', '琺瑯旅行杯', '積分熱茶', '積分奶茶'])
  await page.click('.savekeywordarea >> text=加購品')
  await page.click('#addon_keyword_html >> text=茶具加購')
  expect(await names(page)).toEqual(['竹茶則', '茶巾', '竹杯墊'])

  await page.click('#categorymenu')
  await page.click('#tree >> text=禮盒')
  expect(await names(page)).toContain('中秋月餅禮盒')
  await expect(page.locator('#categorylist')).toBeHidden()
  // Choosing a category takes the place of the search, so the old word must not stay in the field.
  await expect(page.locator('#search_input')).toHaveValue('')

  await search(page, 'no such thing')
  await expect(page.locator('#search_nothing')).toBeVisible()
  await page.click('#hitext')
  await expect(page.locator('#search_start')).toBeVisible()
  await expect(page.locator('#search_input')).toHaveValue('')
  // The search for “roasted” had a single hit, which was sold. Everything else here found several
  // products or none and sold nothing.
  expect(await added(shop)).toEqual(['11122'])
})

test('what is found is there to the last tile, however fast one scrolls', async ({ page }) => {
  await openSale(page)
  await search(page, '489')
  const count = Number(await page.locator('#hitext').textContent())
  // Guards the test itself: a short list could be drawn at once, and scrolling would then prove
  // nothing.
  expect(count).toBeGreaterThan(60)
  await page.hover('#search_result')
  await expect(async () => {
    for (let i = 0; i < 5; i++) await page.mouse.wheel(0, 2000)
    // Each round scrolls 10,000 pixels. The number of tiles must reach the number of hits, so none
    // may be left out at the end.
    expect(await page.locator('.card').count()).toBe(count)
  }).toPass()
})

test('a scanned code sells the one product that has it, whatever was tapped before', async ({ page, shop }) => {
  await openSale(page)
  await search(page, '杯')
  await page.click('[id="12041"]')
  await expect.poll(() => added(shop)).toEqual(['12041'])

  // The tile still has the focus. Its product must not be sold again by the reader's Enter.
  await scan(page, assam)
  await expect.poll(() => added(shop)).toEqual(['12041', '11011'])

  // What somebody was typing stays.
  await page.click('#inputmyids')
  await press(page, '6', '6')
  await scan(page, assam)
  await expect.poll(() => added(shop)).toEqual(['12041', '11011', '11011'])
  // The reader's keys arrive while this field has the focus, yet they are told apart from the two
  // typed digits.
  await expect(page.locator('#inputmyids')).toHaveValue('66')

  await scan(page, '4895010000126')
  await expect(page.locator('#hitext')).toHaveText('2')
  // Two products share the code, so both are shown for staff to choose from, and the three earlier
  // sales remain the last.
  expect(await added(shop)).toHaveLength(3)

  // A scanned code doesn't stay in the search field before the next word.
  await page.click('#search_input')
  await scan(page, assam)
  await page.keyboard.type('杯')
  await expect(page.locator('#search_input')).toHaveValue('杯')
  // A code that nobody has is cleared from the field as well, so the next word starts afresh.
  await scan(page, 'unknown')
  await page.keyboard.type('杯')
  await expect(page.locator('#search_input')).toHaveValue('杯')
  await expect.poll(() => added(shop)).toHaveLength(4)

  await page.click('.cartitem .name >> nth=0')
  await page.click('#edit_arr_date')
  await page.fill('#arrive_remark_modal', '週一')
  await scan(page, assam)
  await expect.poll(() => added(shop)).toHaveLength(5)
  // The scan sold the tea behind the dialog, and none of its characters ended up in the remark.
  await expect(page.locator('#arrive_remark_modal')).toHaveValue('週一')
})

test('staff who scan on without a look are told of the code that sold nothing', async ({ page }) => {
  await openSale(page)
  await scan(page, '4895010000126')
  // Staff settle the shared code themselves by tapping one of its two tiles. That is why no notice
  // is due further down.
  await page.click('[id="15011"]')
  await scan(page, assam)
  await expect(page.locator('.cartitem')).toHaveCount(2)
  expect(await noticed(page)).toBe('')
  // Here the second code follows at once, so nobody can have chosen a tile for the first. The tea
  // is sold, and the notice names the code that was passed over.
  await scan(page, '4895010000126', assam)
  await expect.poll(() => noticed(page)).toMatch(/：4895010000126$/m)
})

test('what is scanned while the page starts is sold as soon as the catalogue is there', async ({ page, shop }) => {
  await openSale(page)
  const catalogue = await shop.holdBack('search_product2')
  await page.reload()
  // The name shows that the page is running and signed in, although its catalogue is still held
  // back.
  await expect(page.locator('.staffemail').first()).toHaveText('cashier@shop.test')
  // Two products have the first code, so it sells neither.
  await scan(page, '4895010000126', assam, darjeeling)
  await catalogue()
  await expect(page.locator('#cartarea > li.cartitem')).toHaveCount(2)
  await expect.poll(() => noticed(page)).toMatch(/：4895010000126$/m)
})

test('the catalogue is asked for once, before the page has its own scripts', async ({ page, shop }) => {
  await openSale(page)
  const downloads = async () => (await shop.requests('search_product2')).length
  const before = await downloads()
  // A promise runs its function at once, so release is the real one before anybody can call it.
  let release = () => {}
  const held = new Promise<void>((done) => (release = done))
  await page.route(/assets\/index-/, async (route) => {
    await held
    await route.continue()
  })
  // Waiting for the usual load event would block here, since the script that is held back can't
  // finish before release is called.
  await page.reload({ waitUntil: 'commit' })
  await expect.poll(downloads).toBe(before + 1)
  release()
  await search(page, assam)
  await expect(page.locator('#cartarea > li.cartitem')).toHaveCount(1)
  // The page's own scripts took over the download that was already under way instead of starting
  // another.
  expect(await downloads()).toBe(before + 1)
})

test('a start goes on when the catalogue is lost on its way or refused', async ({ page, shop, boxes }) => {
  test.slow()
  await openSale(page)
  const downloads = async () => (await shop.requests('search_product2')).length
  const before = await downloads()
  /** Once the service answers anything, the till asks for a lost catalogue again. A tap makes sure of such an answer. */
  const askedAgain = (times: number) =>
    expect(async () => {
      await page.click('.cart-head h2')
      // Counted from the start of the test: a reload and its repeat make 2, and the second reload
      // with its repeat makes 4.
      expect(await downloads()).toBe(before + times)
    }).toPass()
  async function sells(pieces: number) {
    // Waits for the catalogue with a word that several products have, since that sells none of them.
    await expect(async () => {
      await search(page, '烏龍')
      expect(await page.locator('.card').count()).toBeGreaterThan(1)
    }).toPass()
    await search(page, assam)
    // The cart outlives the reloads, so each call expects one piece more than the last.
    await expect(page.locator('.total_item').first()).toHaveText(`(${pieces})`)
  }
  await shop.next({ todo: 'search_product2', lost: true })
  await page.reload()
  await askedAgain(2)
  await sells(1)

  // This catalogue gets lost after all other answers have come.
  const lost = await shop.holdBack('search_product2', { lost: true })
  await page.reload()
  // Gives the other answers time to arrive, so that none is left to prompt a repeat before the
  // loss itself.
  await page.waitForTimeout(1000)
  await lost()
  await askedAgain(4)
  await sells(2)
  // A lost catalogue is fetched again quietly. A refused one, as below, brings up the shop's
  // message and waits for staff to press the button.
  expect(boxes).toEqual([])

  await shop.next({ todo: 'search_product2', status: -1, reply: { message: 'No catalogue' } })
  await page.reload()
  await expect.poll(() => boxes).toEqual(['No catalogue'])
  await page.click('#search_unknown button')
  await sells(3)
})

test("on a new device without an answer nobody is told that a product isn't there, and its code is kept", async ({
  page,
  shop,
}) => {
  // Kept in a constant because unroute needs the very same function to remove the handler.
  const answered = (address: URL) => address.pathname.includes('/api/')
  // Just the catalogue fails. Signing in and the other requests go through, so the till works but
  // knows no product.
  await page.route(answered, (route) =>
    route.request().postData()?.includes('todo=search_product2') ? route.abort() : route.continue(),
  )
  await signIn(page)
  await expect(page.locator('#search_unknown')).toBeVisible()
  // This customer leaves, and the next one doesn't pay for the scanned code.
  await scan(page, '4890000102011')
  await expect(page.locator('#early_scans')).toHaveText('4890000102011')
  // Clearing the cart also drops the codes that wait, so the list further down starts with the
  // next customer's.
  await page.click('#cleancart')
  await scan(page, assam, darjeeling)
  await search(page, '茶')
  await expect(page.locator('#early_scans')).toHaveText(`${assam}, ${darjeeling}`)
  // Without a catalogue the till can't know whether the word has hits, so it must not claim that
  // there are none.
  await expect(page.locator('#search_nothing')).toBeHidden()
  await page.unroute(answered)
  const again = page.locator('#search_unknown button')
  await expect(async () => {
    // The page may have loaded the catalogue by itself, and removed this button.
    if (await again.isVisible()) await again.click({ timeout: 2000 })
    // The waiting codes are sold in the order of scanning, each once, even if this block runs
    // several times.
    expect(await added(shop)).toEqual(['11011', '11041'])
  }).toPass()
})

test('goods whose code waits for the catalogue are not left to the next customer', async ({ page, shop, boxes }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('.cartitem')).toHaveCount(1)
  await page.click('#save_cart')
  // Parking is followed by a second download. If it were still to come, it would use up the
  // refusal prepared for the reload.
  await expect.poll(() => shop.requests('search_product2')).toHaveLength(2)
  await shop.next({ todo: 'search_product2', status: -1, reply: { message: 'No catalogue' } })
  await page.reload()
  await expect.poll(() => boxes).toEqual(['No catalogue'])
  // The parked cart is another customer's, so the scanned code isn't sold in it.
  await scan(page, darjeeling)
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  await expect(page.locator('.cartitem')).toHaveCount(1)
  // Opening the other cart gives up the waiting code. The goods may be in the customer's hands
  // already, so staff are told which code it was.
  expect(boxes.join()).toContain(darjeeling)
  await scan(page, '4890000102011')
  await pay(page)
  await expect(page.locator('#cartarea .empty')).toBeVisible()
  // Paying gives up waiting codes in the same way, with a message that lists them one to a line.
  expect(boxes.join()).toMatch(/：\n4890000102011\n/)
  // The catalogue is there now.
  await scan(page, assam)
  await expect(page.locator('.cartitem')).toHaveCount(1)
  // Both entries are the tea, from the start and from just now. Neither of the codes that were
  // given up was sold later.
  expect(await added(shop)).toEqual(['11011', '11011'])
})

test('a new barcode is found at once', async ({ page, shop, boxes }) => {
  await openSale(page)
  await search(page, '桂花烏龍')
  await page.click('.chgsku')
  await expect(page.locator('#newsku_item')).toContainText('桂花烏龍')
  await expect(page.locator('#newskus')).toHaveValue('4890000117015')
  // The old code is selected.
  await press(page, 'Backspace')
  await expect(page.locator('#newskus')).toHaveValue('')
  await scan(page, 'OSMANTHUS-75')
  await expect(page.locator('#newskus')).toHaveValue('OSMANTHUS-75')
  await shop.next({ todo: 'update_item_sku', reply: { status: 400, msg: 'The code is taken' } })
  await page.click('#chgskubtn')
  await expect.poll(() => boxes.join()).toContain('The code is taken')
  // After the refusal the dialog is still open with the new code in it, so a second press is
  // enough.
  await page.click('#chgskubtn')
  await expect(page.locator('.skutext')).toHaveText('OSMANTHUS-75')
  // Sales up to here are left out of the comparisons below, which look at what the new codes sell.
  const before = (await added(shop)).length
  await scan(page, 'OSMANTHUS-75')
  await expect.poll(async () => (await added(shop)).slice(before)).toEqual(['11171'])

  // Two products share this code, until one gets another.
  await scan(page, '4895010000126')
  await page.click('.chgsku >> nth=0')
  await page.fill('#newskus', 'ALMOND-12')
  await page.click('#chgskubtn')
  await expect(page.locator('#m_chgsku')).toBeHidden()
  await scan(page, '4895010000126')
  // The first of the two products has moved to another code. The old one now has a single owner,
  // and scanning it sells that product.
  await expect.poll(async () => (await added(shop)).slice(before)).toEqual(['11171', '15012'])

  await page.click('.chgsku')
  // An empty code means that the barcode is to be deleted, which the till asks about first.
  await page.fill('#newskus', '')
  await page.click('#chgskubtn')
  await expect.poll(() => boxes.join()).toContain('是否刪除此商品的條碼')
})

test('the chosen price list stays after a reload, and a product’s quantity prices can be looked up', async ({
  page,
}) => {
  await openSale(page)
  await search(page, '阿薩姆')
  const price = page.locator('#items11011 .on1')
  // Worked out afresh at each call, since the price in use is set apart by its size: 12px while
  // another list applies, 17px once this one does.
  const size = () => price.evaluate((element) => getComputedStyle(element).fontSize)
  expect(await size()).toBe('12px')
  await page.click('#pricechg_btn')
  await expect(page.locator('#pricechg_btn')).toHaveText('外')
  await expect(page.locator('#prices_in_use')).toHaveText('現以外銷價格銷售')
  expect(await size()).toBe('17px')
  await page.reload()
  await expect(page.locator('#pricechg_btn')).toHaveText('外')

  await search(page, '阿薩姆')
  await page.click('.show_wholesale_price >> nth=0')
  // Two steps run together without spaces: from 10 pieces 20 %, and from 5 pieces 10 %.
  await expect(page.locator('#wholesale_price_html')).toHaveText('1020%510%')
})

test('the page reads the catalogue itself if its worker can’t be loaded', async ({ page }) => {
  let refused = 0
  await page.route('**/catalogue.worker-*', (route) => {
    refused++
    return route.abort()
  })
  await openSale(page)
  // Makes sure that the worker was really asked for and refused. Otherwise the search below would
  // pass without testing the other way.
  expect(refused).toBeGreaterThan(0)
  await search(page, '阿薩姆')
  await expect(page.locator('.card')).toHaveCount(2)
})

test('a code that a reader types into the search while the page waits is sold', async ({ page, shop }) => {
  await openSale(page)
  // The download that staff start below will be refused, but the answer comes after the scan, so
  // the code arrives while the page is blocked.
  const refusal = await shop.holdBack('search_product2', { status: 400 })
  await page.click('.research_btn')
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  // The overlay covers the field, so a click wouldn't reach it. Setting the focus directly does.
  await page.focus('#search_input')
  await scan(page, assam)
  await refusal()
  // The refused reload leaves the earlier catalogue in use, and the code is looked up in that.
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
})

test('after an order, the new stock is loaded while the next sale goes on', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await search(page, '茶')
  const stock = page.locator('#items11011 .xchgqty')
  await expect(stock).toHaveText('42')
  // Held before paying, because the order itself sets off the new download.
  const catalogue = await shop.holdBack('search_product2')
  await pay(page)
  await expect(page.locator('#cartarea .empty')).toBeVisible()

  const products = page.locator('#products')
  await products.evaluate((list) => list.scrollBy(0, 400))
  // A handle stays tied to this one element, whereas a locator would find its replacement. That
  // makes it possible to tell later whether the tile was kept.
  const tile = (await page.locator('.card .addtoclass >> nth=9').elementHandle())!
  await tile.click()
  const place = await products.evaluate((list) => list.scrollTop)
  // At 0 the comparison below would also pass if the list had jumped back to the top.
  expect(place).toBeGreaterThan(0)
  await page.fill('#search_input', '烏')
  await expect(page.locator('.cartitem')).toHaveCount(1)
  await expect(stock).toHaveText('42')

  await catalogue()
  // One tea was sold, so 42 becomes 41. The number changes inside the existing tile, and the
  // scroll position, the typed text and the new cart have to survive it.
  await expect(stock).toHaveText('41')
  expect(await tile.evaluate((button) => button.isConnected)).toBe(true)
  expect(await products.evaluate((list) => list.scrollTop)).toBe(place)
  await expect(page.locator('#search_input')).toHaveValue('烏')
  await expect(page.locator('.cartitem')).toHaveCount(1)
})
