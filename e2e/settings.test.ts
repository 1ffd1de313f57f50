/*
 * Checks that the settings of a till reach the service, come back on another device and survive
 * restarts, changes of shop and late or lost answers. `chooseShop` saves a shop and drawer through
 * the dialog, `value` reads what a control shows, and the `upload_tmp` requests show what was
 * stored for the staff member. What a control shows and what is stored can differ, so several
 * tests compare both. In the data used here, drawers 31 and 32 go with shop 1, and 41 and 42 with
 * shop 2.
 */
import type { Page } from '@playwright/test'
import { assam, expect, openSale, scan, signIn, speakEnglish, test } from './shop.ts'

const value = (page: Page, id: string) => page.locator(`#${id}`).inputValue()

async function chooseShop(page: Page, shop: string, drawer: string) {
  await page.click('[data-dialog=settingModal]')
  await page.selectOption('#setshopname', shop)
  await page.selectOption('#drawer_id', drawer)
  await page.click('#chgshopnow')
  // The dialog closes once the choice is accepted, so callers go on with the new shop in force.
  await expect(page.locator('#settingModal')).toBeHidden()
}

test('settings and the chosen drawer follow a staff member to another device', async ({
  page,
  shop,
  browser,
  baseURL,
}) => {
  await signIn(page)
  await chooseShop(page, '2', '42')
  await page.click('[data-dialog=settingModal]')
  await page.click('[data-tab=setting-print]')
  await page.selectOption('#receipt_qty', '2')
  // The markup must come back as plain text, character for character.
  await page.fill('#receipt_title1', '<b>Copy</b>')
  await page.click('#upload_print_qty')
  await page.click('[data-tab=setting-sync]')
  await page.selectOption('#discard_floor', '3')
  await expect(page.locator('#upload_print_qty')).toHaveText('存儲')
  // One catalogue for each warehouse.
  expect(await shop.requests('search_product2')).toHaveLength(2)

  // A page made from the browser has a context of its own. Nothing is in its storage, so what it
  // shows must come from the service.
  const elsewhere = await browser.newPage({ baseURL })
  await signIn(elsewhere)
  await expect.poll(() => value(elsewhere, 'discard_floor')).toBe('3')
  expect(await value(elsewhere, 'receipt_title1')).toBe('<b>Copy</b>')
  await elsewhere.click('[data-dialog=settingModal]')
  // Choosing the shop without saving is enough to have its remembered drawer offered.
  await elsewhere.selectOption('#setshopname', '2')
  await expect.poll(() => value(elsewhere, 'drawer_id')).toBe('42')
  await elsewhere.close()
})

test('the drawer stays chosen through a restart, and through a look at another shop', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  await chooseShop(page, '1', '32')
  await expect.poll(async () => (await shop.requests('upload_tmp')).at(-1)?.drawer_id).toBe('32')
  // The sale that was open goes on.
  await expect(page.locator('#gocheckout')).toContainText('68.00')
  await page.reload()
  // The value is read only after both drawers are listed, since a select can't show an option that
  // is not there yet.
  await expect(page.locator('#drawer_id option')).toHaveCount(2)
  expect(await value(page, 'drawer_id')).toBe('32')

  // Looks at shop 2 twice without saving. The first time another setting is saved during the look,
  // and drawer 32 must go out with it, not the 41 on show. The second time the drawers' answer is
  // lost, and leaving the dialog must still bring 32 back.
  for (const lost of [undefined, true] as const) {
    await page.click('[data-dialog=settingModal]')
    await page.click('[data-tab=setting-shop]')
    await page.selectOption('#setshopname', '2')
    await expect.poll(() => value(page, 'drawer_id')).toBe('41')
    // Each tap checks the sign-in a moment later. An answer to that would take the notice away.
    if (lost) for (const todo of ['get_drawer', 'checktoken', 'checktoken']) await shop.next({ todo, lost })
    else {
      // Another setting is changed and saved meanwhile.
      await page.click('[data-tab=setting-sync]')
      await page.selectOption('#item_col', { value: '4' })
      const saved = async () => (await shop.requests('upload_tmp')).at(-1)
      await expect.poll(saved).toMatchObject({ item_col: '4', drawer_id: '32' })
    }
    await page.keyboard.press('Escape')
    await expect.poll(() => value(page, 'drawer_id')).toBe('32')
  }
  await expect(page.locator('#offline_text')).toContainText('網絡已中斷')
})

test('a drawer that staff save before their settings have arrived stays chosen', async ({ page, shop }) => {
  const last = { reply: { drawer_id: '32' } }
  // The service remembers drawer 32, but this answer is kept back until staff have saved 31 by
  // hand. A late answer must not overrule that choice.
  const settings = await shop.holdBack('download_tmp', last)
  await shop.next({ todo: 'download_tmp', ...last })
  await openSale(page)
  await expect.poll(() => value(page, 'drawer_id')).toBe('31')
  await chooseShop(page, '1', '31')
  await settings()
  await expect.poll(async () => (await shop.requests('upload_tmp')).at(-1)?.drawer_id).toBe('31')
  expect(await value(page, 'drawer_id')).toBe('31')
})

test('yesterday’s drawer is offered in its shop, however late the settings and the drawers come', async ({
  page,
  shop,
}) => {
  const last = { reply: { drawer_id: '42' } }
  const settings = await shop.holdBack('download_tmp', last)
  await openSale(page)
  await expect.poll(() => value(page, 'drawer_id')).toBe('31')
  await settings()
  const saved = async () => (await shop.requests('upload_tmp')).at(-1)
  // Drawer 42 does not exist in shop 1, where 31 is shown instead. The stored choice must remain
  // 42, or a mere sign-in would erase it.
  await expect.poll(saved).toMatchObject({ drawer_id: '42', warehouse_id: '11' })
  expect(await value(page, 'drawer_id')).toBe('31')

  const drawers = await shop.holdBack('get_drawer')
  await page.click('[data-dialog=settingModal]')
  await page.selectOption('#setshopname', '2')
  await page.click('#chgshopnow')
  // The list of drawers is still held here. Even so, the save for the new shop has to carry 42 and
  // not an empty or first drawer.
  await expect.poll(saved).toMatchObject({ drawer_id: '42', warehouse_id: '12' })
  await drawers()
  await expect(page.locator('#drawer_id option')).toHaveCount(2)
  expect(await value(page, 'drawer_id')).toBe('42')
})

test('settings still come from another till once the service has named the warehouse', async ({ page, shop }) => {
  const catalogue = await shop.holdBack('search_product2')
  await page.goto('/login.html')
  await page.fill('#email', 'parttime@shop.test')
  await page.fill('#password', 'demo')
  await page.click('#login_btn')
  await page.waitForFunction(() => localStorage.terminal_state)
  await catalogue()
  // The warehouse becomes known with the catalogue. The reload waits for that, so the settings are
  // then fetched for a known warehouse.
  await page.waitForFunction(() => JSON.parse(localStorage.terminal_state).warehouse_id === '11')
  await shop.next({ todo: 'download_tmp', reply: { item_col: '6' } })
  await page.reload()
  await expect.poll(() => value(page, 'item_col')).toBe('6')
})

test('the whole screen turns English, and stays so', async ({ page, shop }) => {
  await openSale(page)
  const saved = await shop.holdBack('upload_tmp')
  const price = await shop.holdBack('get_wholesale_price')
  await scan(page, assam)
  // Not awaited yet, because it can't finish while two answers are held. The test first looks at
  // the screen in between.
  const english = speakEnglish(page)
  // An order that staff sent now would be cut off when the page loads again.
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await saved()
  await expect(page.locator('#upload_print_qty')).toHaveText('Save')
  // Released last: the page may load again only when the price of the scanned tea has come too,
  // and the tea must still be in the cart afterwards.
  await price()
  await english
  await expect(page.locator('#cartarea .line')).toHaveCount(1)
  await expect(page.locator('#logout_btn')).toHaveText('Log out')
  await expect(page.locator('#cart_payment_option')).toContainText('Cash with change')
  await expect(page.locator('#inputmyids')).toHaveAttribute('placeholder', 'Email or phone')
  expect(await value(page, 'pos_lang')).toBe('_en')
})

test('without an answer the start goes on, says so and tries again', async ({ page, shop, boxes }) => {
  await shop.next({ todo: 'download_tmp', raw: 'Bad gateway' })
  await signIn(page)
  await expect.poll(() => boxes.join()).toContain('是否再試一次')
  // The answer is no valid reply, so staff are asked whether to try again. The second request
  // follows from that dialog being accepted.
  await expect.poll(async () => (await shop.requests('download_tmp')).length).toBe(2)
  await expect(page.locator('#cart_payment_option .paylist')).not.toHaveCount(0)
  await expect(page.locator('.indicator-lite')).toBeHidden()
})

test('a member is searched for with the on-screen keypad', async ({ page, shop }) => {
  await signIn(page)
  await page.click('#swkeyboard')
  await page.click('#member_search_input')
  // Typing 6 and 1, deleting the 1 and typing 6 gives 66.
  for (const key of ['6', '1', 'back', '6']) await page.click(`#keypad [data-key="${key}"]`)
  const [field, keypad] = [page.locator('#member_search'), page.locator('#keypad')]
  await expect(field).toHaveValue('66')
  const [above, below] = [(await field.boundingBox())!, (await keypad.boundingBox())!]
  // The field's lower edge must lie above the keypad's upper edge, so that staff see what they
  // type.
  expect(above.y + above.height).toBeLessThan(below.y)
  await page.click('#keypad [data-key=accept]')
  await expect(keypad).toBeHidden()
  await expect.poll(async () => (await shop.requests('member_search')).length).toBe(1)
})

test('another shop sells nothing out of the warehouse of the one before', async ({ page, shop }) => {
  await openSale(page)
  const sold = async () => (await shop.requests('get_wholesale_price')).map(({ stock_id }) => stock_id)
  const catalogue = await shop.holdBack('search_product2')
  await chooseShop(page, '2', '42')
  await scan(page, assam)
  await catalogue()
  // The same tea is stock 11011 in shop 1 and 21011 in shop 2. A scan before the new catalogue has
  // come must wait for it and not be priced from the old one.
  await expect.poll(sold).toEqual(['21011'])

  await shop.next({ todo: 'search_product2', lost: true })
  await chooseShop(page, '1', '32')
  // The catalogue was lost, so the block is repeated until a new one has loaded. Each try scans
  // again, hence `toContain` and not an exact list; slice(1) leaves out the sale in shop 2.
  await expect(async () => {
    await page.click('#products')
    await scan(page, assam)
    expect((await sold()).slice(1)).toContain('11011')
  }).toPass()
  expect((await sold()).slice(1)).not.toContain('21011')
})

test('no control keeps its Chinese name when staff who chose English sign in', async ({ page, shop }) => {
  await shop.next({ todo: 'download_tmp', reply: { lang: '_en' } })
  await openSale(page)
  const names = () => page.$$eval('[title]', (controls) => controls.map((control) => (control as HTMLElement).title))
  await expect.poll(async () => (await names()).filter((name) => /\p{Script=Han}/u.test(name))).toEqual([])
  // Without this, a page with no titles at all would pass the check above.
  expect(await names()).toContain('Remove the discount')
})
