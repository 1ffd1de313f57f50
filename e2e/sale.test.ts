/*
 * Runs whole sales through the till, from sign-in and scanning to payment, and compares the page
 * with the orders that the shop has received. Much of it is about things that happen at the wrong
 * moment: an answer is lost, a price arrives late, a product is scanned into an open checkout, or
 * staff type while the till is still calculating. The shop fixture causes these by losing,
 * replacing or holding back single replies, and a held reply comes when the test calls the
 * function it was given. Loops turn tables of cases into separate tests, and short waits keep
 * typed keys apart from scanned ones.
 */
import type { Page } from '@playwright/test'
import {
  assam,
  attach,
  darjeeling,
  expect,
  noticed,
  openSale,
  pay,
  press,
  puerh,
  scan as read,
  type ShopHandle,
  search,
  signIn,
  speakEnglish,
  test,
} from './shop.ts'

/**
 * Scans codes one by one and waits for a new cart line after each. It suits only products that
 * aren't in the cart yet: a second scan of the same one raises its quantity, adds no line, and
 * would time out here. Tests that repeat a product call read directly.
 */
async function scan(page: Page, ...codes: string[]) {
  const lines = page.locator('#cartarea .cartitem')
  // The catalogue has arrived when it finds something.
  await search(page, '紅茶')
  await expect(page.locator('[id="11011"]')).toBeVisible()
  for (const code of codes) {
    const before = await lines.count()
    await read(page, code)
    await expect(lines).toHaveCount(before + 1)
  }
}

const total = (page: Page) => page.locator('#grandtotal')

// The first column is both the suffix of the test's name and the switch for the language: it is
// empty for Chinese, so the step to English is skipped.
for (const [language, submit, question, done] of [
  ['', '落 單', '您確認落單嗎?', '恭喜! 你已成功落單!'],
  ['_en', 'Check out', 'Have you confirmed the order?', 'Congratulations! You have successfully order!'],
] as const) {
  test(`from the sign-in to an order that exists once${language}`, async ({ page, shop, boxes }) => {
    await signIn(page)
    if (language) {
      await speakEnglish(page)
    }
    await scan(page, assam)
    await page.click('#gocheckout')
    await page.click('#cart_payment_option [datatext=現金支付]')
    await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
    // The cash tapped before had covered the sale, so it could be submitted. Choosing a note
    // starts the payment again, and the button stays hidden until 100 - 68 = 32 of change has been
    // worked out.
    await page.click('[moptext="100"]')
    await expect(page.locator('#gogocheckoutbtn')).toBeHidden()
    await page.click('[datatext=現金支付找續]')
    await expect(page.locator('#returnmoney')).toContainText('32.00')
    await expect(page.locator('#gogocheckoutbtn')).toHaveText(submit)
    await page.click('#gogocheckoutbtn')

    await expect.poll(() => noticed(page)).toContain(`success ${done}`)
    expect(boxes.join()).toContain(question)
    await expect(page.locator('#chat')).toBeVisible()
    await expect(total(page)).toContainText('0.00')
    const orders = await shop.orders()
    // The order records 68, what the goods cost, and not the 100 that was handed over. Comparing
    // the whole list also proves that there is one order only.
    expect(orders.map(({ fields }) => [fields.checkoutprice, fields.pay_array])).toEqual([
      ['68.00', { 現金支付找續: '68' }],
    ])
    // The customer still waits for the change.
    await page.click('#reloadpage')
    // The reload button passes through the sign-in page and returns without anyone typing a
    // password. The change due has to survive both page loads.
    await page.waitForURL(/login\.html/)
    await page.waitForURL(/index\.html/)
    await expect(page.locator('#change_amount')).toContainText('32.00')
    await expect(page.locator('#change_due')).toBeVisible()
  })
}

test('an order whose answer is lost exists once, however often it is sent', async ({ page, shop, boxes }) => {
  await signIn(page)
  await scan(page, assam)
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await pay(page)
  await expect.poll(() => boxes.join()).toContain('服務沒有回應')
  await expect(total(page)).toContainText('68.00')

  await page.reload()
  // Parking and reopening must keep the knowledge that this sale was already sent, as well as its
  // goods. The checkout still shows the reason, and sending it again doesn't create a second
  // order.
  await page.click('#save_cart')
  await expect(total(page)).toContainText('0.00')
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  await page.click('#gocheckout')
  await expect(page.locator('#refused_reason')).toContainText('服務沒有回應')
  await page.click('#gogocheckoutbtn')
  await expect(total(page)).toContainText('0.00')
  expect(await shop.orders()).toHaveLength(1)

  // The parked cart stays in the list. Opened for the next customer, it is a new sale.
  await page.click('#savecart_btn')
  await page.click('.opensetcart')
  await pay(page)
  await expect(total(page)).toContainText('0.00')
  expect(await shop.orders()).toHaveLength(2)
})

test('staff who find an order in the history end its sale with one button', async ({ page, shop }) => {
  await signIn(page)
  await scan(page, assam, darjeeling)
  await expect(total(page)).toContainText('198.00')
  await shop.next({ todo: 'checkout_pos_v4', lost: true })
  await page.click('#gocheckout')
  await page.click('[moptext="500"]')
  await page.click('[datatext=現金支付找續]')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#change_amount')).toContainText('302.00')
  await page.click('#order_history_btn')
  await expect(page.locator('.order').first()).toContainText('198.00')
  await page.click('#gocheckout')
  // The sale is closed without being sent again, since the order is already in the history. The
  // 500 - 198 = 302 of change stays on the screen, because the customer may not have received it
  // yet.
  await page.click('.order_is_there')
  await expect(total(page)).toContainText('0.00')
  await expect(page.locator('#change_amount')).toContainText('302.00')
  expect(await shop.orders()).toHaveLength(1)
})

for (const [reason, reply, told] of [
  ['a refusal of one of two orders', { status: 400, msg: '請稍後再試 Try again later' }, '請稍後再試'],
  ['a login that is replaced between two orders', { status: 100 }, '您已在其他設備登入'],
] as const)
  test(`${reason} leaves goods in the cart, paid for, until their order is accepted`, async ({ page, shop, boxes }) => {
    await signIn(page)
    // These two teas belong to different cs_id values, so one payment of 68 + 180 = 248 leads to
    // two orders.
    await scan(page, assam, puerh)
    // The shop's own order is sent first, and gets this reply.
    await shop.next({ todo: 'checkout_pos_v4', reply })
    await pay(page)
    await expect.poll(() => boxes.join()).toContain(told)
    // After a refusal the till stays open with the unsold tea, and the test signs out by itself.
    // After a replaced login the page goes to the sign-in on its own, so there is nothing to check
    // or tap here.
    if (reply.status === 400) {
      await expect(total(page)).toContainText('68.00')
      await expect(page.locator('#checkout .notice')).toBeVisible()
      await expect(page.locator('.order_is_there')).toBeHidden()
      await page.click('#logout_btn')
    }
    await page.waitForURL(/login\.html/)
    await signIn(page)
    await expect(total(page)).toContainText('68.00')
    await page.click('#gocheckout')
    // No payment is chosen again: the money taken before still counts for the goods that were left
    // behind.
    await page.click('#gogocheckoutbtn')
    await expect(total(page)).toContainText('0.00')
    const orders = await shop.orders()
    // The order with cs_id 7 was accepted at the first attempt, and the shop's own only after the
    // second sign-in. Each carries the total of the whole sale, not of its own goods.
    expect(orders.map(({ fields: { cs_id, checkoutprice } }) => [cs_id, checkoutprice])).toEqual([
      ['7', '248.00'],
      ['0', '248.00'],
    ])
    // Both orders share one setrand although a new sign-in lies between them, so the later one
    // still belongs to the same sale.
    expect(new Set(orders.map(({ fields }) => fields.setrand)).size).toBe(1)
  })

test('a sale is made with the keyboard alone', async ({ page, shop }) => {
  await signIn(page)
  await scan(page, assam)
  await page.click('#search_input')
  // The backslash would submit from an open checkout, but in the search field it is ordinary text.
  // The backtick below does open the checkout although the field still has the focus.
  await page.keyboard.type('\\、', { delay: 60 })
  await expect(page.locator('#search_input')).toHaveValue('\\、')
  await expect(page.locator('#checkout')).toBeHidden()
  await press(page, '`')
  await expect(page.locator('#checkout')).toBeVisible()
  await press(page, 'ArrowRight')
  await expect(page.locator('#setpayment')).toHaveText('信用卡 $ 68.00')
  await press(page, 'ArrowLeft')
  await expect(page.locator('#setpayment')).toHaveText('現金支付 $ 68.00')
  await press(page, 'Enter')
  await expect(total(page)).toContainText('0.00')

  await scan(page, assam)
  await page.locator('#cartarea').click()
  await press(page, '`')
  // Cash payments add up: 20 and then 100 make 120, which leaves 120 - 68 = 52 of change. The two
  // Enters in the loop record an amount, and the one after the loop ends the sale.
  for (const [amount, paid] of [
    ['20', '現金支付 $ 20.00'],
    ['100', '現金支付 $ 120.00 · 找續 $ 52.00'],
  ] as const) {
    await page.focus('#payamtinput')
    await page.keyboard.type(amount, { delay: 60 })
    await press(page, 'Enter')
    await press(page, 'Enter')
    await expect(page.locator('#setpayment')).toHaveText(paid)
  }
  await press(page, 'Enter')
  await expect(total(page)).toContainText('0.00')

  await scan(page, assam)
  await press(page, '`')
  await page.focus('#payamtinput')
  await page.keyboard.type('20', { delay: 60 })
  await press(page, 'ArrowLeft')
  await press(page, 'Enter')
  await press(page, 'Enter')
  await expect(page.locator('#payamtinput')).toBeFocused()
  await press(page, 'ArrowRight')
  // The arrow moves to the card, which takes what the cash has left open: 68 - 20 = 48.
  await expect(page.locator('#setpayment')).toHaveText('現金支付 $ 20.00 · 信用卡 $ 48.00')
  await press(page, '\\')
  await expect(total(page)).toContainText('0.00')
  expect(await shop.orders()).toHaveLength(3)
})

test('no key sells while the catalogue that tells the prices is on its way', async ({ page, shop }) => {
  await openSale(page)
  await read(page, darjeeling)
  await attach(page)
  await expect(total(page)).toContainText('99.00')
  // The hold must be in place before the reload, which requests the catalogue anew. With the
  // catalogue there, the three keys pressed below would open the checkout, choose the card and
  // sell.
  const catalogue = await shop.holdBack('search_product2')
  await page.reload()
  await expect(page.locator('.preloader-overlay')).toBeVisible()
  await press(page, '`', 'ArrowRight', 'Enter')
  await catalogue()
  await expect(total(page)).toContainText('99.00')
  expect(await shop.orders()).toEqual([])
})

// Each row has a way to pay, the control that starts it, and a check of the amount it proposes.
// That must be 306, five teas at 61.20, and not the 340 shown while the old price of 68 still
// applies.
for (const [way, control, proposed] of [
  ['cash', '[datatext=現金支付]', (page: Page) => expect(page.locator('#setpayment')).toHaveText('現金支付 $ 306.00')],
  ['credit', '#call_voucher_pay', (page: Page) => expect(page.locator('#amount')).toHaveValue('306')],
  [
    'a card',
    '#call_macaupass_ecr_pay_macaupass',
    (page: Page) => expect(page.locator('#macaupass_ecr_amount')).toHaveValue('306'),
  ],
] as const) {
  test(`${way} waits for the price of what is scanned into the open checkout`, async ({ page, shop }) => {
    await openSale(page, '?terminal=simulated')
    await read(page, assam, assam, assam, assam)
    await page.click('#gocheckout')
    await expect(total(page)).toContainText('272.00')
    // Five teas cost less each, once the new prices have come.
    const prices = await shop.holdBack('update_cart')
    await read(page, assam)
    await expect(total(page)).toContainText('340.00')
    // The tap comes while the price is held back. It must neither be lost nor go ahead with 340,
    // but wait and then use the new total.
    await page.click(control)
    await prices()
    await proposed(page)
  })
}

test('after a first payment, the amount of the next one can be typed at once', async ({ page }) => {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('[moptext="20"]')
  await page.click('[datatext=現金支付]')
  // Nothing is tapped or focused first, so the digits must find the amount field by themselves.
  // They must also replace the 48 that is proposed there after the first 20.
  await page.keyboard.type('30', { delay: 60 })
  await page.click('[datatext=信用卡]')
  await expect(page.locator('#setpayment')).toHaveText('現金支付 $ 20.00 · 信用卡 $ 30.00')
})

test('what staff type in the checkout is the next amount, whatever they have done since the last payment', async ({
  page,
}) => {
  await openSale(page, '?terminal=simulated')
  const dialog = async (opener: string) => {
    await page.click(opener)
    await press(page, 'Escape')
  }
  // A step may name the amount still due at the end. Usually it is 68 - 30 - 20 = 18. With a
  // member the tea costs 61.20, which leaves 11.20.
  const steps: [what: string, step: () => Promise<unknown>, due?: string][] = [
    ['a tap beside all controls', () => page.click('#checkout .board')],
    ['another preset', () => page.click('[moptext="10"]')],
    ['discounts', () => dialog('#pos [data-dialog=newGroup]')],
    ['the terminal', () => dialog('#call_macaupass_ecr_pay_macaupass')],
    ['a letter', () => page.keyboard.type('x')],
    [
      'a member',
      async () => {
        await attach(page)
        // The digits typed next would land in the member field if it still had the focus.
        await expect(page.locator('#inputmyids')).not.toBeFocused()
      },
      '11.20',
    ],
  ]
  for (const [what, step, due = '18.00'] of steps) {
    await scan(page, assam)
    await page.click('#gocheckout')
    await page.keyboard.type('30', { delay: 60 })
    await page.click('[datatext=信用卡]')
    await step()
    await page.keyboard.type('20', { delay: 60 })
    await page.click('[datatext=現金支付]')
    await expect(page.locator('#setpayment'), what).toHaveText('信用卡 $ 30.00 · 現金支付 $ 20.00')
    await expect(page.locator('#still_due'), what).toContainText(due)
    // Pays the rest so that the sale can end. The next round needs an empty cart, because scan
    // waits for a new line.
    await page.click('[datatext=微信支付]')
    await page.click('#gogocheckoutbtn')
    await expect(total(page)).toContainText('0.00')
  }
})

test('an amount that staff have typed stays though the total changes, and not for the next customer', async ({
  page,
}) => {
  await openSale(page)
  const amount = page.locator('#payamtinput')
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('[moptext="50"]')
  await read(page, darjeeling)
  await expect(total(page)).toContainText('198.00')
  // A chosen amount is what the customer has handed over, so it stays at 50 although the total
  // rises to 198. Paying it leaves 148, which is a proposal and grows to 216 with the next tea.
  await expect(amount).toHaveValue('50')
  await page.click('[datatext=現金支付]')
  await expect(amount).toHaveValue('148.0')
  // This amount was only proposed, so it follows the total.
  await read(page, assam)
  await expect(amount).toHaveValue('216.0')
  await page.fill('#payamtinput', '30')
  await page.click('[datatext=信用卡]')
  await page.fill('#payamtinput', '20')
  // Taking the payments back also drops the 20 that was typed but not yet paid, so it can't be
  // used by mistake later.
  await page.click('#setpayment')
  await expect(amount).toHaveValue('')
})

for (const [what, step] of [
  ['', async () => {}],
  [
    ' and typed once more',
    async (page: Page) => {
      // Some Chinese input methods write wide digits.
      await page.keyboard.insertText('１')
      await expect(page.locator('#payamtinput')).toHaveValue('1')
      await page.keyboard.type('00', { delay: 60 })
    },
  ],
] as const) {
  test(`cash that was given${what} still counts when another product is scanned`, async ({ page }) => {
    await openSale(page)
    await scan(page, assam)
    await page.click('#gocheckout')
    await page.click('[moptext="100"]')
    await page.click('[datatext=現金支付找續]')
    await page.click('#checkout .board')
    // Letters aren't part of an amount. They must not clear the 100, nor the change of 32 that was
    // worked out from it.
    await press(page, 'x', 'x')
    await expect(page.locator('#returnmoney')).toContainText('32.00')
    await page.click('#cancelcheckout')
    await page.click('#gocheckout')
    await expect(page.locator('#checkout')).toBeFocused()
    await page.focus('#payamtinput')
    await press(page, 'x')
    await expect(page.locator('#returnmoney')).toContainText('32.00')
    await step(page)
    // Keys typed just before a code would be taken for a part of it.
    await page.waitForTimeout(200)
    await read(page, assam)
    await expect(total(page)).toContainText('136.00')
    // The second tea makes the total 136, so the note no longer covers it. The cash is recorded as
    // the 100 that was given, not as the new total, and 36 is still due.
    await page.click('[datatext=現金支付]')
    await expect(page.locator('#setpayment')).toHaveText('現金支付 $ 100.00')
    await expect(page.locator('#still_due')).toContainText('36.00')
  })
}

test('cash can be typed before the first price is there, and is forgotten if staff leave the checkout', async ({
  page,
  shop,
}) => {
  await openSale(page)
  const price = await shop.holdBack('get_wholesale_price')
  await read(page, assam)
  await page.click('#gocheckout')
  await page.click('[moptext="50"]')
  await page.click('#cancelcheckout')
  await page.click('#gocheckout')
  // Leaving the checkout drops an amount that was chosen but not used. If the 50 stayed, it could
  // pass for the next customer's cash.
  await expect(page.locator('#payamtinput')).toHaveValue('')
  await page.click('[moptext="100"]')
  await price()
  await expect(total(page)).toContainText('68.00')
  await page.click('[datatext=現金支付找續]')
  await expect(page.locator('#returnmoney')).toContainText('32.00')
})

/** Opens the checkout for $136. The price is on its way, and comes when the test calls what this returns. */
async function payBeforePrice(page: Page, shop: ShopHandle): Promise<() => Promise<void>> {
  await openSale(page)
  await scan(page, assam)
  await page.click('#gocheckout')
  // Held back only after the first tea has its price, so just the request for the second is
  // delayed. The 136.00 that appears meanwhile is 2 × 68.
  const price = await shop.holdBack('update_cart')
  await read(page, assam)
  await expect(total(page)).toContainText('136.00')
  // Keys typed just after a code would be taken for a part of it.
  await page.waitForTimeout(200)
  return price
}

for (const [next, due] of [
  ['66', '4.00'],
  ['20', '50.00'],
] as const) {
  test(`$66, and then $${next} typed while the price is on its way, are two payments`, async ({ page, shop }) => {
    const price = await payBeforePrice(page, shop)
    await page.keyboard.type('66', { delay: 60 })
    await page.click('[datatext=信用卡]')
    await page.keyboard.type(next, { delay: 60 })
    await price()
    // Once the price is there, the tap on the card is settled with the 66 typed before it. The
    // digits typed after the tap are a new amount, even when they are 66 again. Of 136, 70 is then
    // left, and paying 66 or 20 leaves 4 or 50.
    await expect(page.locator('#setpayment')).toHaveText('信用卡 $ 66.00')
    await page.click('[datatext=現金支付]')
    await expect(page.locator('#setpayment')).toHaveText(`信用卡 $ 66.00 · 現金支付 $ ${next}.00`)
    await expect(page.locator('#still_due')).toContainText(due)
  })
}

test('if staff tap a larger note while the first is still being counted, the change is for the larger one', async ({
  page,
  shop,
}) => {
  const price = await payBeforePrice(page, shop)
  await page.click('[moptext="500"]')
  await page.click('[datatext=現金支付找續]')
  // The payment with the first note is still waiting for the price. A new amount replaces it, so
  // no payment is listed once the price arrives, and cash has to be tapped again.
  await page.click('[moptext="1000"]')
  await price()
  await expect(page.locator('#checkout')).not.toHaveClass(/settling/)
  await expect(page.locator('#setpayment')).toHaveText('')
  // Sooner, this would count as a double tap.
  await page.waitForTimeout(400)
  await page.click('[datatext=現金支付找續]')
  // 1000 - 136 = 864. With the first note it would be 364, and the customer would get too little.
  await expect(page.locator('#returnmoney')).toContainText('864.00')
})
