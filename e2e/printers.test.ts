/*
 * Checks the way from choosing a printer to what comes out of it. The page from `openPaper` shows
 * the output as articles, sorted by device, and also sets the faults of the simulated printers.
 * Most choices are made on the screen; some tests write them to `localStorage` before the page
 * starts. Sales go through `sell`, so the paper is examined only after the cart has emptied.
 */
import type { Page } from '@playwright/test'
import { assam, expect, noticed, openPaper, openSale, pay, scan, signIn, test } from './shop.ts'

test('a printer on the network is tried out at once, and says when it cannot print', async ({ page, server }) => {
  const paper = await openPaper(page)
  await signIn(page)
  await page.click('#starprnt')
  await expect(page.locator('#printer_health')).toHaveText('尚未選擇收據打印機')

  await page.getByLabel('WebPrint(IP)').check()
  await page.fill('#staripadds', 'https://evil.test/x')
  await page.click('#connect_star')
  await expect.poll(() => noticed(page)).toContain('error')
  // The refused address has left the dialog open, so the field can be filled in again.
  await page.fill('#staripadds', new URL(server).host)
  await page.click('#connect_star')
  await expect(page.locator('#printers')).toBeHidden()
  await expect(page.locator('#starprnt')).toHaveClass(/success_badge/)
  // Connecting prints a trial page, which proves more than an answer from the printer would.
  await expect(paper.locator('article')).toContainText('恭喜！已成功連接打印機！')

  await paper.getByLabel('網絡 Star 打印機').selectOption('offline')
  // The fault is set first, so the till has to notice it by itself while it starts.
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
  // Cleared only after the reload: the till must find the print manager again without staff
  // choosing anything anew.
  await paper.getByLabel('打印管理程式').selectOption('')
  await expect(page.locator('#starprnt')).toHaveClass(/success_badge/)
  await page.click('#starprnt')
  await expect(page.getByLabel('LocalPrint(USB Xprinter)')).toBeChecked()
  await expect(page.locator('#installedPrinterName')).toHaveValue('XP-80C')
  await expect(page.locator('#installedPrinterName1')).toHaveValue('QL-800 標籤')
})

async function sell(page: Page, ...codes: string[]): Promise<void> {
  await scan(page, ...codes)
  // Waits for the goods before paying, and afterwards for the empty cart. Several codes have to
  // end up in a single cart line.
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
  await pay(page)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(0)
}

test('a sale prints its copies on a USB printer, and staff can print again what it lost without an error', async ({
  page,
}) => {
  await page.addInitScript(() => localStorage.setItem('select_printer', '1'))
  const paper = await openPaper(page)
  const receipts = paper.locator('article[data-device=usb]')
  await openSale(page)
  await page.click('[data-dialog=settingModal]')
  await page.click('[data-tab=setting-print]')
  await page.selectOption('#receipt_qty', '3')
  await page.fill('#receipt_title0', '顧客存根')
  await page.click('#settingModal [data-close]')

  await paper.getByLabel('USB 收據打印機').selectOption('third')
  await sell(page, assam)
  // Three copies were asked for and the printer loses the third without reporting it, so two are
  // on the paper.
  await expect(receipts).toHaveCount(2)
  await page.click('#starprnt')
  await page.click('#print_last')
  // The whole set is printed again, not just the lost copy: 2 + 3 = 5.
  await expect(receipts).toHaveCount(5)
  await expect(receipts.first()).toContainText(/內部使用.*雨前茶莊.*110001.*總計 Total +\$68\.00/s)
  // New paper goes on top, so the last article is the first copy of the sale, which bears the
  // title entered above.
  await expect(receipts.last()).toContainText(/顧客存根.*110001/s)
})

test('a receipt that did not come out is still missing after a tap on the logo', async ({ page, server }) => {
  await page.addInitScript((host) => localStorage.setItem('staripadd', host), new URL(server).host)
  const paper = await openPaper(page)
  await openSale(page)
  await paper.getByLabel('網絡 Star 打印機').selectOption('no-paper')
  await sell(page, assam)
  await expect(page.locator('#unprinted')).toBeVisible()
  // The logo leads through the sign-in page and back, so the notice has to outlive two page loads.
  await page.click('#reloadpage')
  await page.waitForURL(/login\.html/)
  await page.waitForURL(/index\.html/)
  await expect(page.locator('#unprinted')).toContainText('打印失敗')
  await paper.getByLabel('網絡 Star 打印機').selectOption('')
  await page.click('#print_again')
  // A list of one text demands exactly one article: the receipt comes out once.
  await expect(paper.locator('article[data-device=network]')).toContainText(['110001'])
  await expect(page.locator('#unprinted')).toBeHidden()
})

test('in eco mode a sale opens the drawer and prints nothing', async ({ page, server }) => {
  await page.addInitScript((host) => localStorage.setItem('staripadd', host), new URL(server).host)
  const paper = await openPaper(page)
  await openSale(page)
  await page.click('[data-dialog=settingModal]')
  await page.click('[data-tab=setting-print]')
  await page.click('#set_eco')
  await page.click('#settingModal [data-close]')
  await sell(page, assam)
  // The drawer's line must be the only paragraph; a receipt would add others.
  await expect(paper.locator('article[data-device=network] p')).toHaveText(['錢箱打開'])
})

test('labels of a product come out of the label printer', async ({ page }) => {
  await page.addInitScript(() => localStorage.setItem('installedPrinterName1', 'QL-800 標籤'))
  const paper = await openPaper(page)
  await openSale(page)
  await scan(page, assam)
  // One label, as the till proposes, and then two.
  for (const typed of ['', '2']) {
    await page.click('.print_label:visible')
    // Typing nothing keeps the proposed 1. The `2` has to replace it, as appending would ask for
    // 12 labels.
    await page.keyboard.type(typed)
    await page.click('#print_label_btn')
    await expect(page.locator('#print_label-modal')).toBeHidden()
  }
  const printed = async () => (await paper.locator('article[data-device=label]').allTextContents()).join()
  // `[^$]*` allows no further price, so there are exactly 1 + 2 = 3 labels. The texts are read at
  // once without waiting, hence the poll.
  await expect.poll(printed).toMatch(/^([^$]*阿薩姆紅茶[^$]*\$68\.00){3}[^$]*$/)
})
