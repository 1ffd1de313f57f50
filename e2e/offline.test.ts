import type { Page } from '@playwright/test'
import { expect, openSale, scan, signIn, test } from './shop.ts'

const assam = '4890000101014'
/** Kept in a consignor's box, so that its order has two requests. */
const puerh = '4890000131011'

async function sell(page: Page, ...codes: string[]) {
  const lines = page.locator('#cartarea .cartitem')
  for (const [at, code] of codes.entries()) {
    await scan(page, code)
    await expect(lines).toHaveCount(at + 1)
  }
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn_offline')
  await expect(page.locator('#grandtotal')).toContainText('0.00')
}

const waiting = (page: Page) => page.locator('#get_orderdetail_offline')

test('three sales without a network stand once, whatever happens on their way', async ({ page, shop, boxes }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#grandtotal')).toContainText('68.00')
  await shop.cutOff(true)
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await page.click('#sell_offline')
  await page.click('#gogocheckoutbtn_offline')
  await expect(page.locator('#grandtotal')).toContainText('0.00')
  await sell(page, assam, puerh)
  await sell(page, puerh)
  await expect(waiting(page)).toHaveAttribute('data-count', '3')

  await page.reload()
  await shop.cutOff(false)
  await page.reload()
  await expect(waiting(page)).toHaveAttribute('data-count', '3')
  await page.click('#logout_btn')
  await page.waitForURL(/login\.html/)
  await signIn(page, 'manager@shop.test')
  await expect(waiting(page)).toHaveAttribute('data-count', '3')

  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await page.click('#upload_waiting')
  await expect.poll(() => boxes.at(-1)).toContain('沒有收到回應')
  await page.click('#upload_waiting')
  await expect(waiting(page)).toHaveAttribute('data-count', '')
  const orders = await shop.orders()
  expect(orders.map(({ fields }) => [fields.checkoutprice, fields.staffmail])).toEqual([
    ['68.00', 'cashier@shop.test'],
    ['248.00', 'cashier@shop.test'],
    ['248.00', 'cashier@shop.test'],
    ['180.00', 'cashier@shop.test'],
  ])
})
