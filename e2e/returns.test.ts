import { darjeeling, expect, findOrder, openSale, pay, scan, test, typeIn } from './shop.ts'

test('a return whose answers stay away is still its member’s, and its refund comes back before it is dropped', async ({
  page,
  shop,
  boxes,
}) => {
  await openSale(page)
  await findOrder(page, '109005')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#other_fee_use')
  await shop.next({ todo: 'nqrc_myid', lost: true })
  await page.click('#return_product_btn')
  await expect.poll(() => boxes.join()).toContain('未能連接服務')
  await page.click('#gocheckout')
  await expect(page.locator('#mem_name')).toHaveText('陳大文')

  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#refused_reason')).toBeVisible()
  expect((await shop.orders()).map(({ fields }) => fields.mem_id)).toEqual(['128'])
  await page.click('.cancel_return_product')
  await expect(page.locator('#cartarea .empty')).toBeVisible()
  expect(boxes.at(-1)).toContain('向顧客收回 $122.40')
})

test('an exchange with a discount costs the same when the page is loaded anew', async ({ page, shop }) => {
  await openSale(page)
  await findOrder(page, '109005')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#other_fee_use')
  await page.click('#return_product_btn')
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  await scan(page, darjeeling, darjeeling)
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(2)
  await page.click('[data-dialog=newGroup]')
  await typeIn(page, '#discount_p', '50')
  // Two for 110 each at half price, less the 122.40 that were paid for what comes back.
  const total = page.locator('#gocheckout')
  await expect(total).toContainText('-12.40')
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
