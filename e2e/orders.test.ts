import type { Page } from '@playwright/test'
import { expect, openSale, scan, signIn, test } from './shop.ts'

const assam = '4890000101014' // 68
const darjeeling = '4890000104015' // 130

/** Lists the order with a number, which opens it, as only one is found. */
async function findOrder(page: Page, number: string) {
  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await scan(page, number)
  await expect(page.locator('#orderid_text')).toHaveText(`CO#1536${number}`)
  await expect(page.locator('#order_body')).toBeVisible()
}

test('one of two pieces is exchanged for something dearer, and both orders are found', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam, assam)
  await expect(page.locator('.grand-total').first()).toHaveText(/136/)
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('.toast.success')).toBeVisible()

  await findOrder(page, '10001')
  await page.click('#reprint')
  await expect(page.locator('#unprinted')).toBeVisible()
  expect(await shop.requests('reprint_receipt')).toMatchObject([{ order_id: '10001', subdomain: 'pos' }])

  await page.click('#return_product')
  await page.click('.return_step[data-step="-1"]')
  await page.click('#return_product_btn')
  await expect(page.locator('.watermark')).toBeVisible()
  await scan(page, darjeeling)
  await expect(page.locator('#grandtotal')).toHaveText(/62\.00/)
  await page.click('#gocheckout')
  await page.click('[datatext=信用卡]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#cartarea .empty')).toBeVisible()
  const [, exchange] = await shop.orders()
  expect(exchange!.fields).toMatchObject({ return_order_id: '10001', pay_array: { 信用卡: '62.0' } })

  await page.click('#order_history_btn')
  await expect(page.locator('#COID10002')).toContainText('62.00')
  await page.click('#COID10001')
  await expect(page.locator('#product_list')).toContainText('已退換: 1')
  await page.click('#return_product')
  await expect(page.locator('.return_qty')).toHaveValue('1')
  // A box in there ticks no order: the list is asked for again when staff come back to it.
  await page.click('.select_return_product_checkbox')
  await page.click('#orderproductModal [data-close]')
  const before = (await shop.requests('getshoporderlist')).length
  await page.click('#order_history_btn')
  await expect.poll(async () => (await shop.requests('getshoporderlist')).length).toBe(before + 1)
})

test('three ticked orders are completed with the code of a supervisor', async ({ page, shop, boxes }) => {
  await signIn(page, 'parttime@shop.test')
  await page.click('#order_history_btn')
  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  for (const id of ['9013', '9014', '9010']) await page.click(`[data-oid="${id}"]`)
  await page.click('#orderlist [data-dialog=edit_status]')
  await page.selectOption('#pl_ordertype', 'E')
  await expect(page.locator('.totaldonapay')).toHaveText('88.4')
  await page.selectOption('#pl_pay_way', '信用卡')
  await page.click('#pl_chgorderstatus')
  await page.fill('#vcode', '2580')
  await page.press('#vcode', 'Enter')
  await expect(page.locator('.toast.success')).toContainText('3')
  await expect(page.locator('[data-oid="9014"]')).toHaveCount(0)
  expect(await shop.requests('order_order_status_pos')).toHaveLength(3)
  expect(boxes).toHaveLength(1)
})

test('a member’s orders are found from the sale, and a parcel for each phone is sent off', async ({ page, shop }) => {
  await openSale(page)
  await page.fill('#inputmyids', '66000128')
  await page.press('#inputmyids', 'Enter')
  await page.click('.ship_status_e_order')
  await expect(page.locator('.order')).toHaveCount(2)

  await page.click('#order_search_btn')
  await page.click('#reloadlist')
  for (const id of ['9013', '9014', '9015']) await page.click(`[data-oid="${id}"]`)
  await page.click('#kavo_order_info')
  await page.selectOption('#kavo_type', '2')
  await page.click('#kavo_order_btn')
  await expect(page.locator('#kavo_order_auto_html li')).toHaveCount(2)
  await page.click('#kavo_order_auto_btn')
  await expect(page.locator('#COID9013')).toContainText('已創建本地交收')
  const requests = await shop.requests('kavo_order_auto')
  expect(requests.map(({ delivery_id }) => delivery_id)).toEqual(['15369014m3', '15369015'])
  await page.click('[data-oid="9013"]')
  await expect(page.locator('#kavo_order_info')).toBeHidden()
})
