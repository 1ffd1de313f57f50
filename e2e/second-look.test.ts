/*
 * Checks that a view to which staff return shows what has happened since they last read it. Each
 * row of the table pairs some work with the element to look at afterwards and a pattern for its
 * text, and one loop turns the rows into tests. The work drives `page`, and where a row needs it,
 * a second till or the service's answers through `shop`. The last test instead changes the order
 * list while a tap on it is under way.
 */
import type { Page } from '@playwright/test'
import { acceptBoxes, assam, expect, findOrder, openSale, pay, type ShopHandle, scan, signIn, test } from './shop.ts'

const list = async (page: Page, button: string) => {
  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await page.click(button)
}

const sell = async (page: Page) => {
  await page.click('.entry[data-navigation-target=chat]')
  await scan(page, assam)
  await expect(page.locator('#grandtotal')).toContainText('68.00')
  await pay(page)
}

const openReport = async (page: Page, choice: string) => {
  await page.click('.entry[data-navigation-target=reportarea]')
  await page.click(`#r_ol_setting ${choice}`)
}

interface Tills {
  page: Page
  other: () => Promise<Page>
  shop: ShopHandle
}

/** What is done, where staff look at it next, and what they must read there. */
const looks: [done: string, work: (tills: Tills) => Promise<void>, there: string, stands: RegExp][] = [
  [
    'a payment that was taken in the order’s detail',
    async ({ page }) => {
      await list(page, '#reloadlist')
      // Selects an order other than the one that is paid next; 已選 1 in the pattern demands that
      // the selection outlives the payment. As [^#]* can't cross a #, 已付款 must stand in the entry
      // of 109013 itself.
      await page.click('[data-oid="109014"]')
      await page.click('#COID109013')
      await page.click('#chgpayment2')
      await expect(page.locator('#payment_status_text')).toHaveText('已付款')
      await page.click('#closedetail')
    },
    '#orderlist',
    /全部處理中.*CO#1536109013[^#]*\(已付款.*已選 1/s,
  ],
  [
    'an order that another till has refunded',
    async ({ page, other }) => {
      await list(page, '#todaylist')
      // The detail opened here belongs to a neighbour of the refunded order, so the list has to
      // bring news of orders that this page never touched.
      await page.click('#COID109017')
      const till = await other()
      await findOrder(till, '109018')
      await till.click('#refundpayment')
      await expect(till.locator('#payment_status_text')).toHaveText('已退款')
      await page.click('#closedetail')
    },
    '#order_list',
    /CO#1536109018[^#]*\(已退款/,
  ],
  [
    'a sale after the report was read',
    async ({ page }) => {
      await openReport(page, '#r_todaylist')
      await expect(page.locator('#report_totalprice')).toHaveText('$  0.00')
      await sell(page)
      // Returns without choosing today's list again: the 68.00 must come from a new reading, not
      // from the 0.00 seen above.
      await openReport(page, '[data-close]')
    },
    '#report_summary',
    /68\.00.*今天/s,
  ],
  [
    'an order whose answer was lost while the last list was another',
    async ({ page, shop }) => {
      await list(page, '#actforpickup')
      await expect(page.locator('#orderlist h2')).toHaveText(/可取貨訂單 \(\d/)
      // The list last shown holds orders for pickup, where the lost sale might not appear. The
      // history must therefore open on today's orders.
      await shop.next({ todo: 'checkout_pos_v4', lost: true })
      await sell(page)
      await expect(page.locator('#refused_reason')).toContainText('請先查看訂單履歷')
      await page.click('#order_history_btn')
    },
    '#orderlist',
    /今日訂單 \(3\).*CO#1536110001/s,
  ],
  [
    'an upload while a sale without a network was open',
    async ({ page, shop }) => {
      await shop.cutOff(true)
      await page.evaluate(() => dispatchEvent(new Event('offline')))
      await page.click('#sell_offline')
      await scan(page, assam)
      await page.click('#gocheckout')
      await page.click('[datatext=現金支付]')
      await page.click('#gogocheckoutbtn_offline')
      await page.click('#get_orderdetail_offline')
      await page.click('.viewhistory_offline')
      await shop.cutOff(false)
      await page.click('#sell_online')
      await page.click('#upload_waiting')
      await expect(page.locator('#upload_state_offline')).toHaveText('已上傳')
      await page.click('#closedetail_offline')
    },
    '#order_list_offline',
    /已上傳.*CO#1536\d{6,8} \w{6}/s,
  ],
]

for (const [done, work, there, stands] of looks) {
  test(`staff find ${done} as it is`, async ({ page, shop, browser, baseURL }) => {
    test.slow()
    // A context has its own storage, which makes this a separate till and not a second tab. It is
    // opened on demand, as signing in takes time.
    const other = async () => {
      const till = await (await browser.newContext({ baseURL })).newPage()
      await acceptBoxes(till)
      await signIn(till, 'second@shop.test')
      return till
    }
    await openSale(page)
    await work({ page, other, shop })
    await expect(page.locator(there)).toHaveText(stands)
  })
}

test('a tap on the top order opens nothing if a new order takes its place at that moment', async ({ page, shop }) => {
  await openSale(page)
  await page.click('#order_history_btn')
  await expect(page.locator('.order').first()).toContainText('109018')
  await sell(page)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(0)
  const answer = await shop.holdBack('getshoporderlist')
  await page.click('#order_history_btn')
  const top = page.locator('.order .viewhistory').first()
  await top.click()
  await page.keyboard.press('Enter')
  // The press begins on the old row and ends on the new one. Together with the tap and the Enter
  // before it, it must open neither order.
  await page.mouse.down()
  await answer()
  // The locator is resolved anew at each use, so `top` now means the new order.
  await expect(top).toContainText('110001')
  await page.mouse.up()
  await expect(page.locator('#orderlist')).toBeVisible()
  expect(await shop.requests('getshoporder')).toEqual([])
  await top.click()
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536110001')
})
