import type { Page } from '@playwright/test'
import { assam, expect, findOrder, openSale, pay, puerh, scan, search, test, typeAtOnce } from './shop.ts'

test.use({ hasTouch: true, isMobile: true })

type Place = [x: number, y: number]

/** Where a finger touches an element: in its middle. */
async function place(page: Page, selector: string): Promise<Place> {
  const { x, y, width, height } = (await page.locator(selector).boundingBox())!
  return [x + width / 2, y + height / 2]
}

type Move = ['Start' | 'Move' | 'End', ...fingers: { x: number; y: number; id?: number }[]]

/** Moves fingers, each 50 ms after the one before, however busy this machine is. */
async function touch(page: Page, since: number, ...moves: Move[]): Promise<void> {
  const screen = await page.context().newCDPSession(page)
  for (const [at, [move, ...touchPoints]] of moves.entries()) {
    const timestamp = (since + at * 50) / 1000
    await screen.send('Input.dispatchTouchEvent', { type: `touch${move}`, touchPoints, timestamp })
  }
  await screen.detach()
}

/** Taps places so fast that nobody could have noticed what has just changed there. */
const tapAtOnce = (page: Page, since: number, ...places: Place[]): Promise<void> =>
  touch(page, since, ...places.flatMap(([x, y]): Move[] => [['Start', { x, y }], ['End']]))

const inCart = (page: Page) => page.locator('#cartarea .cartitem')

test('a second tap hits nothing that has appeared there since the first', async ({ page }) => {
  await openSale(page)
  // Products fill the screen, so a second tap could hit one.
  await search(page, '茶')
  await page.tap('.super_option_modal')
  await page.tap('.super_option_list_btn >> text=阿薩姆')
  await page.tap('.super_option_list_btn >> text=半糖')
  const add = await place(page, '#super_option_add')
  await tapAtOnce(page, Date.now(), add, add)
  await expect(page.locator('#superoptionModal')).toBeHidden()
  await expect(inCart(page)).toHaveCount(1)

  for (const lines of [2, 3]) {
    await page.locator('.addtoclass').nth(lines).tap()
    await expect(inCart(page)).toHaveCount(lines)
  }
  const remove = await place(page, '#cartarea .cartitem >> nth=0 >> .qremove_item')
  await tapAtOnce(page, Date.now(), remove, remove)
  await expect(inCart(page)).toHaveCount(2)
})

test('both hands tap at once, and none of it is lost', async ({ page }) => {
  await openSale(page)
  await search(page, '紅茶')
  await expect(page.locator('.addtoclass').nth(2)).toBeVisible()
  const places = await Promise.all([0, 1].map((at) => place(page, `.addtoclass >> nth=${at}`)))
  const [left, right] = places.map(([x, y], id) => ({ x, y, id }))
  await touch(page, Date.now(), ['Start', left!], ['Start', left!, right!], ['End', right!], ['End'])
  await expect(inCart(page)).toHaveCount(2)

  // Nothing is sold by fingers that scroll.
  await touch(page, Date.now(), ['Start', left!, right!], ['Move', { ...left!, y: left!.y + 40 }, right!], ['End'])
  await page.tap('#gocheckout')
  await expect(page.locator('#checkoutprice')).toHaveText('116.00')
})

test('the keypad stays in reach when the device is turned', async ({ page }) => {
  await openSale(page, '?platform=android')
  await search(page, '紅茶')
  await page.locator('.addtoclass').first().tap()
  await page.tap('#gocheckout')
  await page.tap('#payamtinput')
  await page.tap('#keypad [data-key="2"]')
  await page.setViewportSize({ width: 390, height: 844 })
  await expect(page.locator('#keypad')).toBeInViewport({ ratio: 1 })
  for (const key of ['0', '.', '5', 'accept']) {
    await page.touchscreen.tap(...(await place(page, `#keypad [data-key="${key}"]`)))
  }
  await expect(page.locator('#payamtinput')).toHaveValue('20.5')
})

test('on a phone held sideways, staff see what they type on the keypad', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 })
  await openSale(page, '?platform=android')
  await page.tap('#order_history_btn')
  await page.tap('#searchorderinfo')
  await page.tap('#keypad [data-key="6"]')
  // The keypad doesn't cover the field.
  await page.tap('#searchorderinfo')
  // The keypad still fits when the browser's own bars take more room.
  await page.setViewportSize({ width: 844, height: 320 })
  await page.tap('#keypad [data-key="2"]')
  await expect(page.locator('#keypad')).toHaveAttribute('data-text', '62')
})

test('what the customer hands over is typed while the price is on its way', async ({ page, shop }) => {
  await openSale(page)
  await search(page, '紅茶')
  await page.locator('.addtoclass').nth(0).tap()
  await expect(page.locator('#grandtotal')).toContainText('68.00')
  const price = await shop.holdBack('get_wholesale_price')
  await page.locator('.addtoclass').nth(1).tap()
  await page.tap('#gocheckout')
  await page.tap('#payamtinput')
  await page.keyboard.type('20')
  await price()
  await expect(page.locator('#checkoutprice')).toHaveText('116.00')
  await expect(page.locator('.settling')).toHaveCount(0)
  await page.keyboard.type('0')
  await page.tap('[datatext=現金支付找續]')
  await expect(page.locator('#returnmoney')).toContainText('84.00')
})

test('a notice on a phone takes no tap from the buttons at the foot, which stay where they are', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openSale(page)
  await scan(page, assam)
  await page.tap('.bar .to-cart')
  const foot = await place(page, '#gocheckout')
  await page.evaluate(async () => {
    document.querySelector('.notices')!.append(Object.assign(document.createElement('div'), { textContent: 'Notice' }))
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
  })
  expect(await place(page, '#gocheckout')).toEqual(foot)
  await tapAtOnce(page, Date.now(), foot)
  await expect(page.locator('#checkout')).toBeVisible()
})

test('a notice that moves the products on a phone sells none', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openSale(page)
  await search(page, '紅茶')
  const below = await place(page, '.addtoclass >> nth=2')
  const moved = Date.now()
  // A late answer of the service takes the notice away again.
  await expect(async () => {
    await page.evaluate(() => window.dispatchEvent(new Event('offline')))
    await expect(page.locator('#offline_state')).toBeVisible({ timeout: 1000 })
  }).toPass()
  // A busy machine may have drawn nothing of it yet.
  await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))))
  await tapAtOnce(page, moved, below)
  // On a busy machine, the products may still be moving.
  await expect(async () => {
    await page.waitForTimeout(400)
    await page.locator('.addtoclass').nth(2).tap()
    await expect(inCart(page)).toHaveCount(1, { timeout: 2000 })
  }).toPass()
  await expect(inCart(page)).toContainText('祁門紅茶')
})

test('a scan sells what was scanned alone, while the other hand taps products', async ({ page }) => {
  await openSale(page)
  await search(page, '紅茶')
  const first = await place(page, '.addtoclass >> nth=0')
  const scanned = Date.now()
  await typeAtOnce(page, ...puerh, 'Enter')
  await tapAtOnce(page, scanned, first)
  await expect(inCart(page)).toHaveCount(1)
  await expect(page.locator('#grandtotal')).toContainText('180.00')
})

test('no line is removed that a new one has just moved under the finger', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 500 })
  await openSale(page)
  await search(page, '紅茶')
  const bought = page.locator('#cartarea .cartitem:not([data-line^=d_])')
  for (let at = 0; at < 4; at++) {
    await page.locator('.addtoclass').nth(at).tap()
    await expect(bought).toHaveCount(at + 1)
  }
  const remove = await place(page, '#cartarea .cartitem >> nth=2 >> .qremove_item')
  const added = Date.now()
  await page.locator('.addtoclass').nth(4).tap()
  await expect(bought).toHaveCount(5)
  // The cart scrolls to the new line in the next frame.
  await expect.poll(() => page.locator('#pos').evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(0)
  await tapAtOnce(page, added, remove)
  await page.waitForTimeout(400)
  await expect(bought).toHaveCount(5)
  await bought.first().locator('.qremove_item').tap()
  await expect(bought).toHaveCount(4)
})

test('a tap beside a phone’s menu closes it, and sells nothing', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await openSale(page)
  await search(page, '紅茶')
  const right = await place(page, '.addtoclass >> nth=1')
  await page.tap('[data-menu]')
  await expect(page.locator('.rail')).toBeVisible()
  await page.touchscreen.tap(...right)
  await expect(page.locator('.rail')).toBeHidden()
  await page.tap('.to-cart')
  await expect(page.locator('#cartarea .empty')).toBeVisible()
})

for (const [way, open, amount] of [
  ['credit', '#call_voucher_pay', '#amount'],
  ['a card', '#call_macaupass_ecr_pay_macaupass', '#macaupass_ecr_amount'],
] as const) {
  test(`a part to pay by ${way} replaces the amount that is proposed`, async ({ page }) => {
    await openSale(page, '?terminal=simulated')
    await search(page, '紅茶')
    await page.locator('.addtoclass').first().tap()
    await page.tap('#gocheckout')
    await page.tap(open)
    await expect(page.locator(amount)).toHaveValue(/^68/)
    await page.tap(amount)
    await page.keyboard.type('12', { delay: 60 })
    await expect(page.locator(amount)).toHaveValue('12')
  })
}

test('staff type how many pieces come back, and tick the next line right after', async ({ page }) => {
  await openSale(page)
  await search(page, '紅茶')
  for (const at of [0, 0, 1]) await page.locator('.addtoclass').nth(at).tap()
  await expect(page.locator('#grandtotal')).toContainText('184.00')
  await pay(page)
  await expect(inCart(page)).toHaveCount(0)
  await page.tap('#order_history_btn')
  await expect(page.locator('#COID110001')).toBeVisible()
  // A row that has only just appeared takes no tap.
  await page.waitForTimeout(400)
  await page.tap('#COID110001')
  await page.tap('#return_product')
  await page.tap('.return_qty >> nth=0')
  await page.keyboard.type('1', { delay: 60 })
  await page.tap('.select_return_product_checkbox >> nth=1')
  await expect(page.locator('.select_return_product_ok')).toHaveCount(2)
  await page.tap('#return_product_btn')
  await expect(page.locator('#grandtotal')).toContainText('-116.00')
})

test('each of many quick taps takes one piece off a return', async ({ page }) => {
  await openSale(page)
  await scan(page, ...Array(9).fill(assam))
  await expect(page.locator('#grandtotal')).toContainText('550.80')
  await pay(page)
  await expect(inCart(page)).toHaveCount(0)
  await findOrder(page, '110001')
  await page.tap('#return_product')
  const less = await place(page, '.return_step >> nth=0')
  await tapAtOnce(page, Date.now(), ...Array(6).fill(less))
  await expect(page.locator('.return_qty').first()).toHaveValue('3')
})

test('what was typed on the keypad counts, though the next tap leaves the focus there, as on some tablets', async ({
  page,
  boxes,
}) => {
  await page.addInitScript(() => addEventListener('mousedown', (tap) => tap.preventDefault()))
  await openSale(page, '?platform=ios')
  await findOrder(page, '109005')
  await page.tap('#return_product')
  await page.tap('.select_return_product_checkbox >> nth=0')
  await page.focus('.return_qty >> nth=0')
  await page.tap('.return_qty >> nth=0')
  await page.tap('#keypad [data-key="1"]')
  await page.tap('#return_product_btn')
  await expect(page.locator('#grandtotal')).toContainText('-68.00')
  expect(boxes).toHaveLength(1)
})

test('what has scrolled out of a list takes no taps, since all that is placed in it has a positioned parent there', async ({
  page,
}) => {
  await openSale(page)
  await search(page, '紅茶')
  await page.locator('.addtoclass').first().tap()
  await expect(inCart(page)).toHaveCount(1)
  // In some browsers, `contain` doesn't keep tiles in the list, and a tap beside it could sell a hidden product.
  const loose = await page.evaluate(() => {
    const positioned = (element: Element) => getComputedStyle(element).position !== 'static'
    const cutsOff = (element: Element) => getComputedStyle(element).overflowY !== 'visible'
    return [...document.querySelectorAll('body *')].flatMap((element) =>
      ['', '::before', '::after'].flatMap((part) => {
        const { position, content } = getComputedStyle(element, part)
        if (position !== 'absolute' || (part && content === 'none')) return []
        let holder = part ? element : element.parentElement!
        while (holder !== document.body && !positioned(holder) && !cutsOff(holder)) holder = holder.parentElement!
        return holder === document.body || positioned(holder) ? [] : [`${element.id}.${element.className}${part}`]
      }),
    )
  })
  expect(loose).toEqual([])
})
