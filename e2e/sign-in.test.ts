import { expect, signIn, test } from './shop.ts'

test('a wrong password says so and gives the form back', async ({ page, boxes }) => {
  await page.goto('/login.html')
  await page.fill('#email', 'cashier@shop.test')
  await page.fill('#password', 'wrong')
  await page.press('#password', 'Enter')
  await expect.poll(() => boxes.join()).toContain('電郵或密碼不正確')
  await expect(page.locator('#login_btn')).toBeVisible()
  await expect(page.locator('#password')).toBeEnabled()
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
    await page.click('.stage', { position: { x: 5, y: 5 } })
    await page.waitForURL(/login\.html/)
    expect(boxes).toEqual([notice])
    await elsewhere.close()
  })
}
