import type { Page } from '@playwright/test'
import { assam, expect, openSale, pay, type ShopHandle, scan, test } from './shop.ts'

async function sell(page: Page, method: string) {
  await scan(page, assam)
  await expect(page.locator('#cartarea')).toContainText('68.00')
  await pay(page, method)
  await expect(page.locator('#cartarea')).toContainText('未有商品')
}

test('a shift is closed with what the till took, and the difference is explained', async ({ page, shop, boxes }) => {
  await openSale(page)
  await sell(page, '現金支付')
  await sell(page, '信用卡')
  await page.click('[data-navigation-target=reportarea]')
  await page.click('#r_todaylist')
  await expect(page.locator('#report_totalprice')).toHaveText('$ 136.00')

  await page.click('[data-dialog=r_ol_moneyout]')
  await expect(page.locator('#payout_drawer')).toHaveText('前台錢箱 A')
  await page.click('#payout_btn')
  expect(boxes.at(-1)).toBe('請輸入費用支出金額!')
  await page.click('#pay_out_cash')
  await page.click('#pay_out_cash_val')
  for (const key of ['3', '0', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
  const recorded = await shop.holdBack('payout_record')
  await page.click('#payout_btn')
  // Until this entry is saved, staff can't begin another, which the answer would seem to confirm.
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await recorded()
  await expect(page.locator('#report_totalprice')).toHaveText('$ 106.00')

  // The last sale was paid in cash after all.
  await page.click('.groups > li:has-text("信用卡") .edit_offlinepaymtn_info')
  await page.selectOption('#offline_payment_pay_name', '現金支付')
  await page.click('#save_offline_payment_info')
  await expect(page.locator('.groups > li')).toHaveCount(1)

  await page.click('#get_handover')
  await expect(page.locator('#amount_handover')).toHaveText('$ 606.00')
  await page.click('#handover_noncash')
  await expect(page.locator('#handover_noncash_rows')).toBeVisible()
  await expect(page.locator('#handover_cash_rows')).toBeHidden()
  await page.fill('#handover_pay_val', '605.5')
  await expect(page.locator('#handover_balance_text')).toHaveText('$ -0.50')
  await page.click('#handover_btn')
  expect(boxes.at(-1)).toBe('請輸入誤差原因!')
  await page.fill('#handover_balance_reason', '找錯零錢')
  await page.click('#handover_btn')
  await page.waitForURL(/login\.html/)
  expect(boxes.at(-1)).toContain('你是否登出系統嗎')
  const [sent] = await shop.requests('handover')
  expect(sent).toMatchObject({ drawer_id: '31', handover_balance: '-0.5', handover_pay_val: '605.5' })
  expect(JSON.parse(sent!.detail_json_cash!)).toEqual({ 銷售款: '136.00', '支出: 提走現金 Cash taken out': '-30.00' })
})

/** The last drawer chosen is in another shop, and the list of this shop's drawers gets lost. */
async function openWithoutDrawers(page: Page, shop: ShopHandle) {
  await shop.next({ todo: 'get_drawer', lost: true })
  await shop.next({ todo: 'download_tmp', reply: { drawer_id: '42' } })
  await openSale(page)
  await page.click('[data-navigation-target=reportarea]')
}

test('a report is about a drawer of this shop although the list of them was lost at first', async ({ page, shop }) => {
  await openWithoutDrawers(page, shop)
  await page.click('#r_todaylist')
  await expect(page.locator('#report_scope')).toContainText('前台錢箱 A')
  expect((await shop.requests('getreport2')).at(-1)).toMatchObject({ drawer_id: '31' })

  // Staff choose another drawer while the report is open.
  await page.click('[data-dialog=settingModal]')
  await page.selectOption('#drawer_id', '32')
  await page.click('#chgshopnow')
  await page.click('#print_report')
  await expect(page.locator('#report_scope')).toContainText('茶座錢箱 B')
  await expect.poll(async () => (await shop.requests('getreport2_print')).map((one) => one.drawer_id)).toEqual(['32'])
})

test('change is put into a drawer of this shop although the list of them was lost at first', async ({ page, shop }) => {
  await openWithoutDrawers(page, shop)
  await page.keyboard.press('Escape')
  await page.click('[data-dialog=r_ol_moneyout]')
  await expect(page.locator('#payout_drawer')).toHaveText('前台錢箱 A')
  await page.click('#pay_in_cash')
  await page.fill('#pay_in_cash_val', '300')
  await page.click('#payout_btn')
  await expect.poll(async () => (await shop.requests('payout_record')).map((one) => one.drawer_id)).toEqual(['31'])
})

test('an expense that was recorded before the network went is in the report once it is back', async ({
  page,
  context,
  boxes,
}) => {
  await openSale(page)
  await page.click('[data-navigation-target=reportarea]')
  await page.click('#r_todaylist')
  await expect(page.locator('#report_totalprice')).toHaveText('$ 0.00')
  await page.click('[data-dialog=r_ol_moneyout]')
  await page.click('#pay_out_cash')
  await page.fill('#pay_out_cash_val', '30')
  await page.route('**/api/**', async (route) => {
    if (!route.request().postData()?.includes('todo=payout_record&')) return route.continue()
    // The service does it, and its answer never arrives.
    await route.fetch()
    await context.setOffline(true)
    await route.abort()
  })
  await page.click('#payout_btn')
  await expect.poll(() => boxes.join()).toContain('可能已經完成')
  await expect(page.locator('#offline_state')).toBeVisible()
  await context.setOffline(false)
  await expect(page.locator('#report_totalprice')).toHaveText('$ -30.00')
})
