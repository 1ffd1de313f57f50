/*
 * Plays a barcode reader and a cashier against the till in a browser, and checks where a code ends
 * up: in the sale, in a stock-take, in the order history, or in a notice. The helpers from shop.ts
 * send the keys, and the tests then read the cart, the boxes and the orders that the shop has
 * received. The first group scans while a question or dialog is open, where the line end of a code
 * could be taken for an answer. The later tests type at a human pace or let scans interrupt
 * typing, so timing matters and the short waits are part of the scenario.
 */
import type { Page } from '@playwright/test'
import {
  answer,
  assam,
  darjeeling,
  expect,
  keepKeyTimes,
  noticed,
  openSale,
  press,
  puerh,
  scan,
  test,
  typeAtOnce,
  typeFast,
} from './shop.ts'

/** Scans a code for a wireless network. It holds keys that are shortcuts at the till, and tabs and line ends. */
async function scanNetwork(page: Page): Promise<void> {
  // Strings are spread into single characters, while 'Tab' and 'Enter' stay whole as key names.
  // Leaked into the page, the backtick would open the checkout, the backslash would submit a paid
  // sale, and Enter would press the focused button.
  const keys = ['`', 'Tab', ...'WIFI:S:`\\ shop', 'Tab', ' ', ...'P:a\\`b c', 'Enter', ...'T:WPA;;', 'Enter']
  await typeAtOnce(page, ...keys)
  // A key that was handled wrongly needs time to show its effect. Without the pause, checks such
  // as "still no orders" could pass too early.
  await page.waitForTimeout(300)
}

/** A drink whose options are asked for. */
const handBrewed = '4890000401015'

const box = '.modal-overlay'
const lines = '#cartarea .line'

test.describe('with nobody at the till', () => {
  // Boxes have to stay open until the test answers them, because these tests scan while one is
  // showing.
  test.use({ answersItself: true })

  test('no scan acts for staff, and what is scanned under a question belongs to the sale', async ({ page, shop }) => {
    await openSale(page)
    await scan(page, assam)
    await scanNetwork(page)
    await page.click('#gocheckout')
    await page.click('[datatext=現金支付]')
    await scanNetwork(page)
    // Staff tap the member field, and then pay without a member.
    await page.click('#inputmyids')
    await page.click('#gogocheckoutbtn')
    await expect(page.locator(box)).toContainText('您確認落單嗎')
    // Three kinds of code arrive under the open question: a product, a code full of shortcut keys,
    // and a number that matches nothing. They must end up as a cart line, as nothing in the cart,
    // and in a toast that names the number.
    await scan(page, darjeeling)
    await scanNetwork(page)
    await scan(page, '12345678')
    await expect(page.locator(lines)).toHaveCount(2)
    await expect(
      page.locator('.toast').filter({ hasText: '請核對這些條碼' }).filter({ hasText: '12345678' }),
    ).toBeVisible()
    await expect(page.locator(box)).toContainText('您確認落單嗎')
    // The codes scanned above contain line ends. An order here would mean that one of them had
    // pressed the confirm button.
    expect(await shop.orders()).toEqual([])
    // The customer hasn't paid for the second product.
    await page.click(`${box} .btn-ok`)
    // Saying yes doesn't place the order, since the total has grown from 68 to 68 + 130 = 198
    // after the question was put. The second yes only accepts the new total, and the last check of
    // this test still finds no order.
    await expect(page.locator(box)).toContainText('總額現為 $198.00（之前為 $68.00）')
    await page.click(`${box} .btn-ok`)

    await page.click('#checkout [data-navigation-target]')
    await page.click('#inputmyids')
    await page.click('#cleancart')
    await expect(page.locator(box)).toContainText('是否要清空')
    await scan(page, darjeeling)
    await page.click(`${box} .btn-ok`)
    // The second product is the next customer's.
    await expect(page.locator(lines)).toHaveText([/大吉嶺/])
    // The cart that was cleared also held this tea. A quantity of 2 would mean that its old line
    // had survived, so 1 shows that only the scan made under the question is left.
    await expect(page.locator('#cartarea .pqcartitem')).toHaveText(['1'])
    await scan(page, darjeeling)
    await expect(page.locator('#cartarea .pqcartitem')).toHaveText(['2'])
    expect(await shop.orders()).toEqual([])
  })

  test('goods scanned under a question about credit or a parked sale are sold, and Escape says no', async ({
    page,
  }) => {
    await openSale(page)
    await scan(page, assam)
    await page.click('#gocheckout')
    await page.click('#call_voucher_pay')
    await scan(page, 'ctoken128')
    await page.click('#search_inv_id')
    await expect(page.locator(box)).toContainText('核銷')
    await scan(page, darjeeling)
    await expect(page.locator(lines)).toHaveCount(2)
    // One Escape closes one layer: the box goes and the credit dialog under it stays. The second
    // Escape below closes that dialog.
    await press(page, 'Escape')
    await expect(page.locator(box)).toHaveCount(0)
    await expect(page.locator('#voucher_payModal')).toBeVisible()
    await press(page, 'Escape')

    await page.click('#checkout [data-navigation-target]')
    await page.click('#save_cart')
    await expect(page.locator(lines)).toHaveCount(0)
    await page.click('#savecart_btn')
    await page.click('.opensetcart')
    await scan(page, puerh)
    // Enter accepts the question, and the parked goods come back in front of the one scanned
    // meanwhile, which is why the expected order ends with 普洱.
    await answer(page, 'Enter')
    await expect(page.locator(lines)).toHaveText([/阿薩姆/, /大吉嶺/, /普洱/])

    await page.click('#logout_btn')
    await scan(page, handBrewed)
    await expect(page.locator('#superoptionModal')).toBeVisible()
    // Tab moves off the button that Enter would press at once, so this declines the sign-out. The
    // options dialog that the scan had opened is still there and must get the focus back.
    await answer(page, 'Tab', 'Enter')
    await expect(page.locator(box)).toHaveCount(0)
    await expect(page.locator('#superoptionModal')).toBeFocused()
  })

  test('a scan answers no question about parked orders or a stock-take', async ({ page, shop }) => {
    await openSale(page)
    await scan(page, assam)
    await page.click('#save_cart')
    await page.click('#savecart_btn')
    await page.click('.delcartlist')
    await scan(page, darjeeling)
    await expect(page.locator(box)).toContainText('是否要刪除暫存訂單')
    await expect(page.locator('.opensetcart')).toHaveCount(1)
    await answer(page, 'Enter')
    await expect(page.locator('.opensetcart')).toHaveCount(0)
    await press(page, 'Escape')
    await expect(page.locator(lines)).toHaveText([/大吉嶺/])

    await page.click('#inventory_order_list')
    await page.click('[data-dialog=inventory_add]')
    await page.fill('#inventory_title_name', '紅茶')
    await page.click('#inventory_add_btn')
    await page.click('.inventory_order_detail:has-text("紅茶")')
    await page.click('#comp_inventory')
    // During a stock-take a scan counts the product instead of selling it, even under a question.
    // This one and the scan under the next question make the count of 2 that is looked for in the
    // saved list.
    await scan(page, assam)
    await expect(page.locator(box)).toContainText('是否要完成盤點')
    await press(page, 'Escape')
    await page.click('#cancel_inventory_order')
    await scan(page, assam)
    await expect(page.locator(box)).toContainText('是否嘗試儲存')
    await answer(page, 'Enter')
    await expect(page.locator('#inventory_order_html')).toBeVisible()
    const counted = (await shop.requests('save_inventory')).at(-1)!.item_list_json!
    // The saved list is an object, so its values are searched. Number() lets the check hold
    // whether a quantity was sent as a number or as text.
    expect(
      Object.values<{ inventory_qty: unknown }>(JSON.parse(counted)).map(({ inventory_qty }) => Number(inventory_qty)),
    ).toContain(2)
    // The one in the cart is the tea from the first half of the test. Counting two of the other
    // tea has sold nothing.
    await expect(page.locator('#cartarea .pqcartitem')).toHaveText(['1'])
  })

  test('half a price on the keypad is no price when a scan opens a dialog or a box over it', async ({ page, shop }) => {
    await openSale(page, '?platform=android')
    await scan(page, assam)
    await page.click('.line .name')
    await page.click('#cartitem_price')
    const price = page.locator('#cnewprice')
    // The same scan covers the price field in two ways. With the network there, the product's
    // options open in a dialog. With it cut off, a box appears instead.
    for (const [isAway, over] of [
      [false, '#superoptionModal'],
      [true, box],
    ] as const) {
      await page.click('#keypad [data-key="5"]')
      await expect(price).toHaveValue('5')
      await shop.cutOff(isAway)
      await scan(page, handBrewed)
      await expect(page.locator(over)).toBeVisible()
      // The 5 was the start of a price, so it is dropped and the field shows 68 again. Otherwise a
      // tea could be sold for $5 because a colleague scanned something.
      await expect(price).toHaveValue('68')
      await press(page, 'Escape')
      await expect(price).toBeFocused()
    }
    await shop.cutOff(false)
    // The first 5 must replace the 68 that was put back, not follow it. Then 5 and 5 give 55.00,
    // where appending would give 6855.
    for (const key of ['5', '5', 'accept']) await page.click(`#keypad [data-key="${key}"]`)
    await expect(page.locator(lines)).toContainText('55.00')
  })

  test('half a discount is none when a scan opens a dialog over it', async ({ page }) => {
    await openSale(page)
    await scan(page, assam)
    await page.click('[data-dialog=newGroup]')
    await press(page, '1')
    await scan(page, handBrewed)
    await expect(page.locator('#superoptionModal')).toBeVisible()
    await press(page, 'Escape')
    await expect(page.locator('#discount_p')).toBeFocused()
    // The 1 typed before the scan must be gone. If it were kept, these keys would make 115 instead
    // of 15.
    await press(page, '1', '5', 'Enter')
    await expect(page.locator('#discount_valtext_0')).toHaveText('15% OFF')
  })

  test('goods scanned while the network is away are named, and none is said to be sold', async ({ page, shop }) => {
    await openSale(page)
    await page.click('[data-dialog=settingModal]')
    await shop.cutOff(true)
    await scan(page, assam, assam, handBrewed)
    // A product scanned twice is listed twice, so staff can match the list with the goods in front
    // of them. The scans share one box instead of opening one each.
    await expect(page.locator(`${box} li`)).toHaveText([/阿薩姆/, /阿薩姆/, /手沖/])
    await expect(page.locator(box)).toHaveCount(1)
    expect(await noticed(page)).not.toContain('已加入購物車')
    await shop.cutOff(false)
    await page.click(`${box} .btn-ok`)
    await scan(page, assam)
    await expect.poll(() => noticed(page)).toContain('已加入購物車：阿薩姆')
    // One, not three: the codes read while the network was away aren't sold afterwards, and staff
    // have to scan them again.
    await expect(page.locator('#cartarea .pqcartitem')).toHaveText(['1'])
  })
})

test('fast fingers sign in', async ({ page }) => {
  await keepKeyTimes(page)
  await page.goto('/login.html')
  await page.fill('#email', 'cashier@shop.test')
  await page.focus('#password')
  // Keys this quick resemble a reader's, and the Enter at the end completes the likeness. They
  // must still reach the password field and submit the form.
  await typeFast(page, ...'demo', 'Enter')
  await page.waitForURL(/index\.html/)
})

test('typed letters find products without a tap on the field with the green frame', async ({ page }) => {
  await keepKeyTimes(page)
  await openSale(page)
  await typeFast(page, ...assam, 'Enter')
  await expect(page.locator(lines)).toHaveCount(1)
  // The tap takes the focus off the search field, so the backtick and the arrow that follow work
  // as shortcuts: one opens the checkout and the other chooses the card.
  await page.locator('#cartarea').click()
  await press(page, '`', 'ArrowRight')
  await expect(page.locator('#setpayment')).toHaveText('信用卡 $ 68.00')

  // These letters don't go to the order search, which staff have used last.
  await page.click('#order_history_btn')
  await page.click('#searchorderinfos')
  await press(page, '6')
  await page.click('.entry[data-navigation-target=chat]')
  await press(page, 't', 'e', 'a')
  await expect(page.locator('#search_input')).toHaveValue('tea')
})

test('staff who look at orders can scan receipts, and products are still sold', async ({ page, shop }) => {
  await openSale(page)
  await page.click('#order_history_btn')
  // With the order history open, a short number is looked up as an order. It matches the end of
  // the full number, so 109014 opens CO#1536109014.
  await scan(page, '109014')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536109014')
  await page.click('#closedetail')
  await page.click('#order_search_btn')
  await page.click('#getshoporderlist')
  await expect(page.locator('#m_ol_setting')).toBeHidden()
  // An order in the list opens without a new search, so the list stays.
  await page.click('[data-oid="109017"]')
  await scan(page, '109013')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536109013')
  await page.click('#closedetail')
  await expect(page.locator('[data-oid="109017"]')).toBeChecked()
  // A part of a tea's barcode doesn't sell the tea.
  await scan(page, '104015')
  await expect(page.locator('#order_list_none')).toHaveText('沒有訂單')
  await expect(page.locator(lines)).toHaveCount(0)
  await scan(page, darjeeling)
  await expect(page.locator(lines)).toHaveCount(1)

  // While the order on the screen is being changed, a scan opens no other.
  await scan(page, '109017')
  await page.selectOption('#ordertype', 'C')
  // Holds back the shop's reply until the returned function is called. Within this test the name
  // hides the imported helper that answers boxes.
  const answer = await shop.holdBack('order_order_status_pos')
  await page.click('#chgordertype')
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await scan(page, '109014')
  await expect.poll(() => noticed(page)).toContain('未開啟訂單 109014')
  await answer()
  await expect(page.locator('#order_status_text')).toHaveText('已取消')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536109017')
})

test('what staff are typing when a colleague scans is used once they have finished it', async ({ page }) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('[data-dialog=newGroup]')
  // The 200 ms between keys mark them as a person's, not a reader's. The scan that follows opens
  // no dialog, so the unfinished 2 stays and the later 5 makes it 25.
  await page.locator('#discount_p').pressSequentially('2', { delay: 200 })
  await scan(page, darjeeling)
  await expect(page.locator(lines)).toHaveCount(2)
  await expect(page.locator('#discount_p')).toHaveValue('2')
  // Just after a code, the key would still count as the reader's.
  await page.waitForTimeout(100)
  await page.locator('#discount_p').pressSequentially('5', { delay: 200 })
  await scan(page, darjeeling)
  await press(page, 'Enter')
  await expect(page.locator('#discount_valtext_0')).toHaveText('25% OFF')
})

test('what is typed after a scan replaces the number that was selected before it', async ({ page }) => {
  await openSale(page)
  await scan(page, assam)
  const quantity = page.locator('.pqcartitem').first()
  for (const [field, pieces] of [
    ['#cnewqtys', '3'],
    ['#cnewqty', '2'],
  ] as const) {
    await quantity.click()
    await expect(page.locator(field)).toBeFocused()
    // The scan arrives while the old quantity is selected. If that selection were lost, typing 3
    // over 1 would give 13, and in the second round 2 over 3 would give 32.
    await scan(page, darjeeling)
    await press(page, pieces, 'Enter')
    await expect(quantity).toHaveText(pieces)
    // From the device's keyboard to the keypads.
    await page.click('#swkeyboard')
  }

  await page.click('#gocheckout')
  await page.focus('#payamtinput')
  await press(page, '8')
  await page.focus('[datatext=現金支付]')
  await press(page, 'Enter')
  const amount = page.locator('#payamtinput')
  await expect(amount).toBeFocused()
  // This amount is only proposed and changes with the total, so the 2 typed later replaces it.
  // After that the field holds typed text, which the next scan must leave alone: the 0 is added to
  // it and makes 20.
  const proposed = await amount.inputValue()
  await scan(page, puerh)
  await expect(amount).not.toHaveValue(proposed)
  await press(page, '2')
  const total = await page.locator('#checkoutprice').textContent()
  await scan(page, puerh)
  await expect(page.locator('#checkoutprice')).not.toHaveText(total!)
  await press(page, '0')
  await expect(amount).toHaveValue('20')
})
