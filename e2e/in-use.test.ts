/*
 * Follows the current sales screen through moments of daily work: giving change, tapping products,
 * closing panels, replacing discounts and looking up past orders. Most tests bring one product of
 * $45 into view with `showCookies` and tap it, so the sums that they expect follow from that
 * price. `tile` and `total` build locators for what staff read after a tap. Where timing or
 * failure matters, the shop handle holds an answer back or makes the next one fail.
 */
import type { Page } from '@playwright/test'
import { attach, expect, openSale, search, test, typeIn } from './shop.ts'

/** A box of cookies at $45. */
const cookies = '15011'

/**
 * The attribute selector is needed because the id begins with a digit, which `#` doesn't accept
 * unescaped in CSS.
 */
async function showCookies(page: Page) {
  await search(page, '杏仁餅')
  await expect(page.locator(`[id="${cookies}"]`)).toBeVisible()
}

const tile = (page: Page) => page.locator(`#items${cookies}`)
const total = (page: Page) => page.locator('#grandtotal')

test('the change to give stays in sight until the next product, on a phone too', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openSale(page)
  await showCookies(page)
  await page.click(`[id="${cookies}"]`)
  await expect(total(page)).toContainText('45.00')
  // On a narrow screen the test has to switch between products and cart, which the same sale on a
  // wide screen doesn't need.
  await page.click('.to-cart')
  await page.click('#gocheckout')
  await page.click('[moptext="100"]')
  await page.click('[datatext=現金支付找續]')
  await page.click('#gogocheckoutbtn')

  await expect(page.locator('#change_amount')).toBeInViewport()
  // 100 paid for goods of 45 leaves 55.
  await expect(page.locator('#change_amount')).toHaveText('$ 55.00')
  await page.click('.to-products')
  await page.click(`[id="${cookies}"]`)
  await page.click('.to-cart')
  await expect(page.locator('#change_due')).toBeHidden()
})

test('a tap on a product shows on its tile at once, marked until the service has answered', async ({ page, shop }) => {
  await openSale(page)
  await showCookies(page)
  // Must come before the tap. The function that it returns lets the answer go, so the state in
  // between can be examined for as long as needed.
  const price = await shop.holdBack('get_wholesale_price')
  await page.click(`[id="${cookies}"]`)
  await expect(tile(page)).toHaveAttribute('data-count', '1')
  await expect(tile(page)).toHaveClass(/waits/)
  // The tile counts 1 already while the cart has no line: the count runs ahead of the service.
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await price()
  await expect(tile(page)).not.toHaveClass(/waits/)
  await expect(tile(page)).toHaveAttribute('data-count', '1')

  // When the service refuses, the count must fall back to the 1 that is really in the cart, and
  // the mark must go.
  await shop.next({ todo: 'get_wholesale_price', status: 400 })
  await page.click(`[id="${cookies}"]`)
  await expect(tile(page)).not.toHaveClass(/waits/)
  await expect(tile(page)).toHaveAttribute('data-count', '1')
  await page.click('#cartarea .qremove_item')
  // With nothing in the cart the attribute is empty, not 0.
  await expect(tile(page)).toHaveAttribute('data-count', '')
})

test('a side panel closes with Escape and with a tap beside it, which sells nothing', async ({ page, shop }) => {
  await openSale(page)
  await showCookies(page)
  // Functions, so that each way of closing runs after the panel has been opened again. The mouse
  // clicks at a bare position, whatever lies there.
  for (const close of [() => page.keyboard.press('Escape'), () => page.mouse.click(200, 300)]) {
    await page.click('#categorymenu')
    await expect(page.locator('#categorylist')).toBeVisible()
    await close()
    await expect(page.locator('#categorylist')).toBeHidden()
  }
  // A tap on a product asks for its price, as the test above relies on; no request means that the
  // tap beside the panel reached no product.
  expect(await shop.requests('get_wholesale_price')).toEqual([])
})

test('a discount says which level it replaces, also one of 0, and taking it off gives the level back', async ({
  page,
}) => {
  await openSale(page)
  await showCookies(page)
  await page.click(`[id="${cookies}"]`)
  await attach(page)
  // Gold takes 10% off: 45 becomes 40.50. The 20% below replace the level and give 36.00; on top
  // of it they would give 32.40.
  await expect(total(page)).toContainText('40.50')

  // Checks in passing that the dialog names the level each time it opens, also while another
  // discount is in force.
  const discount = async (percent: string) => {
    await page.click('[data-dialog=newGroup]')
    await expect(page.locator('#discount_replaces')).toContainText('取代 GOLD級別 (10% OFF)')
    await typeIn(page, '#discount_p', percent)
  }
  await discount('20')
  await expect(total(page)).toContainText('36.00')
  await expect(page.locator('#discount_area_0')).toContainText('取代 GOLD級別 (10% OFF)')
  await page.click('.remove_discount:visible')
  await expect(total(page)).toContainText('40.50')
  await discount('20')
  await expect(total(page)).toContainText('36.00')
  await discount('0')
  // A discount of 0 counts as one that was set: the full 45.00, not the 40.50 of the level. It
  // must also outlive the reload.
  await expect(total(page)).toContainText('45.00')
  await page.reload()
  const rows = page.locator('#vip_discount_html > :visible')
  await expect(rows).toHaveText(/折扣優惠 \(0% OFF\) 現售.*取代 GOLD級別 \(10% OFF\)/)
  await page.click('.remove_discount:visible')
  await expect(total(page)).toContainText('40.50')
  await discount('0')
  await expect(total(page)).toContainText('45.00')
  // Detaching the member removes the typed discount too, so the same member starts again with the
  // level's 40.50.
  await page.click('#detach_member')
  await expect(rows).toHaveCount(0)
  await attach(page)
  await expect(total(page)).toContainText('40.50')
})

test('past orders have the whole width until somebody is served', async ({ page }) => {
  await openSale(page)
  await page.click('#order_history_btn')
  await expect(page.locator('#orderlist')).toBeVisible()
  await expect(page.locator('#pos')).toBeHidden()
  await page.click('#orderlist [data-navigation-target=chat]')
  await showCookies(page)
  await page.click(`[id="${cookies}"]`)
  await expect(total(page)).toContainText('45.00')
  // With a product in the cart somebody is being served, so the same button now leaves the till
  // beside the orders.
  await page.click('#order_history_btn')
  await expect(page.locator('#pos')).toBeVisible()
})

test('the last customer’s change disappears when the next one buys credit', async ({ page }) => {
  await openSale(page)
  await showCookies(page)
  await page.click(`[id="${cookies}"]`)
  await page.click('#gocheckout')
  await page.click('[moptext="100"]')
  await page.click('[datatext=現金支付找續]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#change_amount')).toHaveText('$ 55.00')
  await page.click('.voucher_modal')
  await page.click('.sale_voucher_list >> nth=0')
  await expect(page.locator('#change_due')).toBeHidden()
})

test('in a long list a tap on the stock sells, and codes can be changed only on demand; in a short one they always can', async ({
  page,
}) => {
  await openSale(page)
  await search(page, '茶')
  const stock = (await page.locator('.xchgqty').first().boundingBox())!
  // Clicks by coordinates, so whatever lies on top at that point gets the tap, as with a finger. A
  // locator's click would insist on the stock element itself.
  await page.mouse.click(stock.x + stock.width / 2, stock.y + stock.height / 2)
  await expect(total(page)).toContainText('68.00')
  const pen = page.locator('.chgsku:visible')
  await expect(pen).toHaveCount(0)
  await page.click('#show_codes')
  await expect(pen.first()).toBeVisible()
  await page.click('#show_codes')
  await expect(pen).toHaveCount(0)
  await search(page, '錫蘭')
  // Two products are found, and both can be changed without `#show_codes`.
  await expect(pen).toHaveCount(2)
})
