/*
 * Drives the till in a browser through what depends on the customer: attaching a member, staff
 * discounts, coupons, gifts and registering someone new. Tests open a sale, feed in codes with
 * scan and judge the outcome mainly by the grand total, where a discount that is missing or given
 * twice shows up as a wrong sum. Where timing matters, shop.holdBack keeps the answer to one
 * command waiting and returns a function that lets it through, so a test can place that answer
 * between two keystrokes. Refusals are read with noticed or from the texts in boxes.
 */
import type { Page } from '@playwright/test'
import {
  assam,
  attach,
  darjeeling,
  expect,
  noticed,
  openSale,
  press,
  scan,
  speakEnglish,
  test,
  typeIn,
} from './shop.ts'

/**
 * This product falls under sale type 1 and assam under type 0, so a discount on one type must
 * leave the other's price alone.
 */
const presale = '4890000123016' // 258

const total = (page: Page) => page.locator('#grandtotal')
const lines = (page: Page) => page.locator('#cartarea .line')

test('a member brings prices, a level discount and points, and takes them along', async ({ page }) => {
  await openSale(page)
  await scan(page, darjeeling)
  await expect(total(page)).toContainText('130.00')
  await attach(page, '+853 6600-0128')
  await expect(page.locator('.member')).toContainText('1280')
  // The member's price of 110, less 10 %.
  await expect(total(page)).toContainText('99.00')
  // Detaching has to undo two things at once. If only the level discount went, the total would
  // stop at the member's price of 110.00 and not return to 130.00.
  await page.click('#detach_member')
  await expect(page.locator('#mem_name')).toHaveText('到店')
  await expect(total(page)).toContainText('130.00')

  await typeIn(page, '#inputmyids', '99999999')
  // The notice comes after the service has answered, so it is polled. Only then does a count of 0
  // attached members mean anything.
  await expect.poll(() => noticed(page)).toMatch(/error.*找不到該會員資料/)
  await expect(page.locator('.member.attached')).toHaveCount(0)
})

test('late answers interrupt nobody who types a phone number', async ({ page, shop }) => {
  const phone = page.locator('#inputmyids')
  // Types half of the number, lets the held answer arrive, then types the rest without touching
  // the field again. If the answer moved the focus or redrew the field, the last four digits would
  // be lost and the value would not be 66000128.
  const type = async (answer: () => Promise<void>) => {
    await phone.fill('')
    await page.keyboard.type('6600', { delay: 120 })
    await answer()
    await page.keyboard.type('0128', { delay: 120 })
    await expect(phone).toHaveValue('66000128')
  }
  await openSale(page)
  // The hold has to be in place before the scan, because the scan is what sends update_cart. The
  // line is expected in the cart while the answer is still held.
  const first = await shop.holdBack('update_cart')
  await scan(page, assam)
  await expect(lines(page)).toHaveCount(1)
  await page.click('#gocheckout')
  await type(first)

  const second = await shop.holdBack('update_cart')
  await scan(page, assam)
  // The same product raises the quantity of its line, so the test waits for a 2 and not for a
  // second line.
  await expect(page.locator('.pqcartitem')).toHaveText('2')
  await page.click('[datatext=信用卡]')
  await type(second)

  const member = await shop.holdBack('nqrc_myid')
  // Enter sends the lookup of 66000129. Its answer comes while another number is being typed and
  // must not replace those digits.
  await phone.fill('66000129')
  await phone.press('Enter')
  await type(member)
})

test('staff give a percentage off one sale type and cash off another', async ({ page }) => {
  await openSale(page)
  await scan(page, assam, presale)
  await expect(total(page)).toContainText('326.00')
  await page.click('[data-dialog=newGroup]')
  await page.click('#discount_p')
  for (const key of ['1', '0', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
  await expect(page.locator('#newGroup')).toBeHidden()
  // 68.00 less 10 % is 61.20, and the presale product keeps its 258.00, which makes 319.20. Taking
  // 10 % off both would give 293.40.
  await expect(total(page)).toContainText('319.20')

  await page.click('[data-dialog=newGroup]')
  await page.click('#count_c')
  // Nothing is clicked between choosing #count_c and typing, so the choice itself has to put the
  // focus into the amount field.
  await page.keyboard.type('50')
  // If staff choose the sale type last, they still have to confirm.
  await page.focus('#discount_item_type')
  await page.selectOption('#discount_item_type', '1')
  await page.click('#discount_ok')
  // The 50.00 in cash comes off on top of the earlier percentage: 319.20 - 50.00 = 269.20.
  await expect(total(page)).toContainText('269.20')
  await expect(page.locator('#discount_area_1')).toContainText('現金優惠')

  // The next customer's discount begins with the usual choice.
  await page.click('#cleancart')
  await expect(lines(page)).toHaveCount(0)
  await expect(page.locator('#discount_item_type')).toHaveValue('0')
  await expect(page.locator('#discount_c')).toHaveValue('')
  await expect(page.locator('#count_p')).toHaveAttribute('aria-selected', 'true')
})

test('a discount that is typed after a coupon was scanned, or before, is given too', async ({ page, shop }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(total(page)).toContainText('68.00')
  await page.click('[data-dialog=newGroup]')
  await page.click('#count_coupon')
  const coupon = await shop.holdBack('get_coupon')
  await scan(page, '{"code":"TEA10"}')
  await page.click('#count_p')
  // Waiting starts before the answer is released, because a response that arrived earlier would go
  // unseen. The filter on the posted command keeps other answers from ending the wait.
  const answered = page.waitForResponse((answer) => !!answer.request().postData()?.includes('todo=get_coupon'))
  await press(page, '2')
  await coupon()
  await answered
  // A response that has reached the browser has not yet been handled by the page. The pause lets
  // the page act on the coupon before the second digit is typed, which is the moment under test.
  await page.waitForTimeout(100)
  await press(page, '0')
  await press(page, 'Enter')
  // Both digits have to survive the coupon's answer. If it closed the dialog or cleared the field
  // after the 2, the result would not be 20%.
  await expect(page.locator('#discount_valtext_0')).toHaveText('20% OFF')

  await page.click('[data-dialog=newGroup]')
  await press(page, '1', '0')
  await page.click('#count_coupon')
  await scan(page, '{"code":"TEA10"}')
  await expect(page.locator('#newGroup')).toBeHidden()
  // The next test shows that TEA10 alone brings 68.00 down to 61.20. Here 13.60 comes off, 20 % in
  // all, so the coupon can't be the only discount that counted.
  await expect(total(page)).toContainText('54.40')
})

test('a coupon is scanned, or chosen from the list of the member, whom it leaves with', async ({ page, boxes }) => {
  await openSale(page)
  await scan(page, assam)
  await expect(total(page)).toContainText('68.00')
  await page.click('[data-dialog=newGroup]')
  await page.click('#count_coupon')
  await scan(page, '12345678')
  // The end anchor with the m flag requires the notice to stop right after this sentence, so any
  // detail appended to it fails the test.
  await expect.poll(() => noticed(page)).toMatch(/error 這不是優惠券的二維碼$/m)
  await scan(page, '{"code":"GONE","token":""}')
  await expect.poll(() => boxes.join()).toContain('優惠券已使用')
  // The dialog is not reopened here: a refused code has to leave it ready for the next scan, and
  // only an accepted coupon closes it.
  await scan(page, '{"code":"TEA10","token":""}')
  await expect(page.locator('#newGroup')).toBeHidden()
  await expect(total(page)).toContainText('61.20')

  await page.click('[data-dialog=newGroup]')
  await scan(page, '{"code":"GOLD50","token":"ctoken128"}')
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  // The coupon brings its owner along, whose level takes 10 % off: 68.00 becomes 61.20, and the
  // coupon's 50.00 leaves 11.20.
  await expect(total(page)).toContainText('11.20')
  await page.click('[data-dialog=member_menu]')
  await page.click('.coupon_list')
  await page.click('.use_coupon[data-coupon_id="802"]')
  // Each refused coupon is followed by a look at the total, since a refusal must not disturb the
  // coupon that is already in use.
  await expect.poll(() => noticed(page)).toContain('需要買滿$ 200.00才能使用優惠券')
  await page.click('.use_coupon[data-coupon_id="805"]')
  await expect.poll(() => noticed(page)).toMatch(/只適用於青瓷茶壺、宜興紫砂壺$/m)
  await expect(total(page)).toContainText('11.20')
  await page.click('.use_coupon[data-coupon_id="809"]')
  await expect.poll(() => noticed(page)).toContain('此優惠券只適用於積分換購，未能在此使用')
  await expect(total(page)).toContainText('11.20')
  await page.click('.use_coupon[data-coupon_id="806"]')
  await page.click('#couponModal [data-close]')
  await expect(total(page)).toContainText('11.20')
  await page.click('#detach_member')
  // The full 68.00 shows that the coupon and the level discount both went with the member. With
  // the level discount left behind it would be 61.20.
  await expect(total(page)).toContainText('68.00')

  await attach(page, '66000204')
  await page.click('[data-dialog=newGroup]')
  await scan(page, '{"code":"GOLD50","token":"ctoken128"}')
  await expect.poll(() => boxes.join()).toContain('屬於另一位會員')
  await expect(page.locator('.coupon_discount_area_0')).toBeHidden()
  // With this choice the coupon may change the sale's member. The same code that was refused a
  // moment ago now replaces the attached member with the coupon's owner.
  await page.selectOption('#discount_coupon_member', '0')
  await scan(page, '{"code":"GOLD50","token":"ctoken128"}')
  await expect(page.locator('#mem_name')).toHaveText('陳大文')
  await expect(total(page)).toContainText('11.20')

  await page.click('[data-dialog=member_menu]')
  await page.click('.coupon_list')
  await page.click('.change_coupon_type[data-coupon_id="806"]')
  await page.selectOption('#over_type_option', '1')
  await page.click('#coupon_over_type_btn')
  // Changing the coupon's type takes its 50.00 off the sale again, while the member stays: 11.20 +
  // 50.00 = 61.20.
  await expect(total(page)).toContainText('61.20')
})

test('a gift comes at its threshold, can be swapped or left out, and leaves with it', async ({ page }) => {
  await openSale(page)
  await scan(page, darjeeling, darjeeling, darjeeling, darjeeling, assam)
  await expect(lines(page)).toContainText(['大吉嶺春摘', '阿薩姆紅茶', '試飲茶包'])
  await page.click('.change_discount_product')
  const steps = page.locator('#discount_product_list .gift_step')
  // This adds another gift while the first is still chosen, which is more than the sale allows.
  // Setting the first one's quantity to 0 makes room, and the swap can then be confirmed.
  await steps.nth(3).click()
  await expect(page.locator('#bad_discount_product')).toBeVisible()
  await page.click('.discount_product_qty >> nth=0')
  await press(page, '0')
  await page.click('#change_discount_product')
  await expect(lines(page)).toContainText(['大吉嶺春摘', '阿薩姆紅茶', '老街明信片'])
  await page.click('#cartarea .qremove_item >> nth=2')
  // Right after the click the count may be 2 even if a later answer puts the gift back. Waiting
  // for the network and a little longer lets such an answer do its harm before the lines are
  // counted.
  await page.waitForLoadState('networkidle')
  await page.waitForTimeout(500)
  await expect(lines(page)).toHaveCount(2)

  await page.click('#cartarea .qremove_item >> nth=0')
  await expect(lines(page)).toHaveCount(1)
  await expect(lines(page)).toContainText('阿薩姆紅茶')
})

test('a new member is registered, found and attached, in English', async ({ page, shop }) => {
  await openSale(page)
  await speakEnglish(page)
  await page.click('#member_search_input')
  await page.click('text=Create new member')
  await expect(page.locator('#member_search_area')).toBeHidden()
  // The keys go to whatever has the focus, so the form has to open with the cursor in the phone
  // field.
  await page.keyboard.type('6600', { delay: 120 })
  await page.selectOption('#tel_area_mem', '852')
  await page.click('#add_member_btn')
  await expect(page.locator('.add_member_errmsg')).toHaveText('Phone format error')
  // Staff go on typing where the number was too short.
  await page.keyboard.type('1234', { delay: 120 })
  await expect(page.locator('#tel_no_mem')).toHaveValue('66001234')
  await page.fill('#user_name_mem', 'Sample')
  await page.fill('#user_address_mem', 'Sample Street 1')
  // Holding the answer keeps the form in its sending state long enough to see the overlay.
  const registered = await shop.holdBack('add_member')
  await page.click('#add_member_btn')
  // The answer will empty the form, so staff can't type the next customer's details yet.
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await registered()
  await expect(page.locator('#add_member_modal')).toBeHidden()

  // The form is empty for the next customer, also after one who left without registering.
  const openForm = async () => {
    await page.click('#member_search_input')
    await page.click('text=Create new member')
  }
  await openForm()
  await expect(page.locator('#user_address_mem')).toHaveValue('')
  // The area was set to 852 for the first member, so 853 shows that the choice lists are reset as
  // well as the text fields.
  await expect(page.locator('#tel_area_mem')).toHaveValue('853')
  await page.fill('#user_remark_mem', 'Left')
  await page.click('#add_member_modal [data-close]')
  await page.click('#cleancart')
  await openForm()
  await expect(page.locator('#user_remark_mem')).toHaveValue('')
  await page.click('#add_member_modal [data-close]')

  await page.click('#member_search_input')
  await typeIn(page, '#member_searchs', 'sample')
  await page.click('.select_member')
  await expect(page.locator('#mem_name')).toHaveText('Sample')
  // The number that was too short must be refused on the page itself. Had it been sent, there
  // would be two requests.
  expect((await shop.requests('add_member')).length).toBe(1)
})

test("the service's menu entries can't act on their own", async ({ page, shop }) => {
  await openSale(page)
  const viewhtml =
    '<a id="conn_tel" data-lang="綁定">綁定</a><img src="x" onerror="alert(1)"><a href="javascript:alert(1)">y</a>'
  await shop.next({
    todo: 'nqrc_myid',
    status: 300,
    reply: { user_id: 9, info_name: '<i>甲</i>', total_sum: '0.00', viewhtml },
  })
  await attach(page)
  // toHaveText compares the visible text, so the tags have to appear as characters. If the name
  // were put in as markup, only 甲 would be read.
  await expect(page.locator('#mem_name')).toHaveText('<i>甲</i>')
  const entries = await page.locator('#checkorder').innerHTML()
  // Harmless markup stays, with the id and data-lang on the entry, while the onerror handler and
  // the javascript: address are dropped and their elements kept.
  expect(entries).toContain('<a id="conn_tel" data-lang="綁定">綁定</a><img src="x"><a>y</a>')
})
