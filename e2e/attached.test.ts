/*
 * Plays sales against simulated receipt printers, in a page started as an iOS or Android app and
 * on two trial pages. A second page, the paper, shows what printers, cash drawer and display put
 * out, and its select boxes set a fault such as no paper. A test sets the fault, sells something
 * and compares the till's messages with the articles on the paper. The empty option ends a fault,
 * and articles of earlier sales stay, so counts add up within a test.
 */
import type { Page } from '@playwright/test'
import { assam, expect, openPaper, pay, scan as read, signIn, test, typeIn } from './shop.ts'

/**
 * The code goes in through the paper page and the product must arrive in the till's cart. Waiting
 * for the line keeps a payment that follows from starting on an empty cart.
 */
async function scan(page: Page, paper: Page) {
  await typeIn(paper, '#scan', assam)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
}

test("iOS: the app's Star printer is chosen, reads a code, prints the sale and opens the drawer", async ({ page }) => {
  const paper = await openPaper(page)
  await signIn(page, undefined, '?platform=ios')
  await page.click('#mpop')
  await expect(page.locator('#printer_health')).toHaveText('尚未選擇收據打印機')
  await page.click('text=mPOP [BT:mPOP]')
  await expect(page.locator('#printerPaper')).toHaveText('✅ 紙正常')
  await expect(page.locator('#mpop')).toHaveClass(/success_badge/)
  await page.click('#printers [data-close]')

  await scan(page, paper)
  await expect(paper.locator('[data-device=display]').first()).toContainText('MOP 68.00')
  // The device's small display shows a drink's price while staff still choose its options.
  await typeIn(page, '#search_input', '手沖熱茶')
  await expect(paper.locator('[data-device=display]').first()).toContainText('MOP 32.00')
  await page.keyboard.press('Escape')

  await pay(page)
  // A locator is looked up anew at each check, so this one also finds receipts printed later.
  const receipt = paper.locator('article[data-device=star]')
  await expect(receipt.filter({ hasText: '阿薩姆' })).toHaveCount(1)
  await expect(receipt.filter({ hasText: '錢箱打開' })).toHaveCount(1)

  await paper.getByLabel('App 的 Star 打印機').selectOption('busy')
  // The wait begins before the sale, since an error logged before anybody listens would be missed.
  const refused = page.waitForEvent('console', (line) => line.text().includes('printRawStarprnt() 出錯'))
  await scan(page, paper)
  await pay(page)
  await refused
  await paper.getByLabel('App 的 Star 打印機').selectOption('')
  // Nobody pressed a button to print again. Once the printer is free, the second sale opens the
  // drawer too, and no receipt is left over.
  await expect(receipt.filter({ hasText: '錢箱打開' })).toHaveCount(2)
  await expect(page.locator('#unprinted')).toBeHidden()

  await paper.getByLabel('App 的 Star 打印機').selectOption('no-paper')
  await scan(page, paper)
  await pay(page)
  await expect(page.locator('#unprinted')).toContainText('Star 打印機沒紙')
  // The count goes from 2 to 3, so the drawer opens for the money even though the receipt can't be
  // printed.
  await expect(receipt.filter({ hasText: '錢箱打開' })).toHaveCount(3)
})

test('iOS: staff are told at once that a printer is gone, and the receipt waits for the next one', async ({ page }) => {
  const paper = await openPaper(page)
  await signIn(page, undefined, '?platform=ios')
  await page.click('#mpop')
  await page.click('text=mPOP [BT:mPOP]')
  await expect(page.locator('#usempop')).toHaveValue('1')

  await paper.getByLabel('App 的 Star 打印機').selectOption('offline')
  await page.click('#find_star')
  await expect(page.locator('.simple-toast')).toContainText('打印機已離線，請重新連接')
  await expect(page.locator('#usempop')).toHaveValue('0')
  // This check doesn't retry, so the stored port must be gone by the time the field shows 0.
  expect(await page.evaluate(() => 'btport' in localStorage)).toBe(false)
  await page.click('#printers [data-close]')

  await scan(page, paper)
  await pay(page)
  await expect(page.locator('#unprinted')).toBeVisible()
  // The printer is back before the search, which could not offer it otherwise. The receipt has to
  // outlast the whole new choice of a printer.
  await paper.getByLabel('App 的 Star 打印機').selectOption('')
  await page.click('#unprinted [data-dialog]')
  await page.click('#find_star')
  await page.click('text=mPOP [BT:mPOP]')
  await expect(page.locator('#usempop')).toHaveValue('1')
  await page.click('#printers [data-close]')
  await page.click('#print_again')
  // Given as a list, the text may be in any one of several articles. A plain string would fail if
  // the drawer had an article of its own.
  await expect(paper.locator('article[data-device=star]')).toContainText(['阿薩姆'])
  await expect(page.locator('#unprinted')).toBeHidden()
})

test('Android: a Sunmi terminal reads a code and prints on its own printer', async ({ page }) => {
  const paper = await openPaper(page)
  await signIn(page, undefined, '?platform=android')
  // Nothing was chosen here, unlike on iOS: the terminal's own printer is ready after signing in.
  await expect(page.locator('#mpop')).toHaveClass(/success_badge/)
  await scan(page, paper)

  await pay(page)
  await expect(page.locator('#sunmi_print_hint')).toContainText('所有收據已列印完成')
  await expect(paper.locator('article[data-device=sunmi]')).toContainText('阿薩姆')

  await paper.getByLabel('商米內置打印機').selectOption('no-paper')
  await scan(page, paper)
  await pay(page)
  await expect(page.locator('#unprinted')).toContainText(/Out of paper|缺紙/)
  await paper.getByLabel('商米內置打印機').selectOption('')
  await page.click('#print_again')
  // One article is from the first sale and one from printing again. The attempt without paper left
  // none.
  await expect(paper.locator('article[data-device=sunmi]')).toHaveCount(2)
  await page.click('#mpop')
  await expect(page.locator('#printer_health')).toContainText('商米打印機已就緒')
})

test('the trial page of the Star printer prints one page after another, a failed one included', async ({ page }) => {
  const paper = await openPaper(page)
  await page.goto('/starprnt.html?platform=ios')
  await page.click('#btnPrint')
  await expect(page.locator('#log')).toContainText('請先搜尋打印機')
  await page.click('#btnDiscover')
  await expect(page.locator('#log')).toContainText('使用 printer：BT:mPOP')

  await paper.getByLabel('App 的 Star 打印機').selectOption('third')
  // The four clicks run in one go inside the page, so the later ones find the first print still
  // under way and have to queue.
  await page.evaluate(() => {
    for (let press = 1; press <= 4; press++) document.getElementById('btnPrint')!.click()
  })
  await expect(page.locator('#log')).toContainText('所有列印已完成')
  const log = await page.locator('#log').textContent()
  // The digits are the queue's length after each step. The first press queues 1 and starts at
  // once, leaving 0; three more make 1, 2, 3; then 2, 1, 0 remain as the pages are taken, the
  // failed one included.
  expect(log!.match(/(?<=排隊：|剩餘：)\d/g)!.join('')).toBe('10123210')
  expect(log).toContain('❌ printTest() 出錯：Printer error')
  await expect(paper.locator('article[data-device=star]')).toHaveCount(3)
})

test('the trial page of a Sunmi terminal writes everything it does on paper', async ({ page }) => {
  const paper = await openPaper(page)
  await page.goto('/sumi.html?platform=android')
  await expect(paper.locator('article[data-device=sunmi]').filter({ hasText: 'SunmiPrinter 插件已就緒' })).toHaveCount(
    1,
  )
  await page.click('#btnTestPrint')
  await expect(paper.locator('article[data-device=sunmi] .inverse')).toHaveText('EXAMPLE')
  await page.click('#btnNfc')
  // The s flag lets the dot match line breaks, as the two parts may be on different lines of the
  // log.
  await expect(page.locator('#log')).toContainText(/有回應：{"decId":"\d+".*hexId: \w{8}/s)
  // This is the scan of shop.ts, which types into the page itself. The function above goes through
  // the paper page and expects a cart.
  await read(page, '{"token":"ctoken128"}')
  await expect(page.locator('#log')).toContainText('USB Scanner (Enter): {"token":"ctoken128"}')
})
