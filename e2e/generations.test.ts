/*
 * Drives the older sales pages in a real browser: a whole day at the till, selling beside the
 * current screen, printing on Android, scans with the focus elsewhere, and the second display.
 * `enter` logs in and returns once the page has stored its product list, so the steps after it
 * find products to sell. `payInCash` returns once the cart is empty, so the next sale can't mix
 * with the last. Each page prefixes its localStorage keys with its own mark, by which `enter`
 * finds the token, the warehouse and the list.
 */
import type { Page } from '@playwright/test'
import { acceptBoxes, assam, darjeeling, expect, openPaper, openSale, pay, scan, search, test, typeIn } from './shop.ts'

/** Older sales screens, by what their pages' names end with. */
const screens = [
  { name: 'v11', mark: 'index_v11:' },
  { name: 'v10_test', mark: 'index_v10_test:' },
]

/**
 * The query goes into the login address and is expected again after the login, so the page must
 * carry the platform across. The init script runs before the page's own scripts on each
 * navigation, reloads included.
 */
async function enter(page: Page, { name, mark }: (typeof screens)[number], email: string, query = '') {
  await page.addInitScript((mark) => {
    // On the first visit to the login page there is no token yet, so nothing is written. Once
    // there is one, the sales page finds warehouse 11 at its start; `??=` leaves a warehouse that
    // is already stored as it is.
    if (localStorage.getItem(`${mark}getToken`)) localStorage[`${mark}warehouse_id`] ??= '11'
  }, mark)
  await page.goto(`/login_${name}.html${query}`)
  await page.fill('#email', email)
  await page.fill('#password', 'demo')
  await page.click('#login_btn')
  await page.waitForURL(`**/index_${name}.html${query}`)
  // The address changes before the products have arrived. A search or scan that came before the
  // list is stored could find nothing.
  await page.waitForFunction((mark) => localStorage.getItem(`${mark}store_discount_product_list`), mark)
}

async function payInCash(page: Page) {
  await pay(page)
  await expect(page.locator('#cartarea .line')).toHaveCount(0)
}

for (const screen of screens) {
  test(`a day at the till of ${screen.name}: sell, print again, take back, hand over`, async ({ page, shop }) => {
    test.slow()
    const paper = await openPaper(page)
    // The locator is evaluated anew at each assertion, so the same one counts one receipt after
    // the sale and two after the reprint.
    const receipts = paper.locator('article[data-device=star]')
    await enter(page, screen, 'cashier@shop.test', '?platform=ios')
    await page.click('#mpop')
    await page.click('text=mPOP [BT:mPOP]')
    await expect(page.locator('#mpop')).toHaveClass(/success_badge/)
    // After a reload, the till connects to its printer by itself.
    await page.reload()
    await expect(page.locator('#mpop')).toHaveClass(/success_badge/)

    // The code is typed on the paper page, yet the line must appear in the cart of the sales page:
    // this covers the way from the simulated device to the till.
    await typeIn(paper, '#scan', assam)
    await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
    await payInCash(page)
    await expect(receipts.filter({ hasText: '阿薩姆' })).toHaveCount(1)
    await expect(receipts.filter({ hasText: '錢箱打開' })).toHaveCount(1)

    await page.click('#order_history_btn')
    await page.click('#COID110001')
    await page.click('#reprint')
    await expect(receipts.filter({ hasText: '阿薩姆' })).toHaveCount(2)
    await page.click('#return_product')
    await page.click('.select_return_product_checkbox')
    await page.click('#return_product_btn')
    await expect(page.locator('.watermark')).toBeVisible()
    // A return is paid out by the same steps as a sale. It becomes an order of its own with a
    // negative price, so the list reads 68.00 and then -68.00.
    await payInCash(page)
    expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['68.00', '-68.00'])

    await page.click('[data-navigation-target=reportarea]')
    await page.click('#r_todaylist')
    await page.click('#get_handover')
    await expect(page.locator('#amount_handover')).toHaveText('$ 500.00')
    await page.click('#handover_pay_val')
    // The amount goes in through the on-screen keypad, key by key: 5, 0, 0 and accept make the
    // $500 that the report shows.
    for (const key of ['5', '0', '0', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
    await page.click('#handover_btn')
    await page.waitForURL(`**/login_${screen.name}.html?platform=ios`)
  })

  test(`${screen.name} and the current screen sell side by side in one browser`, async ({ page, context, shop }) => {
    test.slow()
    await openSale(page)
    await scan(page, assam)
    await expect(page.locator('#cartarea')).toContainText('68.00')
    // A page of the same context shares localStorage with the first one, so the two screens would
    // overwrite each other's login and cart if their keys were the same.
    const other = await context.newPage()
    await acceptBoxes(other)
    await enter(other, screen, 'second@shop.test')
    await search(other, darjeeling)
    await expect(other.locator('#cartarea')).toContainText('130.00')
    await payInCash(other)
    await other.click('#logout_btn')
    await other.waitForURL(`**/login_${screen.name}.html`)

    await page.bringToFront()
    // The reload makes the current screen read its state from storage again. Its line of $68 must
    // still be there, though the other screen has sold and logged out meanwhile.
    await page.reload()
    await expect(page.locator('#cartarea')).toContainText('68.00')
    await payInCash(page)
    expect((await shop.orders()).map(({ fields }) => fields.checkoutprice)).toEqual(['130.00', '68.00'])
  })
}

test('v11 says that it prints on iOS alone, though the Android device has a printer', async ({ page }) => {
  await enter(page, screens[0]!, 'cashier@shop.test', '?platform=android')
  await search(page, assam)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
  await payInCash(page)
  await expect(page.locator('#unprinted')).toContainText('沒有打印機可用')
  await page.click('#unprinted [data-dialog=printers]')
  await expect(page.locator('#mpopstatus')).toHaveText('此畫面在這設備上不能打印，請用現行的銷售畫面。')
  await page.click('#printers [data-close]')
  // Trying again ends in the same notice, as the order still has no printer.
  await page.click('#print_again')
  await expect(page.locator('#unprinted')).toContainText('沒有打印機可用')
})

test('on v11 a scan sells its product wherever the focus is, presses no button, and still works after an order', async ({
  page,
}) => {
  await enter(page, screens[0]!, 'cashier@shop.test')
  const total = page.locator('.grand-total').first()
  await search(page, darjeeling)
  await expect(total).toContainText('130.00')
  await page.click('#gocheckout')
  await page.click('#cart_payment_option [datatext=信用卡]')
  // The focus is now on the payment button that was just clicked. The scan must add its product
  // all the same: 130 + 68 = 198.
  await scan(page, assam)
  await expect(total).toContainText('198.00')
  await page.click('#cancelcheckout')
  // This time the focus is in the search field, and the sum grows by another 68 to 266. After the
  // payment a scan starts again from 68.
  await page.click('#search_input')
  await scan(page, assam)
  await expect(total).toContainText('266.00')
  await payInCash(page)
  await scan(page, assam)
  await expect(total).toContainText('68.00')
})

test('the second screen of a device shows whose shop an older sales screen is', async ({ page }) => {
  await page.addInitScript(() => {
    // Replaces the browser's class, as a test has no second display: `start` opens the page as a
    // popup that the test can catch, and `getAvailability` gives an object that accepts listeners.
    class PresentationRequest {
      readonly page: string
      constructor([page]: [string]) {
        this.page = page
      }
      getAvailability = async () => new EventTarget()
      start = async () => open(this.page)
    }
    Object.assign(window, { PresentationRequest })
  })
  await enter(page, screens[0]!, 'cashier@shop.test', '?platform=ios')
  // The wait for the popup begins together with the click; begun after it, it could miss the
  // window.
  const [display] = await Promise.all([page.waitForEvent('popup'), page.click('#cloud_btn')])
  await expect(display.locator('.shop-name').first()).toHaveText('雨前茶莊')
  expect(display.url()).toContain('index_c.html')
})
