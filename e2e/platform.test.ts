/*
 * Checks what the till makes of the platform it runs on: the query and the stored platform have to
 * survive the way from sign-in to the sales screen, and they decide whether a full-screen button
 * is there. A simulated bridge tests the start inside an app.
 */
import { expect, signIn, test } from './shop.ts'

for (const [query, platform, fullScreen] of [
  ['', 'browser', 1],
  ['?platform=ios', 'iOS', 0],
  ['?platform=android', 'Android', 0],
] as const) {
  test(`the sales screen runs as in ${platform} if the sign-in page did`, async ({ page }) => {
    await signIn(page, undefined, query)
    expect(new URL(page.url()).search).toBe(query)
    expect(await page.evaluate(() => [localStorage.setdev, localStorage.devicePlatform])).toEqual([platform, platform])
    await expect(page.locator('.requestfullscreen')).toHaveCount(fullScreen)
  })
}

test('the full-screen buttons follow the screen', async ({ page }) => {
  await signIn(page)
  await page.click('.requestfullscreen')
  await expect(page.locator('.exitfullscreen')).toBeVisible()
  await page.evaluate(() => document.exitFullscreen())
  await expect(page.locator('.exitfullscreen')).toBeHidden()
  await expect(page.locator('.requestfullscreen')).toBeVisible()
})

test('an app that is ready before the page gets its messages all the same', async ({ page }) => {
  await page.addInitScript(() => {
    // Until `listen` replaces this empty function, `init` tells nobody, and the registration is
    // lost.
    let told = (_: Record<string, unknown>) => {}
    const Push = {
      init: () => told({ registrationId: 'early' }),
      listen: (event: string, callback: typeof told) => {
        if (event === 'registration') told = callback
      },
    }
    window.nativeBridge = { getPlatform: () => 'android', plugins: { Push } }
    // Sent once, at the first change of `readyState`. A page that only starts to wait for the
    // event later would miss it.
    document.addEventListener('readystatechange', () => document.dispatchEvent(new Event('deviceready')), {
      once: true,
    })
  })
  await page.goto('/login.html')
  await expect.poll(() => page.evaluate(() => localStorage.devicetoken)).toBe('early')
})
