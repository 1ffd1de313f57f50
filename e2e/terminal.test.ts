import type { Page } from '@playwright/test'
import {
  assam,
  attach,
  changeQuantity,
  expect,
  findOrder,
  noticed,
  openSale,
  type ShopHandle,
  scan,
  signIn,
  test,
  typeAnswer,
} from './shop.ts'

const notice = (page: Page) => page.locator('#open_charge')
const taken = (page: Page) => page.locator('.use_macaupass_ecr_list')

async function openTerminal(page: Page) {
  await openSale(page, '?terminal=simulated')
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_macaupass_ecr_pay_macaupass')
}

async function charge(page: Page, shop: ShopHandle, held: string, amount?: string) {
  if (held === 'wallet') await page.click('#mpecr_simplepay')
  if (amount) await page.fill('#macaupass_ecr_amount', amount)
  await page.click('#macaupass_ecr_sale')
  await shop.hold(held)
}

/** The terminal takes the money and doesn't answer, until the screen gives up. */
async function chargeInSilence(page: Page, shop: ShopHandle, held = 'card') {
  await page.clock.install()
  await openTerminal(page)
  await shop.fail({ terminal: 'silent' })
  await charge(page, shop, held)
  await page.clock.runFor(21_000)
}

test('a sale is paid by card, by wallet and in cash, after a wallet payment was voided', async ({ page, shop }) => {
  await openTerminal(page)
  await charge(page, shop, 'card', '30')
  await expect(page.locator('#macaupass_ecr_payModal .macaupass_result')).toContainText('卡內餘額: MOP 470.00')
  await expect(page.locator('#macaupass_ecr_amount')).toHaveValue('38')
  await charge(page, shop, 'wallet')
  await page.click('#macaupass_ecr_done')
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()

  const wallet = taken(page).filter({ hasText: '#000102' })
  await shop.fail({ terminal: 'unplugged' })
  await wallet.click()
  await page.click('#refund_terminal')
  await shop.fail({ terminal: '' })
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_payModal .connect_terminal')
  await expect(page.locator('#macaupass_ecr_payModal .macaupass_result')).toContainText('登入成功')
  await page.click('#macaupass_ecr_payModal header [data-close]')
  await wallet.click()
  await page.click('#refund_terminal')
  await expect(taken(page)).toHaveCount(1)
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => noticed(page)).toMatch(/success.*落單/)
  const [order] = await shop.orders()
  expect(order!.fields.pay_array).toEqual({ 澳門通支付平台: '30', 現金支付: '38' })
  expect(order!.fields.use_macaupass_ecr_payment_array).toMatch(/^{"macaupass":{"\d{14}-000101":"30.00"}}$/)
  expect(await shop.requests('use_macaupass_ecr')).toMatchObject([
    { cmd_paytype: 'macaupass' },
    { cmd_paytype: 'simplepay' },
    { cmd_paytype: 'VOID' },
  ])
})

test('a part in cash counts whatever happens after the terminal has charged the rest', async ({ page, shop }) => {
  await openSale(page, '?terminal=simulated')
  await scan(page, assam)
  await page.click('#gocheckout')
  await page.fill('#payamtinput', '30')
  await page.click('[datatext=現金支付]')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await charge(page, shop, 'card')
  await page.click('#macaupass_ecr_done')
  await scan(page, assam)
  await expect(page.locator('#still_due')).toContainText('68.00')
  await changeQuantity(page, 0, '1')
  await attach(page)
  await expect(page.locator('#returnmoney')).toContainText('6.80')
  await taken(page).click()
  await page.click('#refund_terminal')
  await page.click('#macaupass_ecr_reload')
  await shop.hold('card')
  await expect(page.locator('#still_due')).toContainText('31.20')
})

test('a card payment is refunded onto the card or into the wallet, and still counts if that fails', async ({
  page,
  shop,
}) => {
  await openTerminal(page)
  await charge(page, shop, 'card')
  await page.click('#macaupass_ecr_done')
  await taken(page).click()
  await page.click('#refund_terminal')
  await page.click('#macaupass_ecr_reload')
  await shop.hold('8102')
  await expect(page.locator('#macaupass_ecr_payModal .macaupass_result')).toContainText('沒有任何款項轉移')
  await expect(taken(page)).toHaveCount(1)
  // The card takes no refund, so the customer's wallet gets it.
  await page.click('#macaupass_ecr_payModal summary')
  await page.click('#macaupass_ecr_payModal .macaupass_reload_mpay_btn')
  await expect(page.locator('#macaupass_ecr_reload_amount')).toHaveValue('68.00')
  await page.click('#macaupass_ecr_reload')
  await shop.hold('wallet')
  await expect(taken(page)).toHaveCount(0)
  await expect
    .poll(async () => (await shop.requests('use_macaupass_ecr')).at(-1))
    .toMatchObject({ cmd_paytype: 'mpay_reload', macaupass_ecr_reload_type: '0' })
})

test('staff may take more than the total by card, see afterwards what to refund, and can’t order once the total has changed', async ({
  page,
  shop,
}) => {
  await openTerminal(page)
  await charge(page, shop, 'card', '140')
  await page.click('#macaupass_ecr_done')
  await page.click('#gogocheckoutbtn')
  await expect(page.locator('#change_due')).toContainText(/退款.*72\.00.*140\.00/s)

  await scan(page, assam)
  await page.click('#gocheckout')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await charge(page, shop, 'card', '140')
  await page.click('#macaupass_ecr_done')
  await expect(page.locator('#to_refund')).toContainText('72.00')
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
  await scan(page, assam)
  await expect(page.locator('#to_refund')).toContainText('4.00')
  await expect(page.locator('#gogocheckoutbtn')).toBeHidden()
  await expect(page.locator('#paylist_select')).toHaveText('請按付款單號旁的 ✕，並按該處所示全數退回')
})

test('money that the service has not recorded is never charged again, and counts after a reload', async ({
  page,
  shop,
}) => {
  await openTerminal(page)
  await shop.next({ todo: 'use_macaupass_ecr', lost: true })
  await charge(page, shop, 'card')
  await expect(notice(page)).toContainText('終端機已收款 $68.00 #000101，請勿再收。')
  await page.reload()
  await page.click('#gocheckout')
  await page.click('#complete_charge')
  await expect(taken(page)).toHaveCount(1)
  await expect(notice(page)).toBeHidden()
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
})

test('an exchange that a member has paid for is ordered as it was paid, although the page was loaded anew', async ({
  page,
  shop,
}) => {
  await openSale(page, '?terminal=simulated')
  await findOrder(page, '109005')
  await page.click('#return_product')
  await page.locator('.select_return_product_checkbox').first().click()
  await page.click('#return_product_btn')
  await expect(page.locator('#lv_name')).not.toContainText('客戶')
  for (const _ of [1, 2, 3]) await scan(page, assam)
  await page.locator('[data-dialog=newGroup]:visible').first().click()
  await page.click('#count_c')
  await page.fill('#discount_c', '5')
  await page.click('#discount_ok')
  await page.click('#gocheckout')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await charge(page, shop, 'card')
  await page.click('#macaupass_ecr_done')
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
  const sums = () => page.locator('#vip_discount_html, #cartarea, #gocheckout').allTextContents()
  const before = await sums()

  const repriced = page.waitForResponse((answer) => !!answer.request().postData()?.includes('todo=update_cart'))
  await Promise.all([repriced, page.reload()])
  await expect.poll(sums).toEqual(before)
  await page.click('.returnmode .return_product')
  await expect(page.locator('#orderid_text')).toHaveText('CO#1536109005')
  await page.click('#gocheckout')
  await page.click('#gogocheckoutbtn')
  await expect.poll(async () => (await shop.orders()).length).toBeGreaterThan(0)
  const { fields } = (await shop.orders())[0]!
  expect(fields).toMatchObject({ mem_id: '128', return_order_id: '109005' })
  expect(String(fields.use_macaupass_ecr_payment_array)).toContain(`:"${fields.checkoutprice}"}`)
})

test('a login that is replaced while a customer pays ends after the money is written down', async ({ page, shop }) => {
  await openTerminal(page)
  await page.click('#macaupass_ecr_sale')
  await shop.terminalAsks()
  // Signs in as another device does. Opening a second browser could take longer than the terminal waits.
  const form = {
    todo: 'poslogin',
    txtUName: 'cashier@shop.test',
    txtUPass: 'demo',
    devicetoken: '',
    devicePlatform: '',
  }
  await page.request.post('/api/index10.php', { form })
  await shop.hold('card')
  await page.waitForURL(/login\.html/)
  await signIn(page, undefined, '?terminal=simulated')
  await expect(notice(page)).toContainText('終端機已收款 $68.00 #000101，請勿再收。')
  await page.click('#complete_charge')
  await page.click('#gocheckout')
  await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
})

test('an answer that comes after the screen gave up still pays the sale, and only this one', async ({ page, shop }) => {
  await chargeInSilence(page, shop)
  await expect(notice(page)).toContainText('終端機沒有回應。請查看終端機有否扣款 $68.00')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_sale')
  await expect(page.locator('#macaupass_ecr_payModal')).toBeHidden()
  // The late answer comes along with the terminal's next one, to another question.
  await shop.fail({ terminal: 'noise' })
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_payModal summary')
  await page.click('#macaupass_ecr_payModal .macaupass_getsum_btn')
  await expect(page.locator('#macaupass_ecr_payModal .macaupass_result')).toContainText('澳門通卡->消費次數: 0001')
  await expect(taken(page)).toHaveCount(1)
  await expect(notice(page)).toBeHidden()
})

test('staff aren’t asked again about a payment that they have counted from its slip when the terminal confirms it', async ({
  page,
  shop,
}) => {
  await chargeInSilence(page, shop)
  await page.click('#complete_charge')
  await page.fill('.modal-box input', '000101')
  await page.click('.modal-box .btn-ok')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toHaveLength(1)
  // The terminal confirms it with its next answer, on a page that was loaded anew.
  await shop.fail({ terminal: 'noise' })
  await page.reload()
  await expect.poll(() => shop.requests('use_macaupass_ecr')).toHaveLength(1)
  await expect(notice(page)).toBeHidden()
})

test('cash that was handed over stays, with its change, once the wallet that has paid too is refunded', async ({
  page,
  shop,
}) => {
  await chargeInSilence(page, shop, 'wallet')
  await page.fill('#payamtinput', '100')
  await page.click('[datatext=現金支付找續]')
  await page.click('#complete_charge')
  await typeAnswer(page, '000101')
  await expect(page.locator('#returnmoney')).toContainText('100.00')
  await shop.fail({ terminal: '' })
  await page.reload()
  await page.click('#gocheckout')
  await taken(page).click()
  await page.click('#refund_terminal')
  await expect(page.locator('#returnmoney')).toContainText('32.00')
  await expect(page.locator('#payamtinput')).toHaveValue('100')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toMatchObject([{ fields: { pay_array: { 現金支付找續: '68' } } }])
  await expect(page.locator('#change_amount')).toContainText('32.00')
})

test('a settlement for which staff have stopped waiting is recorded as soon as it comes', async ({ page, shop }) => {
  await page.clock.install()
  await openTerminal(page)
  await charge(page, shop, 'card')
  await page.click('#macaupass_ecr_done')
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_payModal summary')
  await shop.fail({ terminal: 'silent' })
  await page.click('#macaupass_ecr_payModal .macaupass_gettotal_btn')
  await expect(page.locator('.countdown_mpecr')).toBeVisible()
  await page.clock.runFor(61_000)
  const told = page.locator('#macaupass_ecr_payModal .macaupass_result')
  await expect(told).toContainText('完成後會自動記錄')
  await shop.fail({ terminal: 'noise' })
  await page.click('#macaupass_ecr_payModal .macaupass_getsum_btn')
  await expect.poll(() => noticed(page)).toContain('終端機已完成結算')
  const recorded = await shop.requests('use_macaupass_ecr_gettotal')
  expect(recorded.map(({ return_data }) => JSON.parse(return_data!).MSAMT)).toEqual(['68.00'])
})

test('a payment that is confirmed after its sale is over can count for the next sale, once that has goods', async ({
  page,
  shop,
}) => {
  await chargeInSilence(page, shop)
  await page.click('[datatext=現金支付]')
  await page.click('#gogocheckoutbtn')
  await expect.poll(() => shop.orders()).toHaveLength(1)
  await shop.fail({ terminal: 'noise' })
  await page.reload()
  await expect(notice(page)).toContainText('服務未確認記錄')
  await page.click('#complete_charge')
  await expect(notice(page)).toContainText('請退款給顧客。')
  await expect(page.locator('#complete_charge')).toBeHidden()
  await scan(page, assam)
  await expect(page.locator('#complete_charge')).toHaveText('計入現時的單')
})

test('staff are told of a pulled cable, and the terminal connects again', async ({ page, shop }) => {
  await openTerminal(page)
  await page.click('#macaupass_ecr_sale')
  await shop.terminalAsks()
  await shop.fail({ terminal: 'unplugged' })
  await expect(notice(page)).toContainText('請查看終端機有否扣款 $68.00，切勿重複收款。與終端機的連接已中斷')
  await page.click('#forget_charge')
  await shop.fail({ terminal: '' })
  await page.click('#call_macaupass_ecr_pay_macaupass')
  await page.click('#macaupass_ecr_payModal .connect_terminal')
  await page.click('#mpecr_simplepay')
  await page.click('#macaupass_ecr_sale')
  await shop.hold('coupon')
  await expect(page.locator('#macaupass_ecr_payModal .macaupass_result')).toContainText('茶禮現金券')
  await expect(taken(page)).toContainText('電子優惠券')
})

test('a coupon can’t be refunded, so it still pays for all when a member’s price is lower', async ({ page, shop }) => {
  await openTerminal(page)
  await page.click('#mpecr_simplepay')
  await page.click('#macaupass_ecr_sale')
  await shop.hold('coupon')
  await page.click('#macaupass_ecr_done')
  await attach(page)
  await expect(page.locator('#checkoutprice')).toHaveText('61.20')
  await expect(page.locator('#to_refund')).toBeHidden()
  await page.click('#gogocheckoutbtn')
  await expect
    .poll(() => shop.orders())
    .toMatchObject([{ fields: { checkoutprice: '61.20', pay_array: { 澳門通支付平台: '68' } } }])
})

test('the terminal goes along when somebody opens the system in another tab', async ({ page, context }) => {
  await openSale(page, '?terminal=simulated')
  await expect(page.locator('body.with-terminal')).toBeAttached()
  const second = await context.newPage()
  await second.goto('/index.html?terminal=simulated')
  await expect(second.locator('body.with-terminal')).toBeAttached()
})

test('a page’s address can’t simulate a terminal where the shop has none', async ({ page }) => {
  await page.route('**/stand-in/terminal/**', (route) => route.fulfill({ status: 404, body: '{}' }))
  await openSale(page, '?terminal=simulated')
  await page.click('[data-dialog=settingModal]')
  await page.click('.macaupass_ecr_tab')
  await expect(page.locator('#macaupass_ecr .macaupass_result')).toContainText('尚未選擇設備')
  await expect(page.locator('#macaupass_ecr .connected_macaupass_ecr').first()).toBeHidden()
})
