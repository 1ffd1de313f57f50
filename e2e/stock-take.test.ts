import {
  acceptBoxes,
  assam,
  connectStar,
  darjeeling,
  expect,
  keepKeyTimes,
  noticed,
  openPaper,
  openSale,
  pay,
  scan,
  signIn,
  test,
  typeFast,
  typeIn,
} from './shop.ts'

test('a sheet is counted with a reader while a colleague sells, completed, and corrects the stock', async ({
  page,
  browser,
  boxes,
  baseURL,
}) => {
  test.slow()
  await openSale(page)
  // The last customer's change is still in sight.
  await scan(page, darjeeling)
  await page.click('#gocheckout')
  await page.click('[moptext="500"]')
  await page.click('[datatext=現金支付找續]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#change_amount')).toBeVisible()
  await page.click('#inventory_order_list')
  await page.click('[data-dialog=inventory_add]')
  await page.fill('#inventory_title_name', '紅茶')
  await page.selectOption('#inventory_item_category', 'c11')
  await page.click('#inventory_add_btn')
  await page.click('.inventory_order_detail:has-text("紅茶")')
  // A typed count, whose field still has the focus as the reader begins.
  await page.click('.edit_inventory_qty >> nth=1')
  await page.keyboard.press('6')
  await page.waitForTimeout(100)
  await scan(page, ...Array(30).fill(assam), '4890000999999')
  await expect(page.locator('#inventory_last')).toContainText('不知明條碼')
  await expect(page.locator('.edit_inventory_qty').first()).toHaveValue('30')

  const colleague = await browser.newPage({ baseURL })
  await acceptBoxes(colleague)
  await signIn(colleague, 'second@shop.test')
  await colleague.waitForFunction(() => localStorage.getItem('store_discount_product_list'))
  await scan(colleague, assam)
  await expect(colleague.locator('#cartarea')).toContainText('68.00')
  await pay(colleague)
  await expect(colleague.locator('#cartarea')).toContainText('未有商品')

  // The counts are there again after each reload, and staff scan on at once.
  for (const _ of [1, 2]) {
    await page.reload()
    await expect(page.locator('.edit_inventory_qty').nth(1)).toHaveValue('6')
  }
  await scan(page, assam)
  await expect(page.locator('.edit_inventory_qty').first()).toHaveValue('31')
  await expect(page.locator('#cartarea')).toContainText('未有商品')
  await page.fill('.edit_inventory_qty >> nth=0', '40')
  await page.click('#comp_inventory')
  await expect(page.locator('#line_11011 .inventory_different')).toHaveText('-1')
  expect(boxes.at(-1)).toContain('未盤點')
  // Of eight products two were counted.
  await page.click('#inventory_stock')
  await expect(page.locator('#inventory_lines .status.blue')).toHaveCount(2)
  expect(boxes.at(-1)).toContain('將更改 2 項商品的庫存，其中 0 項會變為 0')
  // On a finished sheet a scan neither counts nor sells, since staff wouldn't see the cart.
  await scan(page, assam)
  await expect.poll(() => noticed(page)).toMatch(/error.*條碼未計算/)

  await page.click('#cancel_inventory_order')
  await page.click('.entry[data-navigation-target=chat]')
  await page.reload()
  await scan(page, assam)
  await expect(page.locator('#cartarea')).toContainText('68.00')
  await expect(page.locator('.xchgqty[data-stock_id="11011"]').first()).toHaveText('40')
})

test('a parked cart that is opened beside a sheet closes it, and staff are told of an unknown code under a side panel', async ({
  page,
}) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('.cartitem')).toHaveCount(1)
  await page.click('#save_cart')
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await page.click('#inventory_order_list')
  await page.click('[data-dialog=inventory_add]')
  await page.fill('#inventory_title_name', '紅茶')
  await page.selectOption('#inventory_item_category', 'c11')
  await page.click('#inventory_add_btn')
  await page.click('.inventory_order_detail:has-text("紅茶")')
  const goesTo = page.locator('.search .barcode_read_area')
  await expect(page.locator('#inventory_order')).toBeVisible()
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  await expect(page.locator('#inventory_order')).toBeHidden()
  await expect(goesTo).toHaveText('商品搜尋')
  await scan(page, assam)
  await expect(page.locator('#cartarea')).toContainText('136.00')

  await page.click('.line button.name')
  await scan(page, '4890000999999')
  await expect.poll(() => noticed(page)).toContain('4890000999999')
})

test('staff who count fast, and go on while the sheet is saved, lose no digit', async ({ page, shop }) => {
  await keepKeyTimes(page)
  await openSale(page)
  await page.click('#inventory_order_list')
  await page.click('[data-dialog=inventory_add]')
  await page.fill('#inventory_title_name', '茶')
  await page.click('#inventory_add_btn')
  await page.click('.inventory_order_detail:has-text("茶")')
  const counts = page.locator('.edit_inventory_qty')
  await counts.first().click()
  await typeFast(page, '5', 'Enter', '3', 'Enter', '7', 'Enter')
  for (const [at, count] of ['5', '3', '7'].entries()) await expect(counts.nth(at)).toHaveValue(count)
  const saved = await shop.holdBack('save_inventory')
  await page.click('#save_inventory')
  const next = counts.nth(3)
  await next.pressSequentially('120', { delay: 150 })
  await saved()
  await page.keyboard.type('045', { delay: 150 })
  await expect(next).toHaveValue('120045')
  await expect(next).toBeFocused()
  await expect(page.locator('#inventory_unsaved')).toHaveText('')
})

test("a product's stock is set from its tile", async ({ page }) => {
  await openSale(page)
  await page.fill('#search_input', assam)
  await page.locator('#search_input').dispatchEvent('change')
  const stock = page.locator('.xchgqty')
  await expect(stock).toHaveText('42')
  await stock.click()
  await typeIn(page, '#newqtys', '7')
  await expect(stock).toHaveText('7')
})

test('a scan with an attached barcode reader adds to the count that staff have just typed', async ({ page }) => {
  await openSale(page, '?platform=ios')
  const paper = await openPaper(page)
  await connectStar(page)
  await page.click('#inventory_order_list')
  await page.click('[data-dialog=inventory_add]')
  await page.selectOption('#inventory_item_category', 'c11')
  await page.click('#inventory_add_btn')
  await page.click('.inventory_order_detail >> nth=0')
  const count = page.locator('.edit_inventory_qty').first()
  await count.click()
  await page.keyboard.press('5')
  await typeIn(paper, '#scan', assam)
  await expect(count).toHaveValue('6')
})

test('a sheet is found by its number, which is typed on the keypad', async ({ page }) => {
  await openSale(page, '?platform=ios')
  await page.click('#inventory_order_list')
  await expect(page.locator('.inventory_order_detail')).toHaveCount(4)
  await page.click('#inventory_searchorderinfo')
  for (const key of ['symbols', '#', 'letters', 'i', 'n', ...'00004']) await page.click(`#keypad [data-key="${key}"]`)
  await expect(page.locator('.inventory_order_detail')).toHaveText([/茶具/])
})
