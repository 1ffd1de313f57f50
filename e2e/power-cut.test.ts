/*
 * Checks what the till recovers when `localStorage` falls back to an older state while the journal
 * in IndexedDB stays up to date. A test keeps a copy of `localStorage`, goes on selling, and
 * passes the copy to `cutPower`, which puts it back and opens the sales screen again. What then
 * appears beyond the copy has come from the journal or the shop.
 */
import type { Page } from '@playwright/test'
import { assam, darjeeling, expect, noticed, openSale, pay, scan, test } from './shop.ts'

/**
 * The spread makes a plain object, which can leave the page and be passed back later.
 */
const kept = (page: Page) => page.evaluate(() => ({ ...localStorage }))

/** Whether the till has finished writing down how the money stands. */
const isWritten = (page: Page) =>
  page.evaluate(async () => {
    const finished = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((done) => {
        request.onsuccess = () => done(request.result)
      })
    const { store_id } = localStorage
    const database = await finished(indexedDB.open('journal.db'))
    const last = await finished(database.transaction('journal').objectStore('journal').get(store_id))
    database.close()
    // The newest entry carries the same number as `localStorage`. If both are missing, `undefined`
    // is compared with `NaN`, which counts as not written.
    return last?.number === Number(localStorage[`journal_${store_id}`])
  })

/** Cuts the power. The disk has `localStorage` only as it was `before`. */
async function cutPower(page: Page, before: Record<string, string>): Promise<void> {
  const sales = page.url()
  // Gives the page time to begin its last write. Otherwise two older numbers that agree could be
  // taken for the end.
  await page.waitForTimeout(100)
  // Reading fails while the journal doesn't exist yet; that counts as not written, and the poll
  // tries again.
  await expect.poll(() => isWritten(page).catch(() => false)).toBe(true)
  // Drop what the page writes when it is left: a power cut gives it no time.
  await page.goto('/paper.html')
  await page.evaluate((before) => {
    localStorage.clear()
    Object.assign(localStorage, before)
  }, before)
  await page.goto(sales)
}

test('an order that got no answer before a power cut is sent again, and exists once', async ({ page, shop, boxes }) => {
  await openSale(page)
  const before = await kept(page)
  await scan(page, assam)
  // The order reaches the shop and only the answer is lost, so sending it again must not make a
  // second one.
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await expect.poll(() => boxes.at(-1)).toContain('沒有回應')
  await cutPower(page, before)
  // The copy was taken before the scan, so this line can't come from `localStorage`.
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(1)
  await page.click('#gocheckout')
  // No payment is chosen again: it has to come back together with the goods.
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => noticed(page)).toMatch(/success.*落單/)
  expect(await shop.orders()).toHaveLength(1)

  const paid = await kept(page)
  await scan(page, assam)
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(1)
  const scanned = await kept(page)
  await pay(page)
  await expect.poll(() => shop.orders()).toHaveLength(2)
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(0)
  // Neither the state before the scan nor the one with goods in the cart may revive a sale that is
  // finished.
  for (const before of [paid, scanned]) {
    await cutPower(page, before)
    await expect(page.locator('#cartarea [data-line]')).toHaveCount(0)
  }
})

test('goods that the customer has given back stay away after a power cut, and so does their cash; the others are scanned again', async ({
  page,
  shop,
  boxes,
}) => {
  await openSale(page)
  await scan(page, assam)
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await expect.poll(() => boxes.at(-1)).toContain('沒有回應')
  await scan(page, darjeeling)
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(2)
  const before = await kept(page)
  await page.click('#cartarea .qremove_item >> nth=0')
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(1)
  await cutPower(page, before)
  // The copy still holds two lines and one piece was left in the cart, yet both are gone: the
  // piece not given back has to be scanned again.
  await expect(page.locator('#cartarea [data-line]')).toHaveCount(0)
})

test('money that the terminal took just before a power cut still pays for its sale', async ({ page, shop }) => {
  await openSale(page, '?terminal=simulated')
  const before = await kept(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_sale')
  await shop.hold('card')
  await expect(page.locator('#macaupass_ecr_payModal .macaupass_result')).toContainText('卡內餘額')
  await cutPower(page, before)
  await page.click('#gocheckout')
  await expect(page.locator('.use_macaupass_ecr_list')).toContainText('68')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toMatchObject([{ fields: { pay_array: { 澳門通支付平台: '68' } } }])
})

test('cash that was only chosen before the terminal took the money counts for nothing after a power cut', async ({
  page,
  shop,
}) => {
  await openSale(page, '?terminal=simulated')
  const before = await kept(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  // Never let through: the power fails after the terminal took the money but before the till hears
  // back about its request.
  await shop.holdBack('use_macaupass_ecr')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_sale')
  await shop.hold('card')
  await expect.poll(() => shop.requests('use_macaupass_ecr')).toHaveLength(1)
  await cutPower(page, before)
  await page.click('#complete_charge')
  await page.click('#gocheckout')
  await expect(page.locator('.use_macaupass_ecr_list')).toContainText('68')
  // The text is compared as a whole, so any cash beside the 68.00 would fail here.
  await expect(page.locator('#setpayment')).toHaveText('澳門通支付平台 $ 68.00')
})
