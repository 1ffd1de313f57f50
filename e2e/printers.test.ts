import type { Page } from '@playwright/test'
import { expect, signIn, test } from './shop.ts'

/** The page beside the sales screen that shows what came out, the newest first. */
async function openPaper(page: Page): Promise<Page> {
  const paper = await page.context().newPage()
  await paper.goto('/paper.html')
  return paper
}

test('a printer on the network is tried out at once, and says when it cannot print', async ({ page, server }) => {
  const paper = await openPaper(page)
  await signIn(page)
  await page.click('#starprnt')
  await expect(page.locator('#printer_health')).toHaveText('尚未選擇收據打印機')

  await page.getByLabel('WebPrint(IP)').check()
  await page.fill('#staripadds', 'https://evil.test/x')
  await page.click('#connect_star')
  await expect(page.locator('.toast.error')).toBeVisible()
  await page.fill('#staripadds', new URL(server).host)
  await page.click('#connect_star')
  await expect(page.locator('#printer_health')).toHaveText('網絡打印機已就緒')
  await expect(paper.locator('article')).toContainText('恭喜！已成功連接打印機！')

  await paper.getByLabel('網絡 Star 打印機').selectOption('offline')
  await page.reload()
  await expect(page.locator('#starprnt')).toHaveClass(/warning_badge/)
  await page.click('#starprnt')
  await expect(page.locator('#printer_health')).toContainText('離線')
})

test('the printers of the computer are chosen apart for receipts and labels, and stay chosen', async ({ page }) => {
  const paper = await openPaper(page)
  await signIn(page)
  await page.click('#starprnt')
  await page.getByLabel('LocalPrint(USB Xprinter)').check()
  await page.selectOption('#installedPrinterName1', 'QL-800 標籤')
  await expect(page.locator('#printer_health')).toHaveText('XP-80C 已就緒')

  await paper.getByLabel('打印管理程式').selectOption('blocked')
  await expect(page.locator('#printer_health')).toHaveText('JSPM has blocked this website!')
  await page.reload()
  await paper.getByLabel('打印管理程式').selectOption('')
  await expect(page.locator('#starprnt')).toHaveClass(/success_badge/)
  await page.click('#starprnt')
  await expect(page.getByLabel('LocalPrint(USB Xprinter)')).toBeChecked()
  await expect(page.locator('#installedPrinterName')).toHaveValue('XP-80C')
  await expect(page.locator('#installedPrinterName1')).toHaveValue('QL-800 標籤')
})
