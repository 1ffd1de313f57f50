/*
 * Checks that what staff need next lies within the screen at given sizes and isn't covered. A
 * `Road` brings a page into some state; two tables pair roads with screen sizes, and a loop makes
 * one test of each row. The roads of the first table open the sale themselves and the screen is
 * sized after them, while those of the second start from a page that the test has already sized
 * and opened. The remaining tests look at scrolling, at the gaps on a product's tile and at a
 * phone's keyboard.
 */
import type { Page } from '@playwright/test'
import { stock } from '../service/products/catalogue.ts'
import { Shop } from '../service/shop.ts'
import {
  assam,
  attach,
  changeQuantity,
  darjeeling,
  expect,
  findOrder,
  gap,
  openSale,
  pay,
  press,
  puerh,
  reword,
  type ShopHandle,
  scan,
  search,
  speakEnglish,
  test,
  typeIn,
} from './shop.ts'

/** The shop's own teas that are in stock. */
const teas = stock(new Shop(), '11')
  .filter(({ item_id, cs_id, item_type }) => Number(item_id) < 200 && !Number(cs_id) && !Number(item_type))
  .filter(({ item_qty }) => Number(item_qty) > 0)
  .map(({ sub_barcode }) => sub_barcode)

/**
 * Expects as many cart lines as codes, so the cart must be empty before. Waiting for them keeps
 * the next step from acting on a half-filled cart.
 */
async function sell(page: Page, ...codes: string[]): Promise<void> {
  await scan(page, ...codes)
  await expect(page.locator('.cartitem')).toHaveCount(codes.length)
}

/**
 * The result is ignored, so a road may end with any call. Roads that need no service handle leave
 * the second parameter out.
 */
type Road = (page: Page, shop: ShopHandle) => Promise<unknown>

/**
 * Twenty teas and the pu-erh make the 21 lines. Stands apart from `orderWithoutAnswer` because it
 * needs an open sale with an empty cart, and so can run a second time on the same page.
 */
const loseLongOrder: Road = async (page, shop) => {
  await sell(page, ...teas.slice(0, 20), puerh)
  // The string is there for its length: two letters, so two answers to the checkout are lost. They
  // must be set up before the payment that meets them.
  for (const _ of 'AB') await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await expect(page.locator('.order_is_there')).toHaveCount(2)
}

const orderWithoutAnswer: Road = async (page, shop) => {
  await openSale(page)
  await loseLongOrder(page, shop)
}

const changeWithoutAnswer: Road = async (page, shop) => {
  await openSale(page)
  await sell(page, ...teas.slice(0, 8))
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  // Pays step by step instead of with `pay`, because the change appears only if a larger amount,
  // here $1000, is chosen together with cash.
  await page.click('#gocheckout')
  await page.click('[moptext="1000"]')
  await page.click('[datatext=現金支付找續]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('.order_is_there')).toBeVisible()
}

const discountForMember: Road = async (page) => {
  // Makes the level's name longer, and with it the line under test. The rewriting must be in place
  // before the member is attached.
  await reword(page, 'nqrc_myid', (text) => text.replace('Gold', 'Platinum Member'))
  await openSale(page)
  await speakEnglish(page)
  await sell(page, assam)
  await attach(page)
  await page.click('[data-dialog=newGroup]')
  await page.click('#count_p')
  await typeIn(page, '#discount_p', '15')
}

const giftCertificate: Road = async (page) => {
  await openSale(page)
  await speakEnglish(page)
  await sell(page, assam)
  // Ten pieces at the single price of $68 come to $680, more than the certificate of $500 covers.
  await changeQuantity(page, 0, '10')
  await page.click('#gocheckout')
  await page.click('[moptext="500"]')
  await page.click('[datatext=購物禮券]')
}

const countedSheet: Road = async (page) => {
  await openSale(page)
  await page.click('#inventory_order_list')
  await page.locator('.inventory_order_detail').first().click()
}

/**
 * Collects two notices, one for a receipt without a printer and one for the lost connection, above
 * a cart of three lines. The member is attached before the service is cut off, since that needs an
 * answer.
 */
const noticesOnPhone: Road = async (page, shop) => {
  await openSale(page, '?platform=ios')
  await sell(page, assam)
  await pay(page)
  await expect(page.locator('#unprinted')).toBeVisible()
  await sell(page, assam, darjeeling, puerh)
  await page.click('#inputmyid')
  await scan(page, 'ctoken128')
  await expect(page.locator('.member.attached')).toBeVisible()
  await shop.cutOff(true)
  // Cutting off the service leaves the browser's own network state untouched, so the event that
  // the page listens for is sent by hand.
  await page.evaluate(() => dispatchEvent(new Event('offline')))
  await expect(page.locator('#offline_state')).toBeVisible()
  await page.setViewportSize({ width: 360, height: 640 })
  await page.click('.bar .to-cart')
}

// `as const` keeps each row a tuple, so that size, road and selectors keep their own types when
// they are taken apart. A row may name several selectors, and each one is checked.
for (const [what, [width, height], road, ...parts] of [
  ['the button to order 21 products again', [1024, 768], orderWithoutAnswer, '#gogocheckoutbtn'],
  ['the change beside eight products', [1024, 768], changeWithoutAnswer, '#change_amount'],
  ['the sums with a long level’s name', [1024, 768], discountForMember, '#subtotal_html', '#discount_replaced_0'],
  ['a gift certificate of $500 and its ✕', [768, 1024], giftCertificate, '#setpayment'],
  ['the two lists of a sheet', [740, 360], countedSheet, '.sheet .tabs > button'],
  ['the newest product below two notices', [360, 640], noticesOnPhone, '.cartitem:last-of-type .name', '.cart-foot'],
] as const)
  test(`staff see ${what} on a screen of ${width} × ${height}`, async ({ page, shop }) => {
    await road(page, shop)
    // Resized after the road, so the page must also adapt a state that it has already drawn.
    await page.setViewportSize({ width, height })
    // Where a selector matches several elements, the last one counts, such as the second tab of a
    // sheet. The ratio of 0.99 leaves room for fractions of a pixel.
    for (const part of parts) await expect(page.locator(part).last()).toBeInViewport({ ratio: 0.99 })
  })

const teaware = ['4890000201011', '4890000202018', '4890000204012']

/** Teaware for $300 earns a gift, goods for $500 another one, and twelve pieces a third. */
const withGifts: Road = async (page) => {
  await attach(page)
  // Three pieces of teaware and nine teas make exactly the twelve pieces for the third gift.
  await sell(page, ...teaware, ...teas.slice(0, 9))
  // All three gifts must be there before the pu-erh is scanned; otherwise it would not be the
  // newest product beneath them.
  await expect(page.locator('[data-line^=d_]')).toHaveCount(3)
  await scan(page, puerh)
}

/**
 * The pu-erh is scanned last, as in the other roads of this table, because the test looks for that
 * product's line.
 */
const exchange: Road = async (page) => {
  await findOrder(page, '109005')
  await page.click('#return_product')
  await page.click('.select_return_product_checkbox')
  await page.click('#return_product_btn')
  await scan(page, assam, darjeeling, puerh)
}

/**
 * The member comes after ten lines are in the cart, so the discount is added below products that
 * are already there.
 */
const memberJoins: Road = async (page) => {
  await reword(page, 'nqrc_myid', (text) => text.replace('Gold', 'Platinum Member'))
  await sell(page, ...teas.slice(0, 9), puerh)
  await page.click('#inputmyids')
  await scan(page, 'ctoken128')
  await expect(page.locator('.member.attached')).toBeVisible()
}

for (const [what, [width, height], road] of [
  ['gifts', [1024, 650], withGifts],
  ['the sign of a return', [1366, 625], exchange],
  ['a member’s discount', [1024, 768], memberJoins],
] as const)
  test(`the newest product is in sight above ${what} on a screen of ${width} × ${height}`, async ({ page, shop }) => {
    await page.setViewportSize({ width, height })
    await openSale(page)
    await road(page, shop)
    // Probes two points, 3 pixels inside the top and bottom edges: for a row from 400 to 480, at
    // 403 and 477. If something covers a point, another element is found there; outside the
    // viewport it is null. Both give false. The function runs in the browser, so it can use
    // nothing from the test around it.
    const isWhole = (row: Element) => {
      const { left, top, bottom } = row.getBoundingClientRect()
      return [top + 3, bottom - 3].every((y) => row.contains(document.elementFromPoint(left + 5, y)))
    }
    // The gifts come a moment later.
    const newest = page.locator('.cartitem:not(:last-child)', { hasText: '普洱' })
    await expect.poll(() => newest.evaluate(isWhole)).toBe(true)
  })

test('the notice of an unplaced order begins at its top, though staff have scrolled the last customer’s', async ({
  page,
  shop,
}) => {
  await page.setViewportSize({ width: 1024, height: 768 })
  await orderWithoutAnswer(page, shop)
  await page.locator('.order_is_there').last().scrollIntoViewIfNeeded()
  // Makes sure that the notice really is scrolled away; without this the last assertion would
  // prove nothing.
  await expect(page.locator('#refused_reason')).not.toBeInViewport()
  // The two lost answers are used up, so this attempt goes through and empties the cart for the
  // next customer.
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('.cartitem')).toHaveCount(0)
  await loseLongOrder(page, shop)
  await expect(page.locator('#refused_reason')).toBeInViewport()
})

test('the cart stays where staff have scrolled it when a dialog closes: their next tap is for the line that they see', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 720 })
  await openSale(page)
  await sell(page, ...teas.slice(0, 7))
  const cart = page.locator('#cart_area')
  await cart.evaluate((area) => area.scrollTo(0, 30))
  // Playwright scrolls to a point that is out of sight before it clicks, and that would move the
  // cart. A point 45 pixels down the picture lies below the 30 that were scrolled away.
  await page
    .locator('.cartitem .picture')
    .first()
    .click({ position: { x: 30, y: 45 } })
  await press(page, '2')
  await page.click('#chgcartqtybtn')
  await expect(page.locator('.cartitem .picture').first()).toHaveText('2')
  expect(await cart.evaluate((area) => area.scrollTop)).toBe(30)
})

test('a long price, the sign for quantity prices and the stock lie side by side', async ({ page }) => {
  await page.setViewportSize({ width: 1024, height: 768 })
  // Both patterns stop before the closing quote, which stays in the text, so the answer remains
  // valid JSON.
  await reword(page, 'search_product2', (text) =>
    text.replace(/"shop_price0":"[^"]*/g, '"shop_price0":"12800').replace(/"item_qty":"[^"]*/g, '"item_qty":"120'),
  )
  await openSale(page)
  await search(page, '茶')
  const tile = '.card:has(.show_wholesale_price)'
  // The click at the end of the first round shows the codes for the second one. The gaps must be
  // more than 2 pixels in both states.
  for (const _ of ['without codes', 'with codes']) {
    expect(await gap(page, `${tile} .on0`, '.show_wholesale_price')).toBeGreaterThan(2)
    expect(await gap(page, '.show_wholesale_price', `${tile} .xchgqty`)).toBeGreaterThan(2)
    await page.click('#show_codes')
  }
})

test('staff see the member field while they type, and then the next product, above a phone’s keyboard', async ({
  page,
}) => {
  await page.setViewportSize({ width: 360, height: 720 })
  await openSale(page)
  await sell(page, ...teas.slice(0, 6))
  await page.click('.bar .to-cart')
  await page.click('#inputmyids')
  // The lower height stands for the keyboard, which takes 300 of the 720 pixels.
  await page.setViewportSize({ width: 360, height: 420 })
  await press(page, '6', '6')
  await expect(page.locator('#inputmyids')).toBeInViewport({ ratio: 0.99 })
  // The seventh tea, so its line has index 6.
  await scan(page, teas[6]!)
  await expect(page.locator('.cartitem .name').nth(6)).toBeInViewport({ ratio: 0.99 })
})
