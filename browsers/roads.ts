/*
 * Plays whole sales in the browser that the Playwright project names, and checks what the shop
 * received or what the screen shows. The `till` fixture signs in and hands over a sales screen
 * that is ready; the tests then tap and type through `Browser`, and read the result from the page
 * or from `shop`. A function given to `till.run` travels as text, so it can use its arguments and
 * the page's globals, but no variable from here. `scan` and `pay` take the number of lines in the
 * cart as their signal to go on.
 */
import { assam, darjeeling, expect, puerh, type ShopHandle, test as shopTest } from '../e2e/shop.ts'
import { pause } from '../src/lib/wait.ts'
import { Browser } from './browser.ts'

const test = shopTest.extend<{ till: Browser; staff: string }>({
  staff: ['cashier', { option: true }],
  // biome-ignore lint/correctness/noEmptyPattern: without the page that Playwright would open for them
  boxes: async ({}, use) => use([]),
  // The profile lies in the test's own output folder, so no cart or setting comes over from
  // another test.
  till: async ({ server, staff }, use, info) => {
    const till = await Browser.start(info.project.name, info.outputPath('profile'))
    await till.open(`${server}/login.html`)
    await till.run(() => localStorage.setItem('warehouse_id', '11'))
    await till.tap('#email')
    await till.type(`${staff}@shop.test`)
    await till.tap('#password')
    await till.type('demo\n')
    // The page stores this key once the catalogue is ready. A test that began earlier would race
    // the loading.
    await expect.poll(() => till.run(() => localStorage.getItem('store_discount_product_list'))).toBeTruthy()
    await use(till)
    await till.quit()
  },
})

const bottle = '4890000207013'

const lines = (till: Browser) => till.run(() => document.querySelectorAll('#cartarea .cartitem').length)

/**
 * `after` counts the lines before the code, which must add exactly one: with 1, this waits for one
 * line, types, and waits for two. A code that only raised a quantity would fail, and so would a
 * cart that a reload has emptied.
 */
async function scan(till: Browser, code: string, after: number): Promise<void> {
  await expect.poll(() => lines(till)).toBe(after)
  await till.type(`${code}\n`)
  await expect.poll(() => lines(till)).toBe(after + 1)
}

async function pay(till: Browser, order = '#gogocheckoutbtn'): Promise<void> {
  await till.tap('#gocheckout')
  await till.tap('[datatext=現金支付]')
  await till.tap(order)
  await till.tap('.modal-overlay .btn-ok')
  // The cart empties when the sale is done, so the orders can be read from here on.
  await expect.poll(() => lines(till)).toBe(0)
}

/**
 * Gives one price per order, so comparing the whole list also catches a missing or an extra order.
 */
const sold = async (shop: ShopHandle) => (await shop.orders()).map(({ fields }) => fields.checkoutprice)

/** Scrolls a list, and gives the controls outside it that can't be tapped, since hidden rows cover them. */
const covered = (list: string, share: number) => {
  const { scrollHeight, clientHeight } = document.querySelector(list)!
  // With 2000 pixels of content in a list 500 high, a share of 0.3 scrolls to 450.
  document.querySelector(list)!.scrollTo(0, (scrollHeight - clientHeight) * share)
  // A text never equals the empty list that the tests expect, so a list too short to scroll can't
  // pass unnoticed.
  if (scrollHeight <= clientHeight) return 'Nothing to scroll'
  return [...document.querySelectorAll('button, input')].flatMap((control) => {
    const { x, y, width, height } = control.getBoundingClientRect()
    // Hidden controls have no width and are skipped. A middle outside the window hits no element,
    // and doesn't count either.
    const there = width && document.elementFromPoint(x + width / 2, y + height / 2)?.closest(list)
    return there && !there.contains(control) ? control.id || control.className : []
  })
}

for (const [device, width, height] of [
  ['phone', 390, 620],
  ['tablet', 1024, 620],
] as const) {
  test(`a ${device} sells what is tapped, and nothing that has scrolled out of sight`, async ({ till, shop }) => {
    await till.resize(width, height)
    await till.tap('#search_input')
    await till.type('茶\n')
    // An id that begins with a digit is no valid `#` selector, hence the attribute.
    for (const product of [11011, 11012, 11031, 11051, 11052, 11061]) await till.tap(`[id="${product}"]`)
    await expect.poll(() => lines(till)).toBe(6)
    for (const share of [0.3, 0.5, 0.7]) expect(await till.run(covered, '#products', share)).toEqual([])
    if (device === 'phone') await till.tap('.to-cart')
    for (const share of [0.3, 0.5, 0.7]) expect(await till.run(covered, '#cart_area', share)).toEqual([])
    await pay(till)
    expect(await sold(shop)).toEqual(['361.00'])
  })
}

test('a till that loses the network and is loaded anew sells on, and takes its sales to the shop', async ({
  till,
  shop,
}) => {
  await scan(till, assam, 0)
  // The page stores the catalogue on the device once it has nothing else to do.
  await pause(1000)
  await shop.cutOff(true)
  await till.reload()
  await till.tap('#sell_offline')
  await scan(till, puerh, 1)
  await pay(till, '#gogocheckoutbtn_offline')
  await shop.cutOff(false)
  await till.reload()
  await till.tap('#upload_waiting')
  await till.tap('.modal-overlay .btn-ok')
  const waiting = () => document.getElementById('get_orderdetail_offline')!.dataset.count
  await expect.poll(() => till.run(waiting)).toBe('')
  expect(await sold(shop)).toEqual(['248.00', '248.00'])
})

test('staff who leave the till for another page and come back sell on', async ({ till, server, shop }) => {
  await scan(till, assam, 0)
  // Marks this copy of the page. The title changes back only when the page is loaded anew, and a
  // code typed before that could be lost with the old copy.
  await till.run(() => {
    document.title = 'left'
  })
  await till.open(`${server}/paper.html`)
  await till.run(() => history.back())
  // WebKit shows the page as it was left, and only then loads it anew.
  await expect.poll(() => till.run(() => document.title)).toContain('Sale')
  await scan(till, darjeeling, 1)
  await pay(till)
  expect(await sold(shop)).toEqual(['198.00'])
})

test('a reload in the middle of a sale loses nothing, and the next code is a product', async ({ till, shop }) => {
  await scan(till, assam, 0)
  await till.tap('#inputmyids')
  // No Enter follows, so the digits are still in the field at the reload. If they came back and
  // joined the next code, no second line would appear.
  await till.type('66')
  await till.reload()
  await scan(till, darjeeling, 1)
  await pay(till)
  expect(await sold(shop)).toEqual(['198.00'])
})

test('a typed quantity replaces the old one, whether or not its field was tapped', async ({ till, shop }) => {
  await scan(till, assam, 0)
  await till.tap('.cartitem .picture')
  await till.type('3')
  await till.tap('#chgcartqtybtn')
  await expect.poll(() => till.run(() => document.querySelector('.cartitem .picture b')!.textContent)).toBe('3')
  await till.tap('.cartitem .picture')
  // The second entry must leave 2, not 52: two at 68.00 make the 136.00 below.
  for (const quantity of ['5', '2']) {
    await till.tap('#cnewqtys')
    await till.type(quantity)
  }
  await till.tap('#chgcartqtybtn')
  await pay(till)
  expect(await sold(shop)).toEqual(['136.00'])
})

async function typeOnKeypad(till: Browser, field: string, text: string): Promise<void> {
  await till.tap(field)
  for (const key of [...text, 'accept']) await till.tap(`#keypad [data-key="${key}"]`)
}

test('an expense that is typed anew on the keypad replaces the old one', async ({ till }) => {
  for (const opener of ['[data-navigation-target=reportarea]', '#r_todaylist', '[data-dialog=r_ol_moneyout]'])
    await till.tap(opener)
  // The field must end at 20, not 3020.
  for (const amount of ['30', '20']) await typeOnKeypad(till, '#payout_amount', amount)
  expect(await till.run(() => (document.getElementById('payout_amount') as HTMLInputElement).value)).toBe('20')
})

test('a scanned code adds no digit to the cash that was typed on the keypad', async ({ till }) => {
  await scan(till, assam, 0)
  await till.tap('#gocheckout')
  await typeOnKeypad(till, '#payamtinput', '500')
  // The payment is still open here. The code must become a second line and leave the 500 alone:
  // 500 less 198 gives the 302.00 below.
  await scan(till, darjeeling, 1)
  await till.tap('[datatext=現金支付找續]')
  await expect.poll(() => till.run(() => document.getElementById('returnmoney')!.textContent)).toContain('302.00')
})

// The word "mouse" in this title keeps the test out of the chromium-83 project, whose `grepInvert`
// looks for it.
test('a product is sold though the mouse slips on its picture', async ({ till }) => {
  await till.tap('#search_input')
  await till.type('茶\n')
  await till.tap('[id="11011"] .picture', 40)
  await expect.poll(() => lines(till)).toBe(1)
})

/** The names of products that lie on what stands below them. */
const overlapping = () =>
  [...document.querySelectorAll('.card, .line')].flatMap((row) => {
    const name = document.createRange()
    // A range measures the text itself, which can reach beyond the box of its element.
    name.selectNodeContents(row.querySelector('[data-sub_id], .name')!)
    const below = row.querySelector('.on0, .about')!
    // One pixel of overlap is allowed, for fractions in the layout. The name is returned so that a
    // failure tells which product it was.
    return name.getBoundingClientRect().bottom > below.getBoundingClientRect().top + 1 ? name.toString().trim() : []
  })

test('names lie on nothing once the screen is narrower or turned', async ({ till }) => {
  await till.resize(1280, 768)
  await scan(till, bottle, 0)
  await till.resize(1024, 768)
  expect(await till.run(overlapping)).toEqual([])
  await till.tap('#search_input')
  await till.type('茶\n')
  // Without tiles, the next check would find no overlap and pass for nothing.
  await expect.poll(() => till.run(() => document.querySelectorAll('.card').length)).toBeGreaterThan(20)
  await till.resize(768, 1024)
  expect(await till.run(overlapping)).toEqual([])
})

test.describe('an owner', () => {
  // Replaces the fixture's default, so `till` signs in with the owner's account.
  test.use({ staff: 'owner' })

  test('sees each order for the parcel lockers, and none lies on the next one', async ({ till }) => {
    await till.resize(447, 780)
    await till.tap('[data-menu]')
    await till.tap('#tolvane_btn')
    const rows = () =>
      [...document.querySelectorAll('#tolvane_B_list > li')].map((row) => row.scrollHeight <= row.clientHeight)
    // Content taller than its row would spill onto the next. Nine values are expected, so a list
    // still empty or incomplete doesn't pass.
    await expect.poll(() => till.run(rows)).toEqual(Array(9).fill(true))
  })
})
