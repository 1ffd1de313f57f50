import type { Page } from '@playwright/test'
import { darjeeling, expect, openSale, press, scan, search, test } from './shop.ts'

test.use({ answersItself: true })

const box = '.modal-overlay'
const ok = `${box} .btn-ok >> nth=-1`

/** Two quick presses, each with its number and the milliseconds at which it begins and ends. */
const twice = [
  [1, 0, 50],
  [2, 150, 200],
] as const

async function clickTwice(page: Page): Promise<void> {
  const { x, y, width, height } = (await page.locator(ok).boundingBox())!
  const browser = await page.context().newCDPSession(page)
  const now = Date.now()
  const send = (type: 'mousePressed' | 'mouseReleased', clickCount: number, after: number) =>
    browser.send('Input.dispatchMouseEvent', {
      ...{ type, clickCount, button: 'left', x: x + width / 2, y: y + height / 2 },
      timestamp: (now + after) / 1000,
    })
  await Promise.all(
    twice.flatMap(([time, down, up]) => [send('mousePressed', time, down), send('mouseReleased', time, up)]),
  )
}

async function enterTwice(page: Page): Promise<void> {
  // Nobody answers a question that has only just opened.
  await page.waitForTimeout(400)
  const browser = await page.context().newCDPSession(page)
  const now = Date.now()
  const send = (type: 'keyDown' | 'keyUp', after: number) =>
    browser.send('Input.dispatchKeyEvent', { type, key: 'Enter', code: 'Enter', timestamp: (now + after) / 1000 })
  await Promise.all(twice.flatMap(([, down, up]) => [send('keyDown', down), send('keyUp', up)]))
}

test('a double click or a double Enter answers one question, and sells nothing that lies below', async ({
  page,
  shop,
}) => {
  await openSale(page)
  // Products fill the screen, so a second click could hit one.
  await search(page, '茶')
  await page.locator('.addtoclass').first().click()
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator(box)).toContainText('您確認落單嗎')
  for (const answer of [clickTwice, enterTwice]) {
    await shop.next({ todo: 'get_wholesale_price', status: 400 })
    await scan(page, darjeeling)
    await expect(page.locator(box)).toHaveCount(2)
    await answer(page)
    await expect(page.locator(box)).toHaveText([/您確認落單嗎/])
  }
  await press(page, 'Escape')
  await page.click('#checkout [data-navigation-target]')
  await page.click('#cleancart')
  await clickTwice(page)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(0)
  // A product that the second click had sold would appear within this time.
  await page.waitForTimeout(300)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(0)
  expect(await shop.orders()).toEqual([])
})

/** Taps "OK" and presses Enter in the moment in which the next question opens. */
const answerAtOnce = (page: Page) =>
  page.evaluate(() => {
    const answer = () => {
      const ok = document.querySelector<HTMLElement>('.modal-overlay .btn-ok')
      if (!ok) return
      opened.disconnect()
      const own = { bubbles: true, cancelable: true, composed: true }
      ok.dispatchEvent(new PointerEvent('click', { ...own, detail: 1, pointerType: 'touch' }))
      for (const type of ['keydown', 'keyup']) ok.dispatchEvent(new KeyboardEvent(type, { ...own, key: 'Enter' }))
    }
    const opened = new MutationObserver(answer)
    opened.observe(document.body, { childList: true })
  })

test('what is tapped or pressed as a question opens meant what lay there before', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, darjeeling)
  await expect(page.locator('#grandtotal')).toContainText('130.00')
  await shop.next({ todo: 'get_wholesale_price', status: 400 })
  await answerAtOnce(page)
  await scan(page, darjeeling)
  await expect(page.locator(box)).toHaveCount(1)
  // If the early tap or Enter counted, the question would close within this time.
  await page.waitForTimeout(400)
  await page.click(ok)
  await expect(page.locator(box)).toHaveCount(0)

  // Staff know this question, so their Enter counts after only 200 ms.
  await answerAtOnce(page)
  await page.click('#cleancart')
  await page.waitForTimeout(200)
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
  await page.keyboard.press('Enter')
  await expect(page.locator('#cartarea .cartitem')).toHaveCount(0)
})
