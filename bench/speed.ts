import { readFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import type { PreviewServer } from 'vite'
import { expect, keepKeyTimes, openSale, scan, serve, test as shopTest } from '../e2e/shop.ts'

/** How many milliseconds `work()` takes on an old tablet. The browser is slowed down until it takes as long here. */
const tablet = 1500
let slower = 1
const rounds = Number(process.env.ROUNDS ?? 7)
/** Chooses what is measured, by name. The first measure always runs: it loads the page anew for each round. */
const wanted = new RegExp(process.env.ROWS ?? '')

/** The browser can slow down only the page. So a script makes each worker wait for as long as a tablet would still work. */
const slowWorkers = {
  name: 'slow-workers',
  configurePreviewServer({ middlewares }: PreviewServer) {
    middlewares.use((request, response, next) => {
      if (!request.url?.includes('.worker-')) return next()
      response.setHeader('content-type', 'text/javascript')
      response.end(`(${slowWorker})(${slower});${readFileSync(`dist${request.url}`, 'utf8')}`)
    })
  },
}

function slowWorker(slower: number): void {
  const { arrayBuffer } = Blob.prototype
  Blob.prototype.arrayBuffer = async function () {
    const answer = await arrayBuffer.call(this)
    const began = performance.now()
    // Runs once the worker has processed the answer, to make that slower.
    setTimeout(() => {
      const end = began + (performance.now() - began) * slower
      while (performance.now() < end);
    })
    return answer
  }
  const post = self.postMessage.bind(self)
  self.postMessage = (...message: Parameters<typeof post>) => setTimeout(() => post(...message))
}

const test = shopTest.extend<object, { server: string }>({
  // biome-ignore lint/correctness/noEmptyPattern: a fixture without others
  server: [({}, use) => serve(use, [slowWorkers]), { scope: 'worker' }],
})

declare global {
  interface Window {
    /** Milliseconds, newest last. */
    measured: number[]
    /** Measures from `since` to when the next frame has been drawn. */
    toFrame(since: number): void
    /** The next event of this kind is measured, from the key or the finger to the frame that answers it. */
    awaited?: string
    /** The times of the last tap, of the last code's first key, of the last request for a price, and of the last reply. */
    last: { tap: number; scan: number; asked: number; read: number }
    /** Measures a start from the opening of the page, not from the reply with the catalogue. */
    whole?: boolean
  }
}

/** Runs on the page before its own scripts. */
function instruments(): void {
  window.measured = []
  window.last = { tap: 0, scan: 0, asked: 0, read: 0 }
  window.whole = sessionStorage.getItem('whole') === '1'
  window.toFrame = (since) => {
    // Work that was put off until after the frame doesn't count.
    const drawn = () => window.measured.push(performance.now() - since)
    requestAnimationFrame(() => scheduler.postTask(drawn, { priority: 'user-blocking' }))
  }
  new PerformanceObserver((events) => {
    for (const { name, duration } of events.getEntries()) {
      if (name !== window.awaited) continue
      window.measured.push(duration)
      window.awaited = undefined
    }
  }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
  let typed = 0
  const hearKey = ({ timeStamp }: KeyboardEvent) => {
    // A key's own time is too early: the test keeps the page busy until the whole code is there.
    if (timeStamp - typed > 100) window.last.scan = performance.now()
    typed = timeStamp
  }
  addEventListener('keydown', hearKey, true)
  addEventListener('click', ({ timeStamp }) => (window.last.tap = timeStamp), true)
  const { send } = XMLHttpRequest.prototype
  XMLHttpRequest.prototype.send = function (form) {
    if ((form as URLSearchParams).get('todo') === 'get_wholesale_price') window.last.asked = performance.now()
    send.call(this, form)
  }
  const read = () => (window.last.read = performance.now())
  const { arrayBuffer } = Blob.prototype
  Blob.prototype.arrayBuffer = async function () {
    const reply = await arrayBuffer.call(this)
    read()
    return reply
  }
  const { Worker } = window
  window.Worker = class extends Worker {
    constructor(...script: ConstructorParameters<typeof Worker>) {
      super(...script)
      this.addEventListener('message', read)
    }
  }
  const { setItem } = Storage.prototype
  Storage.prototype.setItem = function (key: string, value: string) {
    setItem.call(this, key, value)
    // The page stores the shop's gift rules once the catalogue is ready.
    if (key === 'store_discount_product_list') window.toFrame(window.whole ? 0 : window.last.read)
  }
}

/** What a till does all day: read records, write them as markup, lay it out. */
function work(): number {
  const began = performance.now()
  const records = Array.from({ length: 1000 }, (_, id) => ({ id, name: `item ${id}`, price: id * 1.5 }))
  for (let i = 0; i < 10; i++) {
    const read: typeof records = JSON.parse(JSON.stringify(records))
    const row = ({ name, price }: (typeof records)[number]) => `<p><b>${name}</b> <i>${price.toFixed(2)}</i></p>`
    // biome-ignore lint/plugin: measures the browser alone, with markup of its own
    document.body.innerHTML = read.map(row).join('')
    document.body.getBoundingClientRect()
  }
  return performance.now() - began
}

async function compareWithTablet(page: Page): Promise<void> {
  const times: number[] = []
  while (times.length < 25) times.push(await page.evaluate(work))
  slower = tablet / median(times)
}

async function slowDown(page: Page): Promise<void> {
  const slow = await page.context().newCDPSession(page)
  await slow.send('Emulation.setCPUThrottlingRate', { rate: slower })
}

/** Waits first: a question to the slow page would delay what is measured. */
async function measured(page: Page) {
  await page.waitForTimeout(2500)
  return (await page.waitForFunction(() => window.measured.shift())).jsonValue()
}

/** Measures from a key or a tap to the frame that answers it, as the browser itself reports it. */
async function toFrame(page: Page, event: 'click' | 'keyup' | 'keypress', act: () => Promise<unknown>) {
  await page.evaluate((event) => {
    window.awaited = event
    // The browser reports no event that took less than a frame.
    const noteShort = () => {
      if (window.awaited) window.measured.push(16)
      window.awaited = undefined
    }
    addEventListener(event, () => setTimeout(noteShort, 1000), { once: true })
  }, event)
  await act()
  return measured(page)
}

/**
 * Clicks as slowly as a finger taps. Playwright's own click first asks the page several questions, and the answers would
 * be measured too.
 */
async function press(page: Page, selector: string): Promise<void> {
  const target = page.locator(selector).first()
  await target.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await target.boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.waitForTimeout(300)
  await page.mouse.click(x + width / 2, y + height / 2, { delay: 80 })
}

const tap = (selector: string) => (page: Page) => toFrame(page, 'click', () => press(page, selector))

/** The search begins when the key is let go. */
const search = (text: string) => async (page: Page) => {
  await page.fill('#search_input', text)
  return toFrame(page, 'keyup', () => page.press('#search_input', 'Enter', { delay: 80 }))
}

/** Measures from a tap, a reply, or a code's first key to the frame in which a part of the page has changed. */
async function redrawn(page: Page, since: 'tap' | 'read' | 'scan', place: string, act: () => Promise<unknown>) {
  await page.evaluate(
    ([since, place]) => {
      const changes = new MutationObserver(() => {
        changes.disconnect()
        window.toFrame(window.last[since])
      })
      changes.observe(document.querySelector(place)!, { childList: true, subtree: true, characterData: true })
    },
    [since, place] as const,
  )
  await act()
  return measured(page)
}

const order = (order_id: number) => ({
  ...{ order_id, order_status: 'ABCD'[order_id % 4], payment_status: 'AC'[order_id % 2], ship_status: 'A' },
  ...{ order_date: '2026-12-23 10:00:00', ship_type: 'kavo12', ship_name: `陳大文 ${order_id}`, ver: 3 },
  ...{
    ship_tel: `6600${order_id}`,
    user_email: `m${order_id}@member.test`,
    sale_type: 'online',
    total_price: order_id,
  },
})

/** Makes the next list of orders a long one. */
function planOrders(page: Page) {
  const vela_order_list = Array.from({ length: 500 }, (_, at) => order(8000 + at))
  const reply = { total_vela_order: 500, vela_order_list, shiptype: [], store_id: 1536 }
  const planned = { todo: 'getshoporderlist', status: 200, reply }
  return fetch(new URL('/stand-in/next', page.url()), { method: 'POST', body: JSON.stringify(planned) })
}

/** A customer display on a device of its own, as slow as the till's. */
async function openDisplay(page: Page): Promise<Page> {
  const browser = page.context().browser()!
  const display = await (await browser.newContext({ baseURL: new URL(page.url()).origin })).newPage()
  await display.addInitScript(instruments)
  await display.goto('/login_c.html')
  await display.fill('#email', 'cashier@shop.test')
  await display.fill('#password', 'demo')
  await display.click('#login_btn')
  await expect(display.locator('#cloud_btn')).toHaveText(/^\d{5}$/)
  await page.click('#cloud_btn')
  await page.fill('#ipadcodes', (await display.textContent('#cloud_btn'))!.trim())
  await page.click('#connect_ipad')
  await expect(page.locator('#m_cloud')).toBeHidden()
  await slowDown(display)
  await display.waitForTimeout(3000)
  return display
}

/** Measures from a tap at the till to the frame on the display, by their shared clock. */
async function onDisplay(page: Page, display: Page): Promise<number> {
  await display.evaluate(() => {
    const changes = new MutationObserver(() => {
      changes.disconnect()
      window.toFrame(-performance.timeOrigin)
    })
    changes.observe(document.querySelector('#grandtotal')!, { childList: true, characterData: true, subtree: true })
  })
  await press(page, '.card:nth-child(3) .picture')
  const shown = (await measured(display))!
  return shown - (await page.evaluate(() => performance.timeOrigin + window.last.tap))
}

/** Sells the cart without the service while many orders wait, and leaves everything as it was for the next round. */
async function sellOffline(page: Page): Promise<number | undefined> {
  const cart = await page.evaluate(() => {
    const { show_cart_data } = localStorage
    const cart_list = Object.fromEntries(Object.entries(JSON.parse(show_cart_data)).slice(0, 3))
    const order = (at: number) => ({
      ...{ setrand: `waits${at}`, order_date: '2026-12-23 9:5:3', order_id_offline_key: '20261223' },
      ...{ checkoutprice: '68.00', pay_array: { 現金支付: '68.0' }, cart_list },
    })
    localStorage.order_data = JSON.stringify(Array.from({ length: 500 }, (_, at) => order(at)))
    window.confirm = () => true
    const mode = document.querySelector<HTMLSelectElement>('#offline_mode')!
    mode.value = '1'
    mode.dispatchEvent(new Event('change', { bubbles: true }))
    return show_cart_data
  })
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  await page.waitForTimeout(1000)
  const time = await redrawn(page, 'tap', '#grandtotal', () => press(page, '#gogocheckoutbtn_offline'))
  await page.evaluate((cart) => {
    // Have the page store its waiting orders before they are deleted, not after.
    window.dispatchEvent(new Event('pagehide'))
    localStorage.show_cart_data = cart
    localStorage.removeItem('order_data')
    const opened = indexedDB.open('sales.db')
    opened.onsuccess = () => opened.result.transaction('sales', 'readwrite').objectStore('sales').clear()
  }, cart)
  return time
}

/** Loads the page anew. It stores the gift rules once the catalogue is ready, but only if they are missing. */
async function reopen(page: Page) {
  await page.evaluate(() => localStorage.removeItem('store_discount_product_list'))
  await page.reload({ waitUntil: 'commit' })
  return measured(page)
}

type Measure = (page: Page) => Promise<number | undefined>

/** Measures inside a part of the page, which is opened first unless an earlier measure has left it open. */
const on =
  (part: string, open: Measure, measure: Measure): Measure =>
  async (page) => {
    if (!(await page.locator(part).first().isVisible())) await open(page)
    return measure(page)
  }

const manyHits = search('茶包')
const openDiscounts = tap('#pos [data-dialog=newGroup]')

async function openSheet(page: Page) {
  await page.click('#inventory_order_list')
  return redrawn(page, 'read', '#inventory_item_html', () => page.click('.inventory_order_detail >> nth=0'))
}

async function listOrders(page: Page) {
  await planOrders(page)
  return redrawn(page, 'read', '#order_list', () => page.click('#order_history_btn'))
}

/** What is measured, the most that it may take, and how. Each runs once a round, in this order. */
const measures: [name: string, most: number, run: Measure][] = [
  [
    'page opened → ready to search and scan',
    1000,
    async (page) => {
      await page.evaluate(() => sessionStorage.setItem('whole', '1'))
      const time = await reopen(page)
      await page.evaluate(() => sessionStorage.removeItem('whole'))
      return time
    },
  ],
  ['catalogue read → ready to search and scan', 250, reopen],
  ['search with 2,500 hits → first results', 100, manyHits],
  ['tap on a tile → next frame', 100, on('.card', manyHits, tap('.card:nth-child(2) .picture'))],
  [
    'tap on a tile → its line in a cart of 100',
    150,
    on('.card', manyHits, (page) =>
      redrawn(page, 'tap', '#cartarea', () => press(page, '.card:nth-child(3) .picture')),
    ),
  ],
  ['dialog opened over a cart of 100 → next frame', 100, openDiscounts],
  ['dialog closed → next frame', 100, on('#newGroup', openDiscounts, tap('#newGroup [data-close]'))],
  ['search with 60 hits → first results', 100, search('武夷山水仙')],
  ['search with 1 hit → its tile', 100, search('武夷山水仙 82 號')],
  ['keyword with 2,500 hits → first results', 100, tap('.savekeywordarea .setsitem:text("罐裝")')],
  [
    'category with 1,250 hits → first results',
    100,
    async (page) => {
      await page.click('#categorymenu')
      return tap('#tree [cgid=c11]')(page)
    },
  ],
  [
    'code scanned → request for its line sent',
    50,
    async (page) => {
      await scan(page, '4890000101014')
      await page.waitForTimeout(1500)
      return page.evaluate(() => window.last.asked - window.last.scan)
    },
  ],
  [
    'new prices read → all 100 lines of the cart redrawn',
    100,
    (page) => redrawn(page, 'read', '#cartarea', () => page.click('#pricechg_btn')),
  ],
  ['stock-take sheet with 5,000 lines read → ready to count', 500, openSheet],
  [
    'code scanned on that sheet → counted and shown',
    50,
    on('#inventory_search', openSheet, (page) =>
      redrawn(page, 'scan', '#inventory_last', () => scan(page, '4890000101014')),
    ),
  ],
  ['500 orders read → first of them', 100, listOrders],
  [
    'letter typed into their filter → those that it leaves',
    50,
    on('#searchorderinfos', listOrders, (page) =>
      toFrame(page, 'keypress', () => page.locator('#searchorderinfos').pressSequentially('3')),
    ),
  ],
  ['tap that pays offline, 500 orders waiting → done', 300, sellOffline],
]

/** How many bytes the sales screen's scripts take on the network. */
function scriptSize(): number {
  const wanted = [...readFileSync('dist/index.html', 'utf8').matchAll(/assets\/[\w-]+\.js/g)].map(([path]) => path)
  const packed = [...new Set(wanted)].map((path) => gzipSync(readFileSync(`dist/${path}`)).length)
  return packed.reduce((sum, size) => sum + size, 0)
}

const median = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!

test('the sales screen on an old tablet, with 5,000 products', async ({ page }) => {
  await compareWithTablet(page)
  await page.addInitScript(instruments)
  // Only the keys’ times tell where a code begins.
  await keepKeyTimes(page)
  await openSale(page)
  await page.fill('#search_input', '罐裝')
  await page.click('#searchtag_btn')
  await page.click('#savekeyword')
  await page.keyboard.press('Escape')
  await page.hover('#search_result')
  await expect(async () => {
    await page.mouse.wheel(0, 5000)
    expect(await page.locator('.card').count()).toBeGreaterThan(110)
  }).toPass()
  await page.evaluate(() => {
    const tiles = [...document.querySelectorAll<HTMLElement>('.card:not(.soldoutclass) .addtoclass')]
    for (const tile of tiles.slice(0, 98)) tile.click()
  })
  // With its gifts, the cart has 100 lines.
  await expect(page.locator('#cartarea > li').nth(97)).toBeAttached({ timeout: 60_000 })

  await page.click('#inventory_order_list')
  await page.click('[data-dialog=inventory_add]')
  await page.click('#inventory_add_btn')
  await expect(page.locator('.inventory_order_detail')).toHaveCount(5)

  await slowDown(page)
  const chosen = measures.filter(([name], i) => i === 0 || wanted.test(name))
  const times = chosen.map((): number[] => [])
  for (let round = 0; round < rounds; round++) {
    for (const [i, [, , run]] of chosen.entries()) {
      times[i]!.push((await run(page))!)
      // Work that one measure has put off mustn't slow down the next.
      await page.waitForTimeout(500)
    }
  }

  const [shown, onDisplays] = ['tap on a tile → shown on the customer display', [] as number[]]
  if (wanted.test(shown)) {
    // This comes last: beside a second page, everything takes longer.
    await page.reload()
    await manyHits(page)
    const display = await openDisplay(page)
    while (onDisplays.length < rounds) onDisplays.push(await onDisplay(page, display))
  }

  const row = (name: string, most: number, times: number[]) =>
    `  ${name.padEnd(54)}${median(times).toFixed(0).padStart(5)} ms${String(most).padStart(8)}`
  const rows = chosen.map(([name, most], i) => row(name, most, times[i]!))
  if (onDisplays.length) rows.push(row(shown, 300, onDisplays))
  console.log(
    `
Medians of ${rounds} rounds at 1/${slower.toFixed(1)} of this machine's speed, and the most that each may take:

${rows.join('\n')}

  ${'script of the sales screen, gzipped'.padEnd(54)}${(scriptSize() / 1000).toFixed(0).padStart(5)} kB${'150'.padStart(8)}
`,
  )
})
