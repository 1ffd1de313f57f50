/*
 * Takes goods back at the till and checks what the customer is owed, alone or together with new
 * goods. The tests find an earlier order, tick its goods, and follow the negative amounts through
 * reloads, lost answers, partial payments and a change of shop. Amounts are checked on the page
 * and in the orders that the shop has received. The sale lives in the browser's storage between
 * page loads, so several tests reload the page or write that storage themselves.
 */
import type { Page } from '@playwright/test'
import { darjeeling, expect, findOrder, openSale, pay, scan, search, test, typeIn } from './shop.ts'

/** Takes back what a member has bought, for what it cost them. */
async function bringBack(page: Page): Promise<void> {
  await findOrder(page, '109005')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  // Brings the order's other fee into the return. The exchange test below finds it as 13.6 in the
  // order that is sent, and the refund is then 122.40.
  await page.click('#other_fee_use')
  await page.click('#return_product_btn')
}

test('a return keeps its member though answers are lost, and staff take the refund back before they drop it', async ({
  page,
  shop,
  boxes,
}) => {
  await openSale(page)
  // The request for the member gets no answer. The return must still name its member, because the
  // refund is booked with that member's mem_id, which is checked below.
  await shop.next({ todo: 'nqrc_myid', lost: true })
  await bringBack(page)
  await expect.poll(() => boxes.join()).toContain('未能連接服務')
  await page.click('#gocheckout')
  await expect(page.locator('#mem_name')).toHaveText('陳大文')

  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#refused_reason')).toBeVisible()
  // The shop has recorded the order though its answer never came. So the refund may already have
  // been paid out, and that is why dropping the return tells staff to collect 122.40 from the
  // customer.
  expect((await shop.orders()).map(({ fields }) => fields.mem_id)).toEqual(['128'])
  await page.click('.cancel_return_product')
  await expect(page.locator('#cartarea .empty')).toBeVisible()
  expect(boxes.at(-1)).toContain('向顧客收回 $122.40（如已退款，或已用來支付其他商品）')
})

test('an exchange with a discount costs the same when the page is loaded anew', async ({ page, shop }) => {
  await openSale(page)
  await bringBack(page)
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  await scan(page, darjeeling, darjeeling)
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(2)
  await page.click('[data-dialog=newGroup]')
  await typeIn(page, '#discount_p', '50')
  // Two for 110 each at half price, less the 122.40 that were paid for what comes back.
  const total = page.locator('#gocheckout')
  await expect(total).toContainText('-12.40')
  // Member, discount and returned goods must all come back from storage. Without the discount, for
  // instance, the total would no longer be 110 - 122.40 = -12.40.
  await page.reload()
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  await expect(total).toContainText('-12.40')
  await pay(page)
  await expect
    .poll(() => shop.orders())
    .toMatchObject([
      { fields: { return_order_id: '109005', other_fee: '13.6', mem_id: '128', checkoutprice: '-12.40' } },
    ])
})

test('goods that were sold for odd cents come back for what was paid', async ({ page, shop }) => {
  await openSale(page)
  await search(page, '宇治煎茶')
  await pay(page)
  await expect.poll(() => shop.orders()).toHaveLength(1)
  await findOrder(page, '110001')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#return_product_btn')
  await pay(page)
  // The refund must mirror the sale to the cent, 85.00 and -85.00. Matching against an array also
  // fixes its length, so a third order would fail the test.
  await expect
    .poll(() => shop.orders())
    .toMatchObject([
      { fields: { checkoutprice: '85.00' } },
      { fields: { checkoutprice: '-85.00', pay_array: { 現金支付: '-85.0' } } },
    ])
})

test('a return that an older version has left, without its order, takes nothing off what the next customer pays', async ({
  page,
}) => {
  await openSale(page)
  // Builds the stored state by hand: a line with quantity -1 and no open_sale that says which
  // order it came from. Both changes have to be made before the reload, which reads them.
  await page.evaluate(() => {
    const line = { item_name: '阿薩姆紅茶', item_id: '101', stock_id: '11011', itemtype: '0', item_price: 136 }
    localStorage.show_cart_data = JSON.stringify({ 'B-11011': { ...line, item_qty: -1, item_subtotal: -136 } })
    localStorage.removeItem('open_sale')
  })
  await page.reload()
  await scan(page, darjeeling)
  // The full price of the new tea. If the stored line still counted, the total would be 130 - 136
  // = -6.
  await expect(page.locator('#gocheckout')).toContainText('130.00')
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(1)
})

test('what was paid for an exchange goes back first, once its new goods are removed', async ({ page }) => {
  await openSale(page)
  await bringBack(page)
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  await scan(page, darjeeling, darjeeling)
  // 198 for the new ones, less the 122.40 that were paid for what comes back.
  await expect(page.locator('#gocheckout')).toContainText('75.60')
  await page.click('#gocheckout')
  await page.fill('#payamtinput', '30')
  await page.click('#cart_payment_option [datatext=信用卡]')
  await page.click('#cancelcheckout')
  // With the new tea gone, only the return is left at -122.40, but the 30 paid by card is still
  // held. The customer is therefore owed 122.40 + 30 = 152.40, as checked below.
  await page.click('#cartarea .qremove_item')
  await expect(page.locator('#gocheckout')).toContainText('-122.40')
  // The return stays until that money is given back: staff who untick its goods are shown the checkout.
  await page.click('.return_product:visible')
  await page.click('.select_return_product_checkbox')
  await page.click('#return_product_btn')
  await expect(page.locator('#orderproductModal')).toBeHidden()
  await page.click('#cancelcheckout')
  await page.click('#gocheckout')
  await page.click('#cart_payment_option [datatext=現金支付]')
  await expect(page.locator('#to_refund')).toContainText('152.40')
  await expect(page.locator('#paylist_select')).toHaveText('請先全數退回自行收取的款項，再按其 ✕')
  // A tap on the list of payments takes the 30 back out. Until then cash is refused with the hint
  // above. Afterwards it can settle the remaining 122.40, and the order can be submitted.
  await page.click('#setpayment')
  await page.click('#cart_payment_option [datatext=現金支付]')
  await expect(page.locator('#to_refund')).toContainText('122.40')
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
})

test('goods come back where the service has named the warehouse, and staff are still asked for their shop', async ({
  page,
}) => {
  await page.goto('/login.html')
  await page.fill('#email', 'parttime@shop.test')
  await page.fill('#password', 'demo')
  await page.click('#login_btn')
  await page.waitForURL(/index\.html/)
  await scan(page, darjeeling)
  await pay(page)
  await findOrder(page, '110001')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#return_product_btn')
  await expect(page.locator('#gocheckout')).toContainText('-130.00')
  // The return must survive both the reload and the choice of a shop. Choosing one ends the
  // warning in the settings, and the amount stays at -130.00.
  await page.reload()
  await page.click('[data-dialog=settingModal]')
  await expect(page.locator('#account_err')).toBeVisible()
  await page.click('#chgshopnow')
  await page.click('[data-dialog=settingModal]')
  await expect(page.locator('#account_err')).toBeHidden()
  await expect(page.locator('#gocheckout')).toContainText('-130.00')
})
