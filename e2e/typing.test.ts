/*
 * Rings up sales in the browser and checks what typed digits do to quantities, prices, returns,
 * discounts and payments, once for each way of working in `hands`. The helpers `tap`, `type`,
 * `payCash` and `finish` are made anew for each of these, so a test's steps read the same whether
 * they end in a touch, a click, a keypad button or a key press. Every test opens a sale of its
 * own, but within it the steps build on each other. The expected sums follow from the prices:
 * assam costs 68.00 and darjeeling 130.00.
 */
import type { Page } from '@playwright/test'
import { assam, darjeeling, expect, findOrder, openSale, pay, press, scan, test } from './shop.ts'

const [ceylon, keemun, handBrewed] = ['4890000105012', '4890000103018', '4890000401015']

/**
 * A field, the controls that lead there, what stands there, the keys that staff press, and what must stand there then. A `*` is
 * another tap on the field, and a `?` a look at another window.
 */
type Case = [field: string, reach: string[], stood: string, keys: string, stands: string]

/**
 * The picture in a cart line both shows the number of pieces and opens the dialog that changes it.
 */
const quantity = '.cartitem .picture'
/**
 * Several rows type digits that begin with the old value, as 68 and then 685: were the old value
 * kept, the field would hold 68685. A second tap lets the next digit start over in the quantity,
 * so `3*5` gives 5, while a look away in the middle of a number must not, so `1?5` gives 15.
 */
const cases: Case[] = [
  ['cnewqty', [quantity], '1', '12', '12'],
  ['cnewqty', [quantity, 'cnewqty'], '1', '2', '2'],
  ['cnewprice', ['.cartitem .name', '#cartitem_price', 'cnewprice'], '68', '685', '685'],
  ['order_input', ['#order_history_btn', '#order_search_btn', 'order_input'], '109', '109005', '109005'],
  ['shiptelval', ['.pickup', 'shiptelval'], '66123456', '62222222', '62222222'],
  ['cnewqty', [quantity], '1', '3*5', '5'],
  ['cnewprice', ['.cartitem .name', '#cartitem_price', 'cnewprice'], '68', '*4?5', '45'],
  ['discount_p', ['[data-dialog=newGroup]', '#count_p', 'discount_p'], '', '1?5', '15'],
  ['shiptelval', ['.pickup', 'shiptelval'], '', '6600*?0128', '66000128'],
]

/** What staff look at in another window takes the focus from this one. */
async function lookAway(page: Page): Promise<void> {
  // With focus emulation on, a page believes that it has the focus even behind another one. It has
  // to be off before the other window opens, or the page would never notice the loss.
  const screen = await page.context().newCDPSession(page)
  const hasFocus = (enabled: boolean) => screen.send('Emulation.setFocusEmulationEnabled', { enabled })
  await hasFocus(false)
  const other = await page.context().newPage()
  await other.bringToFront()
  // Waits for the loss itself, since closing the other window too early would test nothing.
  await expect.poll(() => page.evaluate(() => document.hasFocus())).toBe(false)
  await other.close()
  await page.bringToFront()
  await hasFocus(true)
}

/**
 * The query also decides how digits are typed: where it isn't empty, `type` and `finish` use the
 * on-screen keypad, else real keys.
 */
const hands = [
  ['a finger on the keypad', '?platform=android', true],
  ['a finger and the device’s keyboard', '', true],
  ['a mouse and a keyboard', '', false],
] as const

for (const [name, query, hasTouch] of hands) {
  const tap = (page: Page, control: string) =>
    hasTouch ? page.locator(control).first().tap() : page.locator(control).first().click()

  // Goes key by key, as the keypad has one button for each character. An empty string types
  // nothing, which the split in the first test relies on.
  const type = async (page: Page, keys: string) => {
    for (const key of keys) {
      const onPad = page.locator(`#keypad [data-key="${key}"]`)
      if (query) await onPad.tap()
      else await press(page, key)
    }
  }

  // Leaves the checkout open. `way` is the `datatext` of the payment button, which takes the
  // amount typed just before.
  const payCash = async (page: Page, amount: string, way: string) => {
    await tap(page, '#gocheckout')
    await tap(page, '#payamtinput')
    await type(page, amount)
    await tap(page, `[datatext=${way}]`)
  }

  const finish = (page: Page) => (query ? tap(page, '#keypad [data-key=accept]') : press(page, 'Enter'))

  test.describe(name, () => {
    // Playwright refuses `tap()` in a context without touch, so this has to agree with the
    // `hasTouch` that the helpers go by.
    test.use({ hasTouch, isMobile: hasTouch, viewport: { width: 1024, height: 768 } })

    test('what staff type into a field replaces what was there', async ({ page }) => {
      await openSale(page, query)
      await scan(page, assam)
      await expect(page.locator('#cartarea .cartitem')).toHaveCount(1)
      for (const [field, reach, stood, keys, stands] of cases) {
        // Some fields exist twice: for the on-screen keypad, and for the device's keyboard.
        const used = query ? `#${field}` : `:is(#${field}s, #${field}:not(.nokeyboard))`
        // A case names a field by its plain id, and this puts the twin that is in use in its
        // place, both in `reach` and in the checks. Without the keypad, `cnewqty` becomes
        // `#cnewqtys`, or `#cnewqty` itself if it isn't marked `nokeyboard`. Other controls pass
        // unchanged.
        const inUse = (control: string) => (control === field ? used : control)
        const [first, ...others] = reach.map(inUse)
        // Sets the old value from outside, before the field is reached and without an input event,
        // so the page doesn't take it for typing.
        await page.locator(inUse(field)).evaluate((input: HTMLInputElement, old) => (input.value = old), stood)
        await tap(page, first!)
        for (const control of others) await tap(page, control)
        // The old value must still stand once the field is open, or the check below would pass
        // without anything being replaced.
        await expect(page.locator(inUse(field))).toHaveValue(stood)
        // The brackets in the pattern keep the separators: `3*5` becomes `3`, `*`, `5`. A leading
        // `*` gives an empty first part, which types nothing.
        for (const part of keys.split(/([*?])/)) {
          if (part === '*') await tap(page, inUse(field))
          else if (part === '?') await lookAway(page)
          else await type(page, part)
        }
        await expect(page.locator(inUse(field)), `${field}: ${keys}`).toHaveValue(stands)
        // The next case starts from the cart again, which an open dialog would cover.
        await tap(page, 'dialog[open] [data-close]')
      }
    })

    test('as many pieces come back as staff type', async ({ page }) => {
      await openSale(page, query)
      // Gives four lines of 20, 5, 3 and 1 pieces. The `nth` numbers below count on this order.
      await scan(page, ...Array(20).fill(assam), ...Array(5).fill(darjeeling), ...Array(3).fill(ceylon), keemun)
      await expect(page.locator('#cartarea .cartitem')).toHaveCount(4)
      await pay(page)
      await findOrder(page, '110001')
      await tap(page, '#return_product')
      await tap(page, '.return_qty >> nth=0')
      await type(page, '2')
      // A scanned product comes back with one piece more.
      await scan(page, assam)
      // The field shows 5 already, so typing 5 ticks nothing, and staff tick the line.
      await tap(page, '.return_qty >> nth=1')
      await type(page, '5')
      await tap(page, '.select_return_product_checkbox >> nth=1')
      await tap(page, '.return_qty >> nth=2')
      await type(page, '1')
      // The step button adds one to the typed 1, so two pieces of the third product come back.
      await tap(page, '.return_step[data-step="1"] >> nth=2')
      // The customer keeps this product after all.
      await tap(page, '.select_return_product_checkbox >> nth=3')
      await tap(page, '.return_qty >> nth=3')
      await type(page, '0')
      await tap(page, '#return_product_btn')
      // The first line is the typed 2 and one scan. The fourth product was ticked, but its 0 takes
      // it out of the return.
      await expect(page.locator('#cartarea .picture')).toHaveText(['-3', '-5', '-2'])
    })

    for (const way of ['tap beside its dialog', 'press Escape'])
      test(`half a number counts for nothing once staff ${way}`, async ({ page }) => {
        await openSale(page, query)
        await scan(page, assam)
        const dialogs = page.locator('dialog[open]')
        // The last entry holds two controls, which are tapped one after the other: the price is
        // reached through the product's name.
        for (const opener of ['[data-dialog=newGroup]', quantity, '.cartitem .name, #cartitem_price']) {
          for (const control of opener.split(', ')) await tap(page, control)
          await type(page, '5')
          // The first Escape may only close the keypad.
          if (way === 'press Escape') while (await dialogs.count()) await press(page, 'Escape')
          else if (hasTouch) await page.touchscreen.tap(20, 600)
          else await page.mouse.click(20, 600)
          await expect(dialogs, opener).toHaveCount(0)
          // Had the 5 counted as a quantity, the total would be 340.00.
          await expect(page.locator('#gocheckout')).toContainText('68.00')
        }
      })

    test('cash stays counted though a product is scanned once staff come back to the checkout', async ({ page }) => {
      await openSale(page, query)
      await scan(page, assam)
      await payCash(page, '500', '現金支付找續')
      await tap(page, '#cancelcheckout')
      await tap(page, '#gocheckout')
      await scan(page, assam)
      // The 500 stays although checkout was left: 500 less two pieces at 68 gives 364 in change.
      await expect(page.locator('#returnmoney')).toContainText('364.00')
    })

    test('a scan never replaces typed cash after another payment has paid the rest', async ({ page }) => {
      // As on some tablets, a tapped button leaves the focus where it is.
      await page.addInitScript(() =>
        addEventListener('mousedown', (event) => (event.target as Element).closest('button') && event.preventDefault()),
      )
      // An init script runs only in pages that load after it was added, so the sale opens after
      // it.
      await openSale(page, query)
      await scan(page, darjeeling)
      // Pays 100 of 130. The voucher then covers the other 30, and the button to finish appears.
      await payCash(page, '100', '現金支付')
      await tap(page, '#call_voucher_pay')
      await scan(page, 'ctoken128')
      await tap(page, '#search_inv_id')
      await tap(page, '#voucher_payModal .result [data-close]')
      await expect(page.locator('#gogocheckoutbtn')).toBeVisible()
      await scan(page, assam)
      // The new product is simply owed on top. Had the scan touched the typed 100, another sum
      // would be due.
      await expect(page.locator('#still_due')).toContainText('68.00')
    })

    // The on-screen keypad would need a tap on the field first.
    if (!query)
      test('a typed part is all that is paid, by whatever method', async ({ page, shop }) => {
        // Uses its own query for the simulated terminal. The outer `query` is empty here, so
        // `type` still presses real keys.
        await openSale(page, '?terminal=simulated')
        await scan(page, darjeeling)
        const due = page.locator('#still_due')
        await tap(page, '#gocheckout')
        // No tap on the amount comes first: digits have to reach it as soon as the checkout opens.
        // 130 less 50 leaves 80.
        await type(page, '50')
        await tap(page, '[datatext=支付寶]')
        await expect(due).toContainText('80.00')

        await tap(page, '#call_voucher_pay')
        // The amount and the card's code follow each other without a tap between them, and only 40
        // of the 80 may be taken.
        await type(page, '40')
        // By hand, since the card is worn.
        await type(page, 'ctoken128')
        await tap(page, '#search_inv_id')
        await tap(page, '#voucher_payModal .result [data-close]')
        await expect(due).toContainText('40.00')
        await type(page, '10')
        await tap(page, '[datatext=信用卡]')
        await expect(due).toContainText('30.00')

        await tap(page, '#call_macaupass_ecr_pay_macaupass')
        for (const [part, rest, kind, held] of [
          ['20', '10', '#mpecr_macaupass', 'card'],
          ['4', '6', '#mpecr_simplepay', 'wallet'],
        ] as const) {
          // The field already proposes all that is due, and the typed part has to replace it: 30
          // less 20 leaves 10, then 10 less 4 leaves 6.
          await type(page, part)
          await tap(page, kind)
          await tap(page, '#macaupass_ecr_sale')
          await shop.hold(held)
          await expect(page.locator('#macaupass_ecr_amount')).toHaveValue(rest)
        }
        await tap(page, '#macaupass_ecr_payModal header [data-close]')
        await expect(due).toContainText('6.00')
      })

    test('the same discount can be given again', async ({ page }) => {
      await openSale(page, query)
      await scan(page, assam)
      // The second round would fail if the removed discount left anything behind, such as its old
      // amount in the field.
      for (const _ of ['first', 'again']) {
        await tap(page, '[data-dialog=newGroup]')
        await tap(page, '#count_c')
        await type(page, '10')
        await finish(page)
        await expect(page.locator('#gocheckout')).toContainText('58.00')
        await tap(page, '.remove_discount')
        await expect(page.locator('#gocheckout')).toContainText('68.00')
      }
    })

    test('a colleague’s scans neither undo what staff type nor are undone by it', async ({ page }) => {
      await openSale(page, query)
      await scan(page, assam)
      await tap(page, quantity)
      // The quantity dialog is still open and was opened at one piece. Finishing it with nothing
      // typed must not set the line back from 2 to 1.
      await scan(page, assam)
      await expect(page.locator('#gocheckout')).toContainText('136.00')
      await finish(page)
      await expect(page.locator('dialog[open]')).toHaveCount(0)
      await expect(page.locator(quantity)).toHaveText('2')

      await tap(page, '#gocheckout')
      await tap(page, '#payamtinput')
      await type(page, '5')
      await scan(page, handBrewed)
      // This product asks for options first. Closing them adds nothing to the cart and has to give
      // the focus back to the amount.
      await tap(page, '#superoptionModal [data-close]')
      await expect(page.locator('#payamtinput')).toBeFocused()
      // Continues the 5 to 50 instead of starting a new number: 136 less 50 leaves 86.
      await type(page, '0')
      await tap(page, '[datatext=現金支付]')
      await expect(page.locator('#still_due')).toContainText('86.00')
    })
  })
}
