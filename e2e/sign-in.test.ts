import { acceptBoxes, assam, expect, openSale, press, scan, signIn, test, typeIn } from './shop.ts'

for (const [failure, email, password, planned, message] of [
  ['a wrong password', 'cashier@shop.test', 'wrong', undefined, '電郵或密碼不正確'],
  ['an account without the right', 'office@shop.test', 'demo', undefined, '權限不足'],
  ['an answer that nobody can read', 'cashier@shop.test', 'demo', { raw: '<html>' }, '服務未能處理請求'],
  ['a refusal without a reason', 'cashier@shop.test', 'demo', { reply: { status: 400 } }, '服務拒絕了這項操作'],
  ['no answer', 'cashier@shop.test', 'demo', { lost: true }, '未能連接服務'],
] as const) {
  test(`staff are told of ${failure}, and can use the form again`, async ({ page, shop, boxes }) => {
    if (planned) await shop.next({ todo: 'poslogin', ...planned })
    await page.goto('/login.html')
    await page.fill('#email', email)
    await typeIn(page, '#password', password)
    await expect.poll(() => boxes.join()).toContain(message)
    expect(boxes.join()).not.toContain(password)
    await expect(page.locator('#login_btn')).toBeVisible()
    // Staff just type again.
    await expect(page.locator('#password')).toBeFocused()
    await press(page, ...'demo')
    await expect(page.locator('#password')).toHaveValue('demo')
  })
}

test('on older sales screens the service says itself why an account may not sign in', async ({ page, boxes }) => {
  for (const name of ['v9', 'v1']) {
    await page.goto(`/login_${name}.html`)
    await page.fill('#email', 'office@shop.test')
    await typeIn(page, '#password', 'demo')
    await expect.poll(() => boxes.splice(0).join()).toContain('此帳號未獲授權')
  }
})

for (const [language, notice] of [
  ['', '即將登出\n\n您已在其他設備登入'],
  ['_en', 'About to log out\n\nYou have logged in on another device'],
]) {
  test(`signing in elsewhere throws the first device out${language}`, async ({ page, browser, baseURL, boxes }) => {
    await signIn(page)
    if (language) {
      await page.click('[data-dialog=settingModal]')
      const reloaded = page.waitForEvent('load')
      await page.selectOption('#pos_lang', language)
      await reloaded
    }
    const elsewhere = await browser.newPage({ baseURL })
    await signIn(elsewhere)
    // The tap has the page check its login. The page may have done so before, and have left.
    await page.click('body', { position: { x: 1, y: 1 } })
    await page.waitForURL(/login\.html/)
    expect(boxes).toEqual([notice])
    await elsewhere.close()
  })
}

test('staff who sign in while a colleague is still signed in on this device get none of that sale', async ({
  page,
  context,
  boxes,
}) => {
  const second = await context.newPage()
  await acceptBoxes(second, (text) => boxes.push(text))
  await second.goto('/login.html')
  await openSale(page)
  await scan(page, assam)
  await second.fill('#email', 'owner@shop.test')
  await second.fill('#password', 'demo')
  await second.click('#login_btn')
  await second.waitForURL(/index\.html/)
  expect(boxes).toEqual([expect.stringContaining('已在此裝置登入')])
  await expect(second.locator('.cartitem')).toHaveCount(1)
  expect(await second.evaluate(() => localStorage.my_email)).toBe('cashier@shop.test')
})

for (const name of ['login', 'login_c']) {
  test(`${name} says that there is no network for as long as that is so`, async ({ page, context }) => {
    await page.goto(`/${name}.html`)
    await context.setOffline(true)
    const notice = page.locator('.simple-toast')
    await expect(notice).toContainText('網絡已中斷')
    await page.waitForTimeout(2000)
    await expect(notice).toBeVisible()
    await context.setOffline(false)
    await expect(notice).toHaveText(/網絡已恢復/)
  })
}

test('where the browser keeps nothing, staff read why nobody can log in', async ({ page }) => {
  await page.addInitScript(() => {
    const get = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError')
    }
    Object.defineProperty(window, 'localStorage', { get })
  })
  await page.goto('/login.html')
  await expect(page.getByRole('main')).toContainText('允許此網站保存資料')
  await expect(page.getByRole('main')).toContainText('allow this site to keep data')
})

test('a browser without dialogs tells staff and customers that it is too old, and runs nothing', async ({ page }) => {
  await page.addInitScript(() => Reflect.deleteProperty(window, 'HTMLDialogElement'))
  for (const name of ['login', 'login_v7', 'login_c', 'display']) {
    await page.goto(`/${name}.html`)
    await expect(page.locator('body')).toHaveText(/^\s*此瀏覽器太舊.*\s*This browser is too old/)
    expect(await page.locator('p, input, button').count()).toBe(2)
  }
})
