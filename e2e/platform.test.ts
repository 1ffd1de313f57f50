import { expect, signIn, test } from './shop.ts'

test('a desktop browser walks the roads of the app, from page to page', async ({ page }) => {
  for (const [platform, name] of [
    ['ios', 'iOS'],
    ['android', 'Android'],
  ]) {
    await page.goto('/login.html')
    await page.evaluate(() => localStorage.clear())
    await signIn(page, undefined, `?platform=${platform}`)
    expect(new URL(page.url()).search).toBe(`?platform=${platform}`)
    expect(await page.evaluate(() => localStorage.getItem('setdev'))).toBe(name)
  }
})
