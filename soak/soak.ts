import type { Page } from '@playwright/test'
import { expect, openSale, type ShopHandle, signIn, test } from '../e2e/shop.ts'
import { stock } from '../service/catalogue.ts'
import { Shop } from '../service/shop.ts'

/**
 * Plays random days at the counter and compares what customers paid for with the orders that the shop has: each sale
 * once, for its own goods and amount. `SEED=7 ROUNDS=50 npm run soak`; a day that fails is played again by its seed.
 */
const seed = Number(process.env.SEED ?? Date.now() % 1_000_000)
const rounds = Number(process.env.ROUNDS ?? 20)
const customers = 6

/** Products that a tap sells, some of them for a consignor, some with quantity prices. */
const products = stock(new Shop(), '11')
  .filter(({ package_val, super_option_val, item_type }) =>
    [package_val, super_option_val, item_type].every((one) => !Number(one)),
  )
  .filter((_, i) => i % 5 === 0)
  .map(({ sub_barcode }) => sub_barcode)
const members = ['66000128', '66000204', '66000311']

type Goods = Record<string, number>
interface Sale {
  total: string
  goods: Goods
}

function dice(state: number) {
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), 1 | state)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }
  return {
    upTo: (n: number) => Math.floor(next() * n),
    one: <T>(of: readonly T[]): T => of[Math.floor(next() * of.length)]!,
    chance: (share: number) => next() < share,
  }
}

const goodsOf = (lines: Record<string, Record<string, unknown>>): Goods => {
  const goods: Goods = {}
  for (const { stock_id, item_qty, discount_product } of Object.values(lines)) {
    if (Number(discount_product) !== 1) goods[`${stock_id}`] = (goods[`${stock_id}`] ?? 0) + Number(item_qty)
  }
  return goods
}
const written = ({ total, goods }: Sale) => `${total} ${JSON.stringify(Object.entries(goods).sort())}`

class Till {
  readonly page: Page
  readonly shop: ShopHandle
  readonly boxes: string[]
  readonly log: string[] = []
  constructor(page: Page, shop: ShopHandle, boxes: string[]) {
    this.page = page
    this.shop = shop
    this.boxes = boxes
  }

  /** Nothing is under way any more. */
  async settled(): Promise<void> {
    await this.page.waitForLoadState()
    const isCalm = () => !document.querySelector('.indicator-lite, .preloader-overlay, .settling')
    await this.page.waitForFunction(isCalm)
    // One request follows from the answer to another.
    await this.page.waitForTimeout(60)
    await this.page.waitForFunction(isCalm)
  }
  stored = (key: string) => this.page.evaluate((key) => localStorage.getItem(key) ?? '', key)
  goods = async (): Promise<Goods> => goodsOf(JSON.parse((await this.stored('show_cart_data')) || '{}'))
  total = async () => ((await this.page.textContent('#grandtotal')) ?? '').replace(/[^\d.-]/g, '')
  click = (selector: string) =>
    this.page.evaluate((selector) => document.querySelector<HTMLElement>(selector)?.click(), selector)

  async tap(id: string): Promise<void> {
    this.log.push(`tap ${id}`)
    await this.page.fill('#search_input', id)
    await this.page.evaluate(() => document.querySelector<HTMLInputElement>('#search_input')!.select())
    await this.page.press('#search_input', 'Enter')
  }

  async attach(member: string): Promise<void> {
    this.log.push(`member ${member}`)
    await this.page.evaluate((member) => {
      const field = document.querySelector<HTMLInputElement>('#inputmyid')!
      field.value = member
      field.dispatchEvent(new Event('change', { bubbles: true }))
    }, member)
    await this.settled()
  }

  async discount(percent: number): Promise<void> {
    this.log.push(`discount ${percent}`)
    await this.click('[data-dialog=newGroup]')
    await this.page.evaluate((percent) => {
      document.querySelector<HTMLInputElement>('#discount_p')!.value = String(percent)
      document.querySelector<HTMLElement>('#discount_ok')!.click()
    }, percent)
  }

  async remove(): Promise<void> {
    this.log.push('remove a line')
    await this.click('.cartitem .qremove_item')
  }

  async reload(): Promise<void> {
    this.log.push('reload')
    await this.page.reload()
    await this.page.waitForFunction(() => document.querySelector('.setshopname')?.textContent)
    await this.settled()
  }

  async park(): Promise<void> {
    this.log.push('park')
    await this.click('#save_cart')
    await expect(this.page.locator('.cartitem')).toHaveCount(0)
    await this.settled()
  }

  async takeUp(which: number): Promise<void> {
    this.log.push(`take up ${which}`)
    await this.click('#savecart_btn')
    await this.click(`.opensetcart[data-kvalue="${which}"]`)
    await expect(this.page.locator('.cartitem').first()).toBeVisible()
    await this.settled()
  }

  /** Pays all in one or two ways and hands the order in. Gives what was sold, and whether the till says that it stands. */
  async pay(way: string, part = 0): Promise<{ sale: Sale; stands: boolean }> {
    await this.settled()
    await this.click('#gocheckout')
    await this.settled()
    if (await this.page.locator('#gogocheckoutbtn').isHidden()) {
      if (part) {
        await this.page.fill('#payamtinput', String(part))
        await this.click('[datatext=信用卡]')
      }
      if (await this.page.locator('#gogocheckoutbtn').isHidden()) await this.click(`[datatext="${way}"]`)
    }
    await expect(this.page.locator('#gogocheckoutbtn')).toBeVisible()
    const sale = { total: await this.total(), goods: await this.goods() }
    this.log.push(`pay ${written(sale)} ${way} ${part || ''}`)
    await this.click('#gogocheckoutbtn')
    await this.page.waitForFunction(() => !document.body.matches('.submitting'))
    await this.settled()
    return { sale, stands: (await this.page.locator('.cartitem').count()) === 0 }
  }
}

for (let round = 0; round < rounds; round++) {
  test(`day ${seed + round}`, async ({ page, shop, boxes }) => {
    const random = dice(seed + round)
    const till = new Till(page, shop, boxes)
    const paid: Sale[] = []
    /** Codes of sales whose customer left after an answer was lost: they may stand or not. */
    const left = new Set<string>()
    await openSale(page)
    await till.settled()
    try {
      for (let customer = 0; customer < customers; customer++) {
        till.log.push(`— customer ${customer + 1}`)
        await expect(page.locator('#mem_name')).toHaveText(/Walk in/)
        expect(await till.goods()).toEqual({})
        if (random.chance(0.3))
          await shop.next({ todo: random.one(['get_wholesale_price', 'update_cart']), delay: 700 })
        if (random.chance(0.3)) await till.attach(random.one(members))
        for (let taps = 1 + random.upTo(4); taps; taps--) await till.tap(random.one(products))
        await till.settled()
        if (random.chance(0.3)) await till.attach(random.one(members))
        if (random.chance(0.2)) await till.discount(random.one([5, 10, 100]))
        if (random.chance(0.15)) await till.remove()
        if (random.chance(0.15)) await till.reload()
        await till.settled()
        const goods = await till.goods()
        if (!Object.keys(goods).length) {
          await till.click('#cleancart')
          continue
        }

        if (random.chance(0.2)) {
          await till.park()
          continue
        }
        const held = JSON.parse((await till.stored('savecartlist')) || '[]').length
        if (held && random.chance(0.3)) {
          // The customer before changed their mind, and the one who waited is served.
          await till.takeUp(held - 1)
        }

        const fate = random.one(['', '', '', 'lost', 'lost', 'refused'])
        if (fate)
          await shop.next({
            todo: 'checkout_pos_v4',
            ...(fate === 'lost' ? { lost: true } : { status: 400, reply: { msg: '未開倉' } }),
          })
        const way = random.one(['現金支付', '信用卡', '支付寶'])
        // The first time tells what the customer pays for: what is sent again is the same sale.
        let { stands, sale } = await till.pay(way, random.chance(0.2) ? 10 : 0)
        for (let tries = 0; !stands && tries < 6; tries++) {
          const next = random.one(['again', 'again', 'reload', 'park', 'leave', 'staff'])
          till.log.push(`not accepted (${fate}): ${next}`)
          if (next === 'leave') {
            left.add(await till.stored('setrand'))
            const refused = JSON.parse((await till.stored('refused_order')) || 'null')
            if (refused) left.add(String(refused.order?.setrand))
            await till.click('#cleancart')
            await till.settled()
            break
          }
          if (next === 'reload') await till.reload()
          if (next === 'park') {
            await till.park()
            const list = JSON.parse(await till.stored('savecartlist')).length
            await till.takeUp(list - 1)
          }
          if (next === 'staff') {
            await till.click('#logout_btn')
            await page.waitForURL(/login\.html/)
            await signIn(page)
            await till.settled()
            if (!Object.keys(await till.goods()).length) break
          }
          // An order that the service has clearly refused is an ordinary cart again, sold as it is by then.
          const isKnown = await till.stored('refused_order')
          const again = await till.pay(way)
          stands = again.stands
          if (!isKnown) sale = again.sale
        }
        if (stands) paid.push(sale)
      }
      await till.settled()

      const orders = await shop.orders()
      const sales = new Map<string, Sale>()
      for (const { fields } of orders) {
        const code = String(fields.setrand)
        const goods = goodsOf(fields.cart_list as never)
        const sale = sales.get(code) ?? { total: Number(fields.checkoutprice).toFixed(2), goods: {} }
        for (const id in goods) sale.goods[id] = (sale.goods[id] ?? 0) + goods[id]!
        sales.set(code, sale)
      }
      const sold = [...sales].filter(([code]) => !left.has(code)).map(([, sale]) => written(sale))
      expect(sold.sort()).toEqual(paid.map(written).sort())
    } catch (error) {
      console.log(`day ${seed + round}:\n  ${till.log.join('\n  ')}\n  boxes: ${boxes.slice(-4).join(' | ')}`)
      throw error
    }
  })
}
