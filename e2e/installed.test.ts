/*
 * Runs built pages as a shop would have them, served by Vite's preview. One test builds them with
 * settings that point to a service on another address, and sells there. The other serves the usual
 * build through a middleware that plays a new version with renamed files, and notes in `kept` what
 * the till has fetched. By that list the test knows when the till holds everything it needs, then
 * takes the network away and opens it again.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type PluginOption, preview } from 'vite'
import { assam, expect, pay, scan, search, serve, signIn, test } from './shop.ts'

/** Builds the pages with settings of their own, and serves them in a folder. */
async function install(settings: object, use: (address: string) => Promise<void>): Promise<void> {
  // Works in a temporary folder, so the build leaves `dist` alone, which the other test reads. The
  // address is valid only while `use` runs; the server and the folder are gone afterwards.
  const folder = mkdtempSync(join(tmpdir(), 'installed-'))
  const outDir = join(folder, 'pages')
  // Set before the build, which runs in this same process and so sees the variable.
  process.env.INSTALLATION = join(folder, 'installation.json')
  writeFileSync(process.env.INSTALLATION, JSON.stringify(settings))
  await build({ mode: 'installation', logLevel: 'silent', build: { outDir } })
  // The project's configuration is left out here, so the base path has to be given by hand.
  const server = await preview({ configFile: false, base: '/pos/', build: { outDir }, preview: { host: '127.0.0.1' } })
  await use(server.resolvedUrls!.local[0]!)
  await server.close()
  rmSync(folder, { recursive: true })
}

test('an installed shop sells, though its pages lie on another host than its service', async ({ page, shop }) => {
  const at = (path: string) => `${shop.address}/${path}`
  const own = { apiurl: at('api/index10.php'), path_img: at('img/'), realtimeHost: at('ws'), print_manager: '' }
  await install(own, async (address) => {
    await signIn(page, undefined, undefined, address)
    await expect(page.locator('#cloud_btn')).toHaveClass(/success_badge/)
    await search(page, '紅茶')
    const picture = page.locator('[id="11011"] img')
    // The natural width stays 0 while a picture is loading or if it can't be loaded, so a larger
    // one proves that it came from the service's address.
    await expect.poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0)
    await picture.click()
    await pay(page)
    await expect.poll(shop.orders).toHaveLength(1)
    // Simulated devices would print nothing, and take cards without any money.
    await page.goto(`${address}index.html?platform=ios`)
    await expect(page.locator('#cloud_btn')).toHaveClass(/success_badge/)
    // Even with a platform in the address, an installed page must have no simulated bridge, and
    // the paper page isn't served.
    expect(await page.evaluate(() => window.nativeBridge)).toBeUndefined()
    expect(await (await page.request.get(`${address}paper.html`)).text()).not.toContain('paper-page')
  })
})

test('a till opens without a network for a day after it had one, and has the newest pages once staff tap the logo', async ({
  page,
  context,
  boxes,
}) => {
  const kept: string[] = []
  let isBroken = false
  const keepForADay: PluginOption = {
    name: 'keep-for-a-day',
    configurePreviewServer: ({ middlewares }) => {
      middlewares.use((request, response, next) => {
        const { url = '', headers } = request
        // The browser opens the old version of a page. That page then fetches the new one, whose files have other names.
        const isOld = headers['sec-fetch-dest'] === 'document'
        // Files may be taken from the browser's cache for a day, but a page that is opened must be
        // asked for again. Answers of the service keep their own headers.
        if (!url.startsWith('/api')) response.setHeader('cache-control', `max-age=${isOld ? 0 : 86400}`)
        // Notes the address as it was asked for, because `url` was read before the next line
        // changes the request: `/assets/new/a.js` is noted and `/assets/a.js` served.
        response.on('finish', () => !isOld && kept.push(url))
        request.url = url.replace('/new/', '/')
        // Pages that the browser opens and all other files go on to the preview; a page fetched by
        // script is answered here.
        if (isOld || !/(index|login)\.html/.test(url)) return next()
        response.setHeader('content-type', 'text/html')
        if (isBroken) response.statusCode = 500
        response.end(readFileSync(`dist${url}`, 'utf8').replaceAll('assets/', 'assets/new/'))
      })
    },
  }
  await serve(
    async (address) => {
      // The clock must be replaced before the page loads, so that the timers it starts can be
      // moved on later.
      await page.clock.install()
      await signIn(page, undefined, undefined, `${address}/`)
      await expect(page.locator('#cloud_btn')).toHaveClass(/success_badge/)
      await scan(page, assam)
      await expect(page.locator('#cartarea .line')).toHaveCount(1)
      const parts = readFileSync('dist/index.html', 'utf8').match(/assets\/[^"]+/g)!
      // Turns a name from the build into the one noted: `assets/a.js` becomes `/assets/new/a.js`.
      const isKept = (part: string) => kept.includes(part.replace('assets/', '/assets/new/'))
      await expect.poll(() => parts.filter((part) => !isKept(part))).toEqual([])
      isBroken = true
      // The new page now answers with status 500, so the till must keep what it has and say so.
      await page.click('#reloadpage')
      await expect.poll(() => boxes.join()).toContain('一切不變')
      isBroken = false
      // Emptied in place, since the middleware goes on writing to this same array.
      kept.length = 0
      await page.clock.fastForward('01:00:00')
      // The till fetches the page once to see which files it needs, and once more to keep it.
      await expect.poll(() => kept.filter((url) => url === '/index.html')).toHaveLength(2)
      await page.goto('about:blank')
      await context.setOffline(true)
      // Without a network the page can come only from what the till has kept.
      await page.goto(`${address}/index.html`)
      await expect(page.locator('#sell_offline')).toBeVisible()
      await page.click('[data-dialog=settingModal]')
      await page.selectOption('#pos_lang', '_en')
      await expect(page.locator('#sell_offline')).toHaveText('Sell offline')
      const other = await context.newPage()
      await other.goto(`${address}/index.html`)
      // A second tab has opened the till meanwhile. Taking the sale back loads the first page
      // again, so the wait for that load starts together with the click.
      await Promise.all([page.waitForEvent('load'), page.click('#sell_here')])
      await expect(page.locator('#sell_offline')).toBeVisible()
      await page.click('#reloadpage')
      await expect.poll(() => boxes.join()).toContain('Nothing has changed')
      // A tap on the logo without a network must leave the unsold line in the cart. With the
      // network back, the same tap clears it.
      await expect(page.locator('#cartarea .line')).toHaveCount(1)
      await context.setOffline(false)
      kept.length = 0
      await page.click('#reloadpage')
      await expect(page.locator('#cartarea .line')).toHaveCount(0)
      await page.waitForURL(/index/)
      // Other files may be fetched too, in any order; what matters is that both pages were fetched
      // anew.
      expect(kept).toEqual(expect.arrayContaining(['/login.html', '/index.html']))
    },
    [keepForADay],
  )
})
