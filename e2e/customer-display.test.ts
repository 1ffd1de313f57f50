/*
 * Runs a till and a customer display side by side and checks that the display follows the sale,
 * lets the customer answer on it, and shows nobody's details once the sale or the link has ended.
 * The `display` fixture signs in on a browser context of its own, and a test links it by typing
 * the display's number at the till. Scans and clicks then happen on `page` and are checked on
 * `display`, or the other way round. Other tests share one browser between both, add a second
 * till, or speak to the display over a bare socket.
 */
import type { Page } from '@playwright/test'
import { WebSocket } from 'ws'
import { settings } from '../src/installation.ts'
import {
  acceptBoxes,
  assam,
  attach,
  darjeeling,
  enter,
  expect,
  gap,
  noticed,
  openSale,
  pay,
  reword,
  scan,
  test as shopTest,
  signIn,
} from './shop.ts'

/** A display on a device of its own. */
const test = shopTest.extend<{ display: Page }>({
  display: async ({ browser, baseURL }, use) => {
    // A context of its own shares no storage or sign-in with the till, so whatever the display
    // shows has come through the service. Playwright sets this up only for tests that ask for
    // `display`.
    const context = await browser.newContext({ baseURL, viewport: { width: 1180, height: 820 } })
    const display = await context.newPage()
    await display.goto('/login_c.html')
    await display.fill('#email', 'cashier@shop.test')
    await display.fill('#password', 'demo')
    await display.click('#login_btn')
    // The test runs inside this call, and the context is closed after it. The sign-in may still be
    // under way when the test begins.
    await use(display)
    await context.close()
  },
})

async function pair(page: Page, number: string): Promise<void> {
  // Doesn't wait for the outcome, since some numbers are meant to fail. Callers check for the
  // closed dialog or the message themselves.
  await page.click('#cloud_btn')
  await page.fill('#ipadcodes', number)
  await page.click('#connect_ipad')
}

/** The number under which a till finds the display. It comes a moment after the page. */
async function numberOf(display: Page): Promise<string> {
  await expect(display.locator('#cloud_btn')).toHaveText(/^\d{5}$/)
  return (await display.textContent('#cloud_btn'))!.trim()
}

async function openPaired(page: Page, display: Page): Promise<void> {
  await openSale(page)
  await pair(page, await numberOf(display))
  // The dialog closes once the display has answered. A scan before that might not reach it.
  await expect(page.locator('#m_cloud')).toBeHidden()
}

const press = async (display: Page, keys: string) => {
  // Each character is one key on the keypad, so this suits digits but not named keys such as back.
  for (const key of keys) await display.click(`#keypad [data-key="${key}"]`)
  await display.click('#popup_confirm')
}

test('a customer sees the sale, signs in on the display, and is thanked', async ({ page, display, shop }) => {
  test.slow()
  await openPaired(page, display)
  await scan(page, assam, '4890000111013')
  await expect(display.locator('#cartarea')).toContainText('凍頂烏龍')
  // 68 for the first tea leaves 88 for the second.
  await expect(display.locator('#grandtotal')).toHaveText('$  156.00')

  await shop.interrupt()
  await scan(page, assam)
  // The scan after the interruption must still arrive: 156 + 68 = 224.
  await expect(display.locator('#grandtotal')).toHaveText('$  224.00')

  // The first number is mistyped, so staff ask the customer again.
  for (const phone of ['66000129', '66000128']) {
    // Staff ask again for each number, as the first one finds no member.
    await page.click('#cus_memberbtn')
    await display.click('text=我是會員')
    await display.click('#popup_field')
    await press(display, phone)
    if (phone !== '66000128') await expect(display.locator('#popup')).toContainText('找不到該會員資料')
  }
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  // The display faces the shop, so it shows only the last four digits of 66000128 and parts of the
  // address.
  await expect(display.locator('#mem_tel')).toHaveText('****0128')
  await expect(display.locator('#mem_email')).toHaveText('m12***ber.test')

  await page.click('[data-dialog=member_menu]')
  await page.click('#conn_tel')
  // The codes here are the last four digits of the phone being proved: 0128 for the old number,
  // and 8899 below for the new one.
  await press(display, '0128')
  await expect(display.locator('#popup')).toContainText('綁定電話號碼')
  await press(display, '123')
  await expect(display.locator('#popup')).toContainText('很抱歉，您所輸入的電話號碼無效！')
  // After an invalid number the customer can simply type another. The old phone needn't be proved
  // again.
  await display.click('#popup_confirm')
  await press(display, '66778899')
  await press(display, '8899')
  await expect(display.locator('#popup')).toContainText('驗證成功!')
  await display.click('#popup_confirm')

  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await expect(display.locator('#setpayment')).toContainText('現金支付')
  // Clicking the chosen payment on the till drops it, and the display has to follow.
  await page.click('#setpayment')
  await expect(display.locator('#setpayment')).toBeEmpty()
  await page.click('#cancelcheckout')
  await pay(page, '信用卡')
  // The member's discount is in the total: 224 × 0.9 = 201.60.
  await expect(display.locator('#popup')).toContainText('信用卡 Credit card $  201.60')
  // Behind the popup, the cart is cleared.
  await expect(display.locator('#cartarea')).toBeHidden()
  await expect(display.locator('#popup')).toContainText('感謝您購買!')
  // Nobody closes the thanks; they go away by themselves.
  await expect(display.locator('#popup')).toBeHidden()
})

test('a display that is loaded anew goes on with its till', async ({ page, display }) => {
  await openPaired(page, display)
  await scan(page, assam)
  await expect(display.locator('#grandtotal')).toHaveText('$  68.00')
  await display.reload()
  // Nothing happens at the till in between, so the display has to get the sale back by itself. The
  // next scan shows that it also hears what follows.
  await expect(display.locator('#grandtotal')).toHaveText('$  68.00')
  await scan(page, assam)
  await expect(display.locator('#grandtotal')).toHaveText('$  136.00')
})

test('an account without a shop is told why it opens no display', async ({ page, boxes }) => {
  await page.goto('/login_c.html')
  await page.fill('#email', 'guest@shop.test')
  await page.fill('#password', 'demo')
  await page.click('#login_btn')
  await expect.poll(() => boxes.join()).toContain('此帳號不屬於任何店舖')
})

test('the display shows no customer after their sale, and none of another till', async ({ page, display, browser }) => {
  test.slow()
  await openPaired(page, display)
  const number = await numberOf(display)
  await scan(page, assam)
  await expect(display.locator('#grandtotal')).toHaveText('$  68.00')
  await page.evaluate(() => {
    const mode = document.querySelector<HTMLInputElement>('#offline_mode')!
    mode.value = '1'
    // Setting a value from code fires no event, so the page is told of the change here.
    mode.dispatchEvent(new Event('change', { bubbles: true }))
  })
  // A till that goes offline can't keep the display up to date, so the sale disappears from it.
  await expect(display.locator('#pos')).toBeHidden()

  await page.click('#sell_online')
  await expect(display.locator('#grandtotal')).toHaveText('$  68.00')
  // The second cashier needs a context of their own, or signing in would replace the first one's
  // session.
  const context = await browser.newContext({ baseURL: new URL(page.url()).origin })
  const other = await context.newPage()
  await acceptBoxes(other)
  await signIn(other, 'second@shop.test')
  // On this page, the till doesn't hear that another till takes its display.
  await page.goto('/paper.html')
  await pair(other, number)
  await expect(other.locator('#m_cloud')).toBeHidden()
  await page.goto('/index.html')
  await expect.poll(() => noticed(page)).toContain('已連接至另一部收銀機')
  await scan(page, assam)
  await scan(other, darjeeling)
  // Only the second till's tea counts. The 68 scanned on the first till no longer reaches this
  // display.
  await expect(display.locator('#grandtotal')).toHaveText('$  130.00')

  await other.click('#logout_btn')
  await expect(display.locator('#pos')).toBeHidden()
  // The test could hang if it closed a browser that is still loading a page.
  await other.waitForURL(/login\.html/)
  await context.close()
})

test('markup from the channel is shown, in both languages, and does nothing', async ({ page, display, shop }) => {
  // If the till doesn't send the lines, the display fetches them.
  await page.routeWebSocket(/\/ws$/, (socket) => {
    const service = socket.connectToServer()
    // Messages with cart lines are swallowed here, and all others pass. The route has to be set
    // before the page opens its socket.
    socket.onMessage((message) => String(message).includes('cartlines') || service.send(message))
  })
  await openPaired(page, display)
  const name = '<b class="clang_text" data-lang="茶" data-lang_en="Tea">Tea</b>'
  const carthtml = `<li onclick="steal()"><a href="https://elsewhere.example/">${name}</a><img src="x" onerror="steal()"><i style="display: none">0</i><script>steal()</script></li>`
  // Wait for the first, empty cart, or the display's fetch for it could use up the reply prepared
  // below.
  await expect(display.locator('#grandtotal')).toHaveText('$  0.00')
  await shop.next({ todo: 'get_pos_cart', status: 200, reply: { carthtml } })
  await scan(page, assam)
  // The text of hidden elements counts too, hence the 0 at the end. The name appears in both
  // languages, although the markup shows only one.
  await expect(display.locator('#cartarea')).toHaveText('茶 Tea0')
  await expect(display.locator('#cartarea i')).toBeHidden()
  // The element above stays hidden although no style attribute is left. The word steal stands for
  // both event handlers and the script.
  expect(await display.innerHTML('#cartarea')).not.toMatch(/steal|style|href/)
})

test('staff are told if no display has the number that they typed', async ({ page, boxes }) => {
  await openSale(page)
  await expect(page.locator('#cloud_btn')).toHaveClass(/success_badge/)
  // The badge shows only while an answer is awaited: look for it from the start.
  await Promise.all([page.waitForSelector('#cloud_btn.warning_badge'), pair(page, '00000')])
  await expect.poll(() => boxes.join()).toContain('沒有顯示設備回應編號 00000')
  await expect(page.locator('#cloud_btn')).toHaveText('客屏')
  // A number that nobody answered isn't kept, so the till won't look for it after a reload.
  expect(await page.evaluate(() => localStorage.myipad)).toBeUndefined()
})

test('signing out on the page for the parcel lockers empties the display', async ({ page, display, context }) => {
  await openPaired(page, display)
  await scan(page, assam)
  await expect(display.locator('#grandtotal')).toHaveText('$  68.00')
  const lockers = await context.newPage()
  await acceptBoxes(lockers)
  // This tab shares the till's sign-in, so signing out here ends the session of the sales tab too.
  await lockers.goto('/tolvane.html')
  await lockers.click('#logout_btn')
  await expect(display.locator('#pos')).toBeHidden()
  // The test could hang if it closed tabs that are still loading a page.
  for (const tab of [page, lockers]) await tab.waitForURL(/login\.html/)
})

test('a display in the same browser needs no sign-in, and signing out there leaves the till alone', async ({
  page,
}) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#cartarea')).toContainText('阿薩姆紅茶')
  // Compares the value of the token but only the names of the other entries, so values may change
  // in the meantime without failing the test.
  const kept = () => page.evaluate(() => [localStorage.getToken, ...Object.keys(localStorage).sort()].join(' '))
  const before = await kept()
  const display = await page.context().newPage()
  await display.goto('/index_s.html')
  await expect(display.locator('#tree')).toContainText('烏龍茶 Oolong')
  await display.goto('/login_c.html')
  await expect(display.locator('#popup')).toContainText('本機編號')
  await display.click('#popup_confirm')
  await display.click('#cloud_btn')
  await display.click('#logout_btn')
  await expect(display.locator('#login_btn')).toBeVisible()
  // Signing out of the display removed neither the till's token nor any entry beside it.
  expect(await kept()).toBe(before)
})

test('customers look through the catalogue, which a failed update leaves as it is', async ({ display, shop }) => {
  // The popup shows that the fixture's sign-in is complete. Going to another page earlier could
  // cut it short.
  await expect(display.locator('#popup')).toBeVisible()
  await display.goto('/index_s.html')
  await display.click('#fulls')
  await display.click('text=烏龍茶')
  // Cards that a search leaves out stay in the page and are only marked, so they must be excluded
  // from the count.
  const shown = display.locator('.card:not(.disabled-search)')
  await expect(shown.first()).toContainText('凍頂烏龍')
  const count = await shown.count()
  await expect(display.locator('#hitext')).toHaveText(String(count))

  await shop.next({ todo: 'search_product_open', status: 500 })
  await display.click('.for-staff summary')
  await display.click('#research_btn')
  await expect(display.locator('.toast')).toContainText('未能更新商品庫')
  expect(await shown.count()).toBe(count)
  await display.reload()
  // The catalogue is still there after a reload, so the failed update didn't damage what the
  // device keeps.
  await expect(shown.first()).toBeAttached()
  await display.click('#fulls')
  await display.click('#search_input')
  // Latin letters find the Chinese name.
  for (const key of 'dong') await display.click(`#keypad [data-key="${key}"]`)
  await expect(shown.first()).toContainText('凍頂烏龍')

  // What a customer holds under the reader is shown instead of the banners.
  await display.reload()
  await scan(display, assam)
  await expect(display.locator('#fulls')).toBeHidden()
  // A list with one entry demands exactly one card, so the scan has narrowed the catalogue to this
  // product.
  await expect(shown).toContainText(['阿薩姆紅茶'])
  await scan(display, '0000000000000')
  await expect(display.locator('#search_nothing')).toBeVisible()
})

for (const name of ['index_v7', 'index_v9'])
  test(`the display shows no customer once ${name} is loaded anew, which forgets the display`, async ({
    page,
    display,
  }) => {
    await enter(page, name)
    await page.click('#swkeyboard')
    await pair(page, await numberOf(display))
    // As the dialog closes, it takes the focus out of the member's field.
    await expect(page.locator('#m_cloud')).toBeHidden()
    await attach(page)
    await expect(display.locator('#mem_tel')).toHaveText('****0128')
    // The reloaded till has forgotten its display and can't send it anything more, so the display
    // must drop the member on its own side.
    await page.reload()
    await expect(display.locator('body.selling')).toHaveCount(0)
    await expect(display.locator('#mem_tel')).toHaveText('未有電話 No phone')
  })

test('the older display page serves the older sales screens', async ({ display, baseURL }) => {
  await expect(display.locator('#popup')).toBeVisible()
  await display.goto('/display.html')
  const number = await numberOf(display)
  // The test plays the part of an older till and writes the messages itself. Replacing http also
  // turns https into wss.
  const socket = new WebSocket(`${baseURL!.replace('http', 'ws')}/ws`)
  await new Promise((done) => socket.on('open', done))
  const send = (frame: object) => socket.send(JSON.stringify({ id: 1, ...frame }))
  // The display's number is part of the channel name, so a till has to know the number to reach
  // it.
  const say = (message: object) => send({ publish: `teahouse${number}`, content: JSON.stringify(message) })
  const sale = { grand_total: '1234.5', qtytotal: '2', mem_tel: '66000128', agpt: '0.0', aupt: '0', discount: 5 }
  send({ connect: settings.realtimeKeyOld })
  // This total comes before the till has introduced itself, so the display must ignore it. The 9.0
  // differs from the later 1234.5 to tell the two apart.
  say({ type: 'cartupdate', ...sale, grand_total: '9.0' })
  say({ type: 'connention', channelcode: 'elsewhere' })
  await expect(display.locator('#popup')).toContainText('已成功連接主機！')
  await expect(display.locator('#grandtotal')).toHaveText('0')
  say({ type: 'cartupdate', ...sale })
  await expect(display.locator('#grandtotal')).toHaveText('$ 1234.5')
  // This page shows the last five digits, one more than the newer display.
  await expect(display.locator('#mem_tel')).toHaveText('****00128')
  // An agpt of 0.0 hides its area, while the aupt of 0 leaves its own in place.
  await expect(display.locator('#gpt_area')).toHaveAttribute('hidden')
  await expect(display.locator('#upt_area')).not.toHaveAttribute('hidden')
  say({ type: 'success', msgtext: '歡迎您的光臨！' })
  await expect(display.locator('#popup')).toContainText('歡迎您的光臨！')
  socket.close()
})

test('customers read long names beside the price, and all of their change, on a phone too', async ({
  page,
  display,
}) => {
  const name = 'Taiwan Alishan High Mountain Jin Xuan Oolong Tea Gift Box (2 tins)'
  // The long name is put into the product list's answer, so this has to happen before the till
  // loads its products.
  await reword(page, 'search_product2', (text) => text.replaceAll('Assam black tea', name))
  await openPaired(page, display)
  await display.setViewportSize({ width: 1024, height: 768 })
  await scan(page, assam)
  await expect(display.locator('#cartarea')).toContainText(name)
  // The space between the name and the price has to be positive, or the two would overlap.
  expect(await gap(display, '.line .name small', '.line .amount')).toBeGreaterThan(0)
  await page.click('#gocheckout')
  await page.fill('#payamtinput', '5000')
  await page.click('[datatext=現金支付找續]')
  await page.click('#gogocheckoutbtn')
  await display.setViewportSize({ width: 360, height: 640 })
  // 5,000 − 68 = 4,932.
  await expect(display.locator('.change-back')).toContainText('4,932.00')
  // A ratio of 1 asks for the whole amount on the narrow screen. The default would accept any
  // visible part of it.
  await expect(display.locator('.change-back strong')).toBeInViewport({ ratio: 1 })
})
