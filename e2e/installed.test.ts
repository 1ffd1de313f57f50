import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, type PluginOption, preview } from 'vite'
import { expect, pay, search, serve, signIn, test } from './shop.ts'

/** Builds the pages with settings of their own, and serves them in a folder. */
async function install(settings: object, use: (address: string) => Promise<void>): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'installed-'))
  const outDir = join(folder, 'pages')
  process.env.INSTALLATION = join(folder, 'installation.json')
  writeFileSync(process.env.INSTALLATION, JSON.stringify(settings))
  await build({ mode: 'installation', logLevel: 'silent', build: { outDir } })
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
    await expect.poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBeGreaterThan(0)
    await picture.click()
    await pay(page)
    await expect.poll(shop.orders).toHaveLength(1)
    // Simulated devices would print nothing, and take cards without any money.
    await page.goto(`${address}index.html?platform=ios`)
    await expect(page.locator('#cloud_btn')).toHaveClass(/success_badge/)
    expect(await page.evaluate(() => window.nativeBridge)).toBeUndefined()
    expect(await (await page.request.get(`${address}paper.html`)).text()).not.toContain('paper-page')
  })
})

test('a till opens without a network where the browser may keep its pages, and has the newest once staff tap the logo', async ({
  page,
  context,
}) => {
  let version = 1
  const keepForADay: PluginOption = {
    name: 'keep-for-a-day',
    configurePreviewServer: ({ middlewares }) => {
      middlewares.use(({ url = '' }, response, next) => {
        if (!url.startsWith('/api')) response.setHeader('cache-control', 'max-age=86400')
        response.setHeader('version', version)
        next()
      })
    },
  }
  await serve(
    async (address) => {
      await signIn(page, undefined, undefined, `${address}/`)
      await expect(page.locator('#cloud_btn')).toHaveClass(/success_badge/)
      await page.goto('about:blank')
      await context.setOffline(true)
      await page.goto(`${address}/index.html`)
      await expect(page.locator('#sell_offline')).toBeVisible()
      await context.setOffline(false)
      version = 2
      const reloaded = page.waitForResponse(
        (answer) => answer.request().isNavigationRequest() && /index/.test(answer.url()),
      )
      await page.click('#reloadpage')
      expect((await reloaded).headers().version).toBe('2')
    },
    [keepForADay],
  )
})
