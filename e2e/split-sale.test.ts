import type { Page } from '@playwright/test'
import { assam, darjeeling, expect, openSale, puerh, type ShopHandle, scan, test, typeIn } from './shop.ts'

const lines = (page: Page) => page.locator('#cartarea .cartitem')

const takeOff = (field: string, value: string) => async (page: Page) => {
  await page.click('[data-dialog=newGroup]')
  await page.click(field === '#discount_c' ? '#count_c' : '#count_p')
  await typeIn(page, field, value)
}

async function giveBirthdayCoupon(page: Page) {
  await page.click('[data-dialog=newGroup]')
  await page.click('#count_coupon')
  await scan(page, '{"code":"GOLD50","token":"ctoken128"}')
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
}

async function payPartByCredit(page: Page) {
  await page.click('#gocheckout')
  await page.click('#call_voucher_pay')
  await page.click('#amount')
  for (const key of ['back', 'back', 'back', '9', '9', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
  await scan(page, 'ctoken128')
  await page.click('#search_inv_id')
  await page.click('.result [data-close]:visible')
}

const sum = (amounts: unknown[]) => amounts.reduce<number>((all, one) => all + Math.round(Number(one) * 100), 0) / 100
const each = (list: unknown, field: string) =>
  Object.values((list ?? {}) as Record<string, Record<string, unknown>>).map((one) => one[field])

/** What customers paid, what the goods cost, and what was taken off. */
async function books(shop: ShopHandle) {
  const orders = (await shop.orders()).map(({ fields }) => fields)
  const sales = new Map(orders.map(({ setrand, checkoutprice }) => [setrand, checkoutprice]))
  return {
    paid: sum([...sales.values()]),
    goods: sum(orders.flatMap(({ cart_list }) => each(cart_list, 'item_subtotal'))),
    off: sum(
      orders.flatMap(({ discount_info_array, coupon_discount_info_array }) => [
        ...each(discount_info_array, 'discount_amount'),
        ...each(coupon_discount_info_array, 'coupon_discount_amount'),
      ]),
    ),
  }
}

/** Pays for the shop's own goods and a consignor's. Only one of the two orders is accepted. */
async function sellInPart(page: Page, shop: ShopHandle, missing: 'own' | 'consigned', answer: object) {
  if (!(await page.isVisible('#checkout'))) await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  // The shop's own order is sent first, and is accepted.
  if (missing === 'consigned') await shop.next({ todo: 'checkout_pos_v4' })
  await shop.next({ todo: 'checkout_pos_v4', ...answer })
  await page.click('#gogocheckoutbtn')
  await expect(lines(page)).toHaveCount(1)
}

async function sellOffline(page: Page) {
  await page.click('[data-dialog=settingModal]')
  await page.selectOption('#offline_mode', '1')
  await page.click('#settingModal [data-close]')
}

async function upload(page: Page) {
  await page.click('#sell_online')
  await page.click('#upload_waiting')
}

for (const [what, give, missing, then, refund, next] of [
  ['$45 off', takeOff('#discount_c', '45'), 'own', 'at once', 55.7, 130],
  ['$45 off', takeOff('#discount_c', '45'), 'consigned', 'after a reload', 147.3, 130],
  ['10 % off', takeOff('#discount_p', '10'), 'own', 'after a reload', 61.2, 130],
  ['10 % off', takeOff('#discount_p', '10'), 'consigned', 'without a network', 162, 130],
  // The coupon brings its member, whose level makes the next product cheaper.
  ['a birthday coupon', giveBirthdayCoupon, 'own', 'without a network', 48.5, 99],
  ['a birthday coupon', giveBirthdayCoupon, 'consigned', 'at once', 142.7, 99],
  ['payment in part by credit', payPartByCredit, 'own', 'at once', 68, 130],
] as const)
  test(`${what} goes back with ${missing} goods that are refused, and not to what replaces them ${then}`, async ({
    page,
    shop,
    boxes,
  }) => {
    const isOffline = then === 'without a network'
    await openSale(page)
    await scan(page, assam, puerh)
    await expect(lines(page)).toHaveCount(2)
    await give(page)
    await sellInPart(page, shop, missing, { reply: { status: 400, msg: '未開倉' } })
    await expect.poll(() => boxes.join()).toContain('未開倉')
    const { paid } = await books(shop)

    if (then === 'after a reload') await page.reload()
    else await page.click('#cancelcheckout')
    if (isOffline) await sellOffline(page)
    await scan(page, darjeeling)
    await expect(lines(page)).toHaveCount(2)
    await lines(page).first().click()
    await page.click('.qremove_item:visible')
    await expect(lines(page)).toHaveCount(1)
    expect(boxes.join()).toContain(`退款 $${refund.toFixed(2)} 給顧客`)
    expect(boxes.join().includes('折扣便不正確')).toBe(give !== payPartByCredit)
    await page.click('#gocheckout')
    await page.click('[datatext=現金支付]')
    await page.click(isOffline ? '#gogocheckoutbtn_offline' : '#gogocheckoutbtn')
    await expect(lines(page)).toHaveCount(0)
    if (isOffline) await upload(page)
    await expect.poll(() => shop.orders()).toHaveLength(2)
    expect(sum([(await books(shop)).paid, -paid])).toBe(next)
  })

for (const [fate, answer, isAsked] of [
  ['was refused', { reply: { status: 400, msg: '未開倉' } }, false],
  ['got no answer', { lost: true }, true],
] as const)
  test(`an order that ${fate} is uploaded as it was paid, and staff are told to look for it only if it may exist`, async ({
    page,
    shop,
    boxes,
  }) => {
    await openSale(page)
    await scan(page, assam, puerh)
    await expect(lines(page)).toHaveCount(2)
    await takeOff('#discount_p', '10')(page)
    await sellInPart(page, shop, 'own', answer)
    await page.click('#cancelcheckout')
    await sellOffline(page)
    await page.click('#gocheckout')
    await page.click('#gogocheckoutbtn_offline')
    await expect(lines(page)).toHaveCount(0)
    await upload(page)
    await expect(page.locator('#get_orderdetail_offline')).toHaveAttribute('data-count', '')
    expect(boxes.join().includes('可能已經成立')).toBe(isAsked)
    expect(await books(shop)).toEqual({ paid: 223.2, goods: 248, off: 24.8 })
  })
