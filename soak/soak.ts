import type { Browser, Page } from '@playwright/test'
import {
  acceptBoxes,
  expect,
  findOrder,
  openSale,
  press,
  type ShopHandle,
  signIn,
  test,
  typeAnswer,
} from '../e2e/shop.ts'
import { findMember } from '../service/members/members.ts'
import { objections } from '../service/orders/objections.ts'
import { stock } from '../service/products/catalogue.ts'
import { Shop } from '../service/shop.ts'
import type { StockRecord } from '../src/sale/types.ts'

/**
 * Plays random days at the counter and compares what customers paid for with the orders that the shop has: each sale
 * once, for its own goods and amount. `SEED=7 ROUNDS=50 npm run soak`; a day that fails is played again by its seed.
 */
const seed = Number(process.env.SEED)
const rounds = Number(process.env.ROUNDS ?? 20)
const customers = 6

const sample = new Shop()
/** Every fifth product, and all with cents in the price or from a consignor. A scan sells them without a question. */
const products = stock(sample, '11')
  .filter(({ package_val, super_option_val, item_type }) =>
    [package_val, super_option_val, item_type].every((one) => !Number(one)),
  )
  .filter(({ sub_barcode: code }, _, all) => all.filter(({ sub_barcode }) => sub_barcode === code).length === 1)
  .filter(({ shop_price0, cs_id }, i) => i % 5 === 0 || Number(shop_price0) % 1 || Number(cs_id))
const members = ['66000128', '66000204', '66000311']

type Goods = Record<string, number>
interface Sale {
  total: string
  member: string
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
const sorted = (goods: Goods) => JSON.stringify(Object.entries(goods).sort())
const written = ({ total, member, goods }: Sale) => `${total} ${member} ${sorted(goods)}`

const query = '?terminal=simulated'

class Till {
  staff = 'cashier@shop.test'
  /** Goods in the cart that are the next customer's. */
  waiting: Goods = {}
  offline = false
  /** The discounts of this customer: nobody else may get them. */
  given: string[] = []
  /** The goods of each cart that was parked. */
  readonly parked: string[] = []
  page: Page
  readonly shop: ShopHandle
  readonly boxes: string[]
  readonly log: string[] = []
  constructor(page: Page, shop: ShopHandle, boxes: string[]) {
    this.page = page
    this.shop = shop
    this.boxes = boxes
  }

  /** Waits until nothing is under way any more. */
  async settled(): Promise<void> {
    await this.page.waitForLoadState()
    const isCalm = () => !document.querySelector('.indicator-lite, .preloader-overlay, .settling')
    await this.page.waitForFunction(isCalm)
    // One request follows from the answer to another.
    await this.page.waitForTimeout(60)
    await this.page.waitForFunction(isCalm)
  }
  stored = (key: string) => this.page.evaluate((key) => localStorage.getItem(key) ?? '', key)
  record = async (key: string) => JSON.parse((await this.stored(key)) || 'null') ?? {}
  goods = async (): Promise<Goods> => goodsOf(await this.record('show_cart_data'))
  member = () => this.page.inputValue('#mem_id')
  total = async () => ((await this.page.textContent('#grandtotal')) ?? '').replace(/[^\d.-]/g, '')
  click = (selector: string) =>
    this.page.evaluate((selector) => document.querySelector<HTMLElement>(selector)?.click(), selector)

  async choose(select: string, choice: string): Promise<void> {
    this.log.push(`choose ${choice} in ${select}`)
    await this.page.evaluate(
      ([select, choice]) => {
        const field = document.querySelector<HTMLSelectElement>(select!)!
        field.value = choice!
        field.dispatchEvent(new Event('change', { bubbles: true }))
      },
      [select, choice],
    )
    await this.settled()
  }

  async tap({ sub_barcode }: StockRecord): Promise<void> {
    this.log.push(`tap ${sub_barcode}`)
    await this.page.fill('#search_input', sub_barcode)
    await this.page.evaluate(() => document.querySelector<HTMLInputElement>('#search_input')!.select())
    await press(this.page, 'Enter')
  }

  /** If nobody has this phone, the sale keeps its member. */
  async attach(phone: string): Promise<void> {
    const before = await this.member()
    this.log.push(`member ${phone}`)
    await this.page.evaluate((phone) => {
      const field = document.querySelector<HTMLInputElement>('#inputmyid')!
      field.value = phone
      field.dispatchEvent(new Event('change', { bubbles: true }))
    }, phone)
    await this.settled()
    expect(await this.member()).toBe(findMember(sample, phone)?.id ?? before)
  }

  async discount(percent: number): Promise<void> {
    this.log.push(`discount ${percent}`)
    this.given.push(`${percent}%`)
    await this.click('[data-dialog=newGroup]')
    await this.page.evaluate((percent) => {
      document.querySelector<HTMLInputElement>('#discount_p')!.value = String(percent)
      document.querySelector<HTMLElement>('#discount_ok')!.click()
    }, percent)
  }

  async coupon(code: string): Promise<void> {
    this.log.push(`coupon ${code}`)
    this.given.push(code)
    await this.page.evaluate(
      (text) => {
        const field = document.querySelector<HTMLInputElement>('#discount_coupon')!
        field.value = text
        field.dispatchEvent(new Event('change', { bubbles: true }))
      },
      JSON.stringify({ code, token: '' }),
    )
    await this.settled()
  }

  /** The discounts on ordinary goods, by staff and by coupon. */
  async off(): Promise<string[]> {
    const { discounts, coupons } = await this.record('open_sale')
    const { discount_type, 'discount-percent': percent } = discounts?.['0'] ?? {}
    const own = discount_type === '0' && Number(percent) > 0 ? [`${percent}%`] : []
    return [...own, coupons?.['0']?.coupon_code].filter(Boolean)
  }

  /** Sells a cup that is partly paid with points. */
  async redeem(): Promise<void> {
    this.log.push('redeem')
    await this.click('.setsitem_pt')
    await this.page.click('.item_pt_modal >> text=琺瑯旅行杯')
    await this.page.locator('#slider2').press('ArrowRight')
    await this.click('#item_pt_add')
    await this.settled()
  }

  /**
   * Takes goods of an order back, as many as its customer still has. What is in the cart is sold in exchange. Gives false if
   * nothing of the order is left.
   */
  async takeBack(number: string): Promise<boolean> {
    this.log.push(`take back of ${number}`)
    await findOrder(this.page, number)
    await this.click('#return_product')
    const dialog = this.page.locator('#orderproductModal')
    await expect(dialog).toBeVisible()
    const left = await dialog.locator('[data-key]').count()
    if (left) {
      const key = await dialog.locator('[data-key]').first().getAttribute('data-key')
      await this.click('.select_return_product_checkbox')
      await this.click('#other_fee_use')
      await this.click('#return_product_btn')
      await expect(dialog).toBeHidden()
      await this.settled()
      expect(Object.keys(await this.record('show_cart_data'))).toContain(key)
    } else await this.click('#orderproductModal header [data-close]')
    await this.click('[data-navigation-target=chat]')
    return left > 0
  }

  /** The page in the old tab still finishes what it has begun. */
  async openTab(): Promise<void> {
    this.log.push('another tab')
    this.page = await this.page.context().newPage()
    await acceptBoxes(this.page, (text) => this.boxes.push(text))
    await this.page.goto(`/index.html${query}`)
    await this.page.waitForFunction(() => document.querySelector('.setshopname')?.textContent)
    await this.settled()
  }

  async sellOffline(offline: boolean): Promise<void> {
    this.log.push(offline ? 'the network goes' : 'the network is back')
    this.offline = offline
    await this.shop.cutOff(offline)
    await this.choose('#offline_mode', String(Number(offline)))
  }

  async upload(): Promise<void> {
    if (!(await this.page.locator('#upload_waiting').isVisible())) return
    this.log.push('upload')
    await this.click('#upload_waiting')
    await expect(this.page.locator('#get_orderdetail_offline')).toHaveAttribute('data-count', '')
    await this.settled()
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
    this.parked.push(sorted(await this.goods()))
    await this.click('#save_cart')
    await expect(this.page.locator('.cartitem')).toHaveCount(0)
    await this.settled()
  }

  /** Goes on with the cart that was parked last. */
  async takeUp(): Promise<void> {
    this.log.push('take up')
    await this.click('#savecart_btn')
    await this.click('#savelistarea li:last-child .opensetcart')
    await expect(this.page.locator('.cartitem').first()).toBeVisible()
    await this.settled()
    expect(this.parked).toContain(sorted(await this.goods()))
  }

  /** Takes a part of the money on the terminal, whose record may get lost, or from a member's credit. */
  async take(how: string): Promise<void> {
    const { page, shop } = this
    this.log.push(`take a part by ${how}`)
    if (how === 'credit') {
      await this.click('#call_voucher_pay')
      await page.fill('#amount', '10.5')
      await page.fill('#inv_id', 'ctoken406')
      await this.click('#search_inv_id')
      await this.settled()
      if (await page.locator('#open_charge').isVisible()) await this.countCredit()
      return this.click('#voucher_payModal header [data-close]')
    }
    await this.click('#call_macaupass_ecr_pay_macaupass')
    if (how === 'wallet') await this.click('#mpecr_simplepay')
    await page.fill('#macaupass_ecr_amount', '10.25')
    await this.click('#macaupass_ecr_sale')
    await shop.hold(how)
    await this.settled()
    while (await page.locator('#open_charge').isVisible()) {
      await this.click('#complete_charge')
      await this.settled()
    }
    await this.click('#macaupass_ecr_payModal header [data-close]')
  }

  /**
   * Answers the till's question whether credit was taken, at once or after a reload. Without a network there is no reload: the new
   * page would no longer sell offline.
   */
  async countCredit(): Promise<void> {
    const payments = (await this.shop.requests('search_qrcode_v2')).length
    if (payments % 2 && !this.offline) {
      await this.reload()
      await this.click('#gocheckout')
    }
    this.log.push(`count V${1000 + payments}`)
    await this.click('#complete_charge')
    await typeAnswer(this.page, `V${1000 + payments}`)
    await this.settled()
  }

  /**
   * Pays all that is left in one or two ways and hands the order in, while codes may be scanned for the next customer.
   * Gives what was sold, and whether the till has accepted the order.
   */
  async pay(
    way: string,
    first = '',
    next: readonly StockRecord[] = [],
    inNewTab = false,
  ): Promise<{ sale: Sale; stands: boolean }> {
    const { page } = this
    const order = this.offline ? '#gogocheckoutbtn_offline' : '#gogocheckoutbtn'
    const isPaid = () => page.locator(order).isVisible()
    await this.settled()
    await this.click('#gocheckout')
    await this.settled()
    // A refused order asks again about credit that staff have counted.
    if (await page.locator('#open_charge').isVisible()) await this.countCredit()
    if (!(await isPaid()) && first && Number(await this.total()) > 20) {
      if (first === 'part') {
        await page.fill('#payamtinput', '10')
        await this.click('[datatext=信用卡]')
      } else await this.take(first)
    }
    if (!(await isPaid())) await this.click(`[datatext="${way}"]`)
    await expect(page.locator(order)).toBeVisible()
    const sale = { total: await this.total(), member: await this.member(), goods: await this.goods() }
    const off = await this.off()
    this.log.push(`pay ${written(sale)} ${way} ${first} ${off}`)
    expect(this.given).toEqual(expect.arrayContaining(off))
    await this.click(order)
    if (next.length || inNewTab) await page.waitForFunction(() => localStorage.refused_order)
    if (inNewTab) await this.openTab()
    for (const product of next) await this.scanForNext(product)
    await page.waitForFunction(() => !document.body.matches('.submitting'))
    if (inNewTab) await this.page.waitForTimeout(300)
    await this.settled()
    return { sale, stands: sorted(await this.goods()) === sorted(this.waiting) }
  }

  /** Scans a code, whatever is on the screen. The page makes the keys itself: a busy machine would be too slow for a reader. */
  async scanForNext({ id, sub_barcode }: StockRecord): Promise<void> {
    this.log.push(`scan ${sub_barcode} for the next customer`)
    this.waiting[id] = (this.waiting[id] ?? 0) + 1
    await this.page.evaluate((code) => {
      for (const key of [...code, 'Enter']) {
        const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
        ;(document.activeElement ?? document.body).dispatchEvent(event)
      }
    }, sub_barcode)
  }

  async signInAs(staff: string): Promise<void> {
    this.log.push(`sign in as ${staff}`)
    this.staff = staff
    await signIn(this.page, staff, query)
    await this.settled()
  }

  /** The same staff member signs in on another device and sells there, which ends the login on this one. */
  async sellElsewhere(browser: Browser, product: StockRecord): Promise<Sale> {
    this.log.push('sell on another device')
    const page = await browser.newPage({ baseURL: this.shop.address })
    await acceptBoxes(page)
    const other = new Till(page, this.shop, [])
    await signIn(page, this.staff)
    await other.settled()
    await other.tap(product)
    const { sale, stands } = await other.pay('現金支付')
    expect(stands).toBe(true)
    await page.close()
    // The page may have noticed the other sign-in already, and be leaving.
    await this.click('#cartarea').catch(() => {})
    await this.page.waitForURL(/login\.html/)
    return sale
  }
}

/** The payments by terminal and by credit, and those that the orders name. Both have to be the same. */
async function payments(shop: ShopHandle): Promise<[taken: string[], spent: string[]]> {
  const taken = (await shop.requests('use_macaupass_ecr')).map(({ return_data }) => JSON.parse(return_data!).INVOICENO)
  const credits = (await shop.requests('search_qrcode_v2')).map((_, at) => `V${1001 + at}`)
  const sales = new Map((await shop.orders()).map(({ fields }) => [fields.setrand, fields]))
  const read = (text: unknown): Record<string, object> => JSON.parse(String(text || '{}'))
  const spent = [...sales.values()].flatMap(({ use_macaupass_ecr_payment_array: terminal, voucher_array: credit }) => [
    ...Object.values(read(terminal)).flatMap(Object.keys),
    ...Object.keys(read(credit)),
  ])
  return [[...new Set(taken), ...credits].sort(), spent.map((code) => code.split('-').at(-1)!).sort()]
}

for (let round = 0; round < rounds; round++) {
  test(`day ${seed + round}`, async ({ page, shop, boxes, browser }) => {
    const random = dice(seed + round)
    const till = new Till(page, shop, boxes)
    const paid: Sale[] = []
    /** Codes of sales whose customer left after an answer was lost: their orders may exist or not. */
    const left = new Set<string>()
    /** The next customer's member, if added before the last order was accepted. */
    let comes = ''
    let cameBack = ''
    await openSale(page, query)
    await till.settled()
    try {
      // Cents are cut off the order, its goods, both or neither.
      await till.choose('#discard_floor', random.one(['0', '1', '2', '3']))
      for (let customer = 0; customer < customers; customer++) {
        till.log.push(`— customer ${customer + 1}`)
        expect([await till.member(), sorted(await till.goods())]).toEqual([comes, sorted(till.waiting)])
        await expect(till.page.locator('#open_charge'), 'a question about the last customer').toBeHidden()
        till.waiting = {}
        till.given = []
        comes = ''
        if (random.chance(0.3))
          await shop.next({ todo: random.one(['get_wholesale_price', 'update_cart']), delay: 700 })
        if (random.chance(0.3)) await till.attach(random.one(members))
        for (let taps = 1 + random.upTo(4); taps; taps--) await till.tap(random.one(products))
        await till.settled()
        if (random.chance(0.3)) await till.attach(random.one(members))
        if (random.chance(0.2)) await till.discount(random.one([5, 10, 100]))
        if (random.chance(0.15)) await till.coupon('TEA10')
        if (random.chance(0.4) && (await till.member()) === '128') await till.redeem()
        if (random.chance(0.1)) await till.click('#pricechg_btn')
        if (random.chance(0.15)) await till.remove()
        if (random.chance(0.15)) await till.reload()
        await till.settled()
        if (!Object.keys(await till.goods()).length) {
          await till.click('#cleancart')
          continue
        }

        if (random.chance(0.2)) {
          await till.park()
          continue
        }
        const held = await till.record('savecartlist')
        if (held.length && random.chance(0.3)) {
          // This customer leaves without buying, and staff go on with a parked cart.
          till.given = []
          if (random.chance(0.3) && held.at(-1).mem_id) await shop.next({ todo: 'nqrc_myid', lost: true })
          await till.takeUp()
        }

        const sold = await shop.orders()
        const brings = sold.length > 0 && random.chance(0.3)
        if (brings) {
          // Some customers only return goods.
          if (random.chance(0.5)) {
            await till.click('#cleancart')
            await till.settled()
          }
          // Some come twice with goods of one order.
          if (!cameBack || random.chance(0.4)) cameBack = random.one(sold).order_no
          if (!(await till.takeBack(cameBack)) && !Object.keys(await till.goods()).length) continue
        }
        if (random.chance(brings ? 0.4 : 0.1)) await till.sellOffline(true)
        // Without a network there are no members, so goods for points leave the cart. It may now be empty.
        if (till.offline && !Object.keys(await till.goods()).length) {
          await till.sellOffline(false)
          continue
        }
        const fate = till.offline ? '' : random.one(['', '', '', 'lost', 'lost', 'refused'])
        const next = !till.offline && random.chance(0.25) ? [random.one(products)] : []
        const inNewTab = !till.offline && random.chance(0.1)
        if (fate || next.length || inNewTab)
          await shop.next({
            todo: 'checkout_pos_v4',
            ...(next.length && { delay: 800 }),
            ...(inNewTab && { delay: 4000 }),
            ...(fate === 'lost' && { lost: true }),
            ...(fate === 'refused' && { status: 400, reply: { msg: '未開倉' } }),
          })
        const way = random.one(['現金支付', '信用卡', '支付寶'])
        const first = random.one(['', '', '', 'part', ...(till.offline ? [] : ['card', 'wallet', 'credit'])])
        const record = { card: 'use_macaupass_ecr', wallet: 'use_macaupass_ecr', credit: 'search_qrcode_v2' }[first]
        if (record && random.chance(0.4)) await shop.next({ todo: record, lost: true })
        // The first attempt decides what the customer pays for. Later attempts send the same sale again.
        let { stands, sale } = await till.pay(way, first, next, inNewTab)
        for (let tries = 0; !stands && tries < 6; tries++) {
          const isKnown = await till.stored('refused_order')
          // After a clear refusal there is no order to repeat: all that is now in the cart is sold together.
          if (!isKnown) till.waiting = {}
          // If the service has surely refused the order, the till keeps the payment with the cart, which then can't be parked.
          const waysOut = isKnown ? ['park', 'leave'] : ['leave']
          const mayLeave = waysOut.filter(() => !brings && (!first || first === 'part'))
          // Orders that are uploaded later don't name payments on the terminal.
          const mayBeOffline = ['card', 'wallet'].includes(first) ? [] : ['offline', 'offline']
          const then = random.one(['again', 'reload', 'next', 'next', 'staff', 'device', ...mayLeave, ...mayBeOffline])
          till.log.push(`not accepted (${fate}): ${then}`)
          if (then === 'leave') {
            if (isKnown) left.add(JSON.parse(isKnown).order.setrand)
            await till.click('#cleancart')
            await till.settled()
            till.waiting = {}
            break
          }
          if (then === 'reload') await till.reload()
          if (then === 'offline') await till.sellOffline(true)
          if (then === 'park') {
            await till.park()
            await till.takeUp()
          }
          if (then === 'next' && isKnown) {
            await till.scanForNext(random.one(products))
            if (random.chance(0.5)) await till.attach(random.one(members))
          }
          if (then === 'staff') {
            await till.click('#logout_btn')
            await till.page.waitForURL(/login\.html/)
            await till.signInAs(random.one(['cashier@shop.test', 'manager@shop.test']))
          }
          if (then === 'device') {
            paid.push(await till.sellElsewhere(browser, random.one(products)))
            await till.signInAs(till.staff)
          }
          if (!Object.keys(await till.goods()).length) {
            till.waiting = {}
            break
          }
          const now = await till.member()
          const again = await till.pay(way)
          stands = again.stands
          if (!isKnown) sale = again.sale
          else if (now !== sale.member) comes = now
        }
        if (stands) paid.push(sale)
        if (till.offline) await till.sellOffline(false)
        if (random.chance(0.5)) await till.upload()
      }
      await till.settled()
      await till.upload()

      const sales = new Map<string, Sale>()
      for (const { fields } of await shop.orders()) {
        expect(fields.drawer_id, 'money that no drawer counts').toBeTruthy()
        const code = String(fields.setrand)
        const goods = goodsOf(fields.cart_list as never)
        const total = Number(fields.checkoutprice).toFixed(2)
        const sale = sales.get(code) ?? { total, member: String(fields.mem_id), goods: {} }
        for (const id in goods) sale.goods[id] = (sale.goods[id] ?? 0) + goods[id]!
        sales.set(code, sale)
      }
      const sold = [...sales].filter(([code]) => !left.has(code)).map(([, sale]) => written(sale))
      expect(sold.sort()).toEqual(paid.map(written).sort())
      const [taken, spent] = await payments(shop)
      expect(spent).toEqual(taken)
      expect(boxes.filter((text) => objections.some(([, zh]) => text.includes(zh)))).toEqual([])
    } catch (error) {
      console.log(`day ${seed + round}:\n  ${till.log.join('\n  ')}\n  boxes: ${boxes.slice(-4).join(' | ')}`)
      throw error
    }
  })
}
