/*
 * Measures the layout of pages in the browser. One test builds a strip of pages by hand and turns
 * the viewport; the other serves altered style sheets and compares the height of each listed page
 * with the window.
 */
import { expect, openSale, test } from './shop.ts'

test('a turned screen stays on the page that it showed', async ({ page }) => {
  await page.setViewportSize({ width: 800, height: 600 })
  await page.goto('/login.html')
  await page.evaluate(() => {
    const add = (to: Element, attributes: { id?: string; className?: string }) =>
      to.appendChild(Object.assign(document.createElement('div'), attributes))
    document.body.textContent = ''
    document.body.className = ''
    const wrapper = add(document.body, { id: 'pageWrapper' })
    const strip = add(wrapper, { id: 'pageScroller' })
    for (let i = 0; i < 4; i++) add(strip, { className: 'page' }).textContent = '…'
    // 1700 lies between two pages. At a width of 800 the third page starts at 2 × 800 = 1600,
    // where the strip settles.
    wrapper.scrollLeft = 1700
  })
  const layout = () =>
    page.evaluate(() => [
      document.getElementById('pageWrapper')!.scrollLeft,
      document.getElementById('pageScroller')!.offsetWidth,
      document.querySelector<HTMLElement>('.page')!.offsetWidth,
    ])
  await expect.poll(layout).toEqual([1600, 3200, 760])
  await page.setViewportSize({ width: 600, height: 800 })
  // Still the third page: 2 × 600 = 1200. The strip is 4 × 600 = 2400 wide, and a page stays 40
  // narrower than the window.
  await expect.poll(layout).toEqual([1200, 2400, 560])
})

test('no page reaches behind an address bar that `vh` counts as a part of it', async ({ page }) => {
  // As in Chromium up to 107, which doesn't know `dvh` yet.
  await page.route('**/*.css', async (route) => {
    const response = await route.fetch()
    // A declaration with an unknown unit is dropped, so the page falls back on its other rules.
    const body = (await response.text()).replaceAll('100vh', 'calc(100vh + 56px)').replaceAll('dvh', 'unknown')
    await route.fulfill({ response, body })
  })
  await openSale(page)
  for (const name of ['index', 'index_c', 'index_s', 'tolvane', 'secondary']) {
    await page.goto(`/${name}.html`)
    const heights = () =>
      page.evaluate(() =>
        [document.body.offsetHeight, document.documentElement.scrollHeight].map((at) => at - innerHeight),
      )
    await expect.poll(heights, name).toEqual([0, 0])
    // Makes sure that the page measured wasn't swapped for another by a redirect.
    expect(page.url()).toContain(name)
  }
})
