/*
 * Sells goods that need a choice before they reach the cart, and checks that each choice ends up
 * on the right line. The tests work the sales page as staff would and read the outcome from the
 * cart in localStorage, through `cart`, and from the orders that the shop received. Cart keys
 * carry the chosen options or parts, so one expected object states product, choice, quantity and
 * amount. The later tests hold back the answer about options, let several drinks queue up, and
 * then answer the questions in turn.
 */
import type { Page } from '@playwright/test'
import { assam, attach, changeQuantity, expect, openSale, pay, scan, search, test, typeIn } from './shop.ts'

/** What was bought, gifts left out. */
const cart = (page: Page): Promise<Record<string, [quantity: number, amount: number]>> =>
  page.evaluate(() => {
    // This runs in the browser, so it can't use anything from the file around it. A cart that
    // isn't stored yet counts as empty, which lets a poll begin before the first line is written.
    const lines: [string, { item_qty: number; item_subtotal: number }][] = Object.entries(
      JSON.parse(localStorage.show_cart_data ?? '{}'),
    )
    const bought = lines.filter(([key]) => !key.startsWith('d_'))
    return Object.fromEntries(bought.map(([key, line]) => [key, [line.item_qty, line.item_subtotal]]))
  })

test('options, parts and points make lines of their own, which keep what was chosen', async ({ page, shop }) => {
  await openSale(page)
  // The first and third rounds choose the same tea, so they share one line of 2 for 80. The second
  // round becomes a line of 1 for 37.
  for (const tea of ['龍井', '凍頂烏龍', '龍井']) {
    await search(page, '手沖熱茶')
    // Disabled again in each round: no choice is left over from the drink before.
    await expect(page.locator('#super_option_add')).toBeDisabled()
    await page.click(`.super_option_list_btn >> text=${tea}`)
    await page.click('.super_option_list_btn >> text=半糖')
    await page.click('#super_option_add')
  }
  await search(page, '下午茶組合')
  await page.selectOption('.package_option >> nth=2', { label: '芝麻〔18〕' })
  await page.click('#package_add')
  const added = { 'A-14011:02:11': [2, 80], 'A-14011:01:11': [1, 37], 'A-13031_14041_14051_15032': [1, 158] }
  await expect.poll(() => cart(page)).toEqual(added)

  // A line keeps its own options and parts when its quantity changes.
  await changeQuantity(page, 1, '3')
  await changeQuantity(page, 2, '2')
  // Rows count from 0, so row 1 is the tea with 3 × 37 = 111 and row 2 the package with 2 × 158 =
  // 316.
  const changed = { ...added, 'A-14011:01:11': [3, 111], 'A-13031_14041_14051_15032': [2, 316] }
  await expect.poll(() => cart(page)).toEqual(changed)
  await page.reload()
  await expect(page.locator('.cartitem >> nth=1')).toContainText('茶葉:【凍頂烏龍】')
  expect(await cart(page)).toEqual(changed)

  await attach(page)
  await expect(page.locator('#mem_id')).toHaveValue('128')
  await page.click('.savekeywordarea >> text=積分換購')
  await page.click('.item_pt_modal >> text=琺瑯旅行杯')
  await page.locator('#slider2').press('ArrowRight')
  await page.locator('#slider2').press('ArrowRight')
  await expect(page.locator('#pt_use_html')).toHaveText('200.0')
  await page.click('#item_pt_add')
  await expect.poll(() => cart(page)).toEqual({ ...changed, 'pt2-16021': [1, 30] })
  await changeQuantity(page, 3, '3')
  // One cup costs $30 and 200 points, so three make $90 here and 600 points in the order below.
  await expect.poll(() => cart(page)).toEqual({ ...changed, 'pt2-16021': [3, 90] })

  await pay(page)
  await expect.poll(async () => (await shop.orders()).map(({ fields }) => fields.order_pt_use)).toEqual(['600'])
})

test('each drink that is scanned gets its own choice, however soon the next one follows', async ({ page, shop }) => {
  await openSale(page)
  const choices = await shop.holdBack('show_super_option')
  const [tea, milkTea] = ['4890000401015', '4890000403019']
  // The assam asks for nothing and goes straight into the cart. The other three wait for their
  // options.
  await scan(page, tea, tea, assam, milkTea)
  await choices()
  for (const [name, choice] of [
    ['手沖熱茶', '阿薩姆'],
    ['手沖熱茶', '龍井'],
    ['珍珠奶茶', '珍珠'],
  ] as const) {
    await expect(page.locator('#super_option_item')).toContainText(name)
    await page.click(`.super_option_list_btn >> text=${choice}`)
    await page.click('.super_option_list_btn >> text=半糖')
    await page.click('#super_option_add')
  }
  // Two teas with different choices, the assam and the milk tea make four lines.
  await expect(page.locator('.cartitem')).toHaveCount(4)
  await expect(page.locator('#superoptionModal')).toBeHidden()
})

test('of two drinks that are tapped one after the other, each gets its own choice', async ({ page, shop }) => {
  await openSale(page)
  await typeIn(page, '#search_input', '茶')
  const choices = await shop.holdBack('show_super_option')
  for (const name of ['手沖熱茶', '手沖熱茶', '珍珠奶茶']) await page.click(`.super_option_modal >> text=${name}`)
  await choices()
  // Three taps lead to two questions: the second tap on the same drink adds none. Closing the
  // first question brings up the next.
  for (const name of ['手沖熱茶', '珍珠奶茶']) {
    await expect(page.locator('#super_option_item')).toContainText(name)
    await page.click('#superoptionModal [data-close]')
  }
  await expect(page.locator('#superoptionModal')).toBeHidden()
})

test('goods that are offered only for points or as add-ons are sold, each drink with its own options', async ({
  page,
  shop,
}) => {
  await openSale(page)
  await attach(page)
  await page.click('.savekeywordarea >> text=積分換購')
  const choices = await shop.holdBack('show_super_option')
  for (const name of ['積分熱茶', '積分奶茶']) await page.click(`.item_pt_modal >> text=${name}`)
  await choices()
  for (const [name, choice] of [
    ['積分熱茶', '龍井'],
    ['積分奶茶', '布丁'],
  ]) {
    await expect(page.locator('#super_option_item')).toContainText(name!)
    await page.click(`.super_option_list_btn >> text=${choice}`)
    await page.click('#super_option_add')
  }
  await page.click('.savekeywordarea >> text=加購品')
  await page.click('.addtoclass_addon >> text=竹杯墊')
  const sold = { 'pt-16041:01': [1, 18], 'pt-16051:01': [1, 16], 'ap-16061': [1, 6] }
  await expect.poll(() => cart(page)).toEqual(sold)
  await changeQuantity(page, 1, '2')
  // Only row 1 changes, to 2 × 16 = 32.
  await expect.poll(() => cart(page)).toEqual({ ...sold, 'pt-16051:01': [2, 32] })
  await pay(page)
  await expect.poll(async () => (await shop.orders()).map(({ fields }) => fields.order_pt_use)).toEqual(['70'])
})
