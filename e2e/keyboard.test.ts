/*
 * Playwright tests that drive the till's pages, most of them through key presses, to sell, take
 * goods back, count a shelf and hand over a shift. They depend on where the focus is: `hasFocus`
 * asks the browser, `reach` presses Tab until the answer is yes, and `choose` then presses Enter.
 * A step therefore starts from the control at which the one before it ended, so steps can't be
 * reordered freely. Two surveys look at whole pages instead: `walk` follows Tab round until it
 * meets its first control again, and `nameless` reads the browser's accessibility tree.
 */
import type { Page } from '@playwright/test'
import { darjeeling, expect, openSale, press, scan, search, signIn, test } from './shop.ts'

/** Types as slowly as a person: a reader is known by its speed. */
const type = (page: Page, text: string) => page.keyboard.type(text, { delay: 120 })

/**
 * The selector is matched against the focused element, so one that fits several elements is
 * satisfied by whichever of them has the focus.
 */
const hasFocus = (page: Page, control: string) =>
  page.evaluate((control) => !!document.activeElement?.matches(control), control)

/** Goes to a control with Tab. Nobody would press it more often than this. */
async function reach(page: Page, control: string, way: 'Tab' | 'Shift+Tab' = 'Tab'): Promise<void> {
  // The focus is checked before each press, so a control that already has it costs no Tab. After
  // 25 presses the loop gives up, and the expectation below fails with the selector as its
  // message.
  for (let i = 0; i < 25 && !(await hasFocus(page, control)); i++) await press(page, way)
  expect(await hasFocus(page, control), control).toBe(true)
}

/**
 * Without `way`, undefined is passed on and `reach` falls back to its default, Tab. Enter goes to
 * whatever has the focus, which is why `reach` must have succeeded first.
 */
async function choose(page: Page, control: string, way?: 'Shift+Tab'): Promise<void> {
  await reach(page, control, way)
  await press(page, 'Enter')
}

/** Where Tab leads, and what of that lies out of sight or under something else. */
async function walk(page: Page) {
  const reached: string[] = []
  const unseen: string[] = []
  // A mark left by an earlier walk would keep this one from marking its own first control, and the
  // walk would end at the wrong place or run on to the limit.
  await page.evaluate(() => document.querySelector('[data-walked]')?.removeAttribute('data-walked'))
  // The limit ends a walk that never comes back to its first control, for example when the focus
  // is caught in a smaller circle further on.
  while (reached.length < 150) {
    await press(page, 'Tab')
    const [name, isSeen] = await page.evaluate(() => {
      const control = document.activeElement as HTMLElement
      // Only the first control bears the mark, so meeting it means that the round is complete. The
      // empty name tells the loop outside to stop.
      if (control.dataset.walked) return ['', true]
      if (!document.querySelector('[data-walked]')) control.dataset.walked = 'first'
      const { left, right, top, bottom } = control.getBoundingClientRect()
      // The control's centre stands for the whole of it. Outside the window `elementFromPoint`
      // gives null, so a control that is scrolled or pushed out of sight counts as unseen.
      const there = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
      // The name comes from the id or else the class. A control that Tab can reach needs one of
      // them, since an empty name ends the walk.
      const name = control === document.body ? 'around' : control.id || control.className
      // An icon inside a button may lie at its centre, and so may an element that holds the
      // control. Both count as seen; an unrelated element there means that the control is covered.
      return [name, control.contains(there) || !!there?.contains(control)]
    })
    if (!name) break
    reached.push(name)
    if (!isSeen) unseen.push(name)
  }
  return { reached, unseen }
}

test('Tab leads to all that can be used, and to nothing that is covered or out of sight', async ({ page }) => {
  // Eight places are walked one after the other, with a key press and a question to the browser
  // for each control, so the usual time limit is tripled.
  test.slow()
  await openSale(page)
  // A product has to be in the cart, or the row for a line below would have nothing to open.
  await search(page, '茶')
  await page.click('.card button >> nth=0')
  // Each row holds a name for failure messages, what to click (empty if nothing needs opening), an
  // id that Tab must reach and an id that it must not. For the discounts, Tab has to come to
  // `discount_ok` but not to `gocheckout` behind the dialog. The rows share one page, so their
  // order counts: `COID109017` is found in the past orders and then opened by the next row, where
  // it must be out of reach.
  const places = [
    ['products', '', 'search_input', 'nothing'],
    ['categories', '#categorymenu', 'categorylist_close', 'search_input'],
    ['a line', '.line button.name', 'cartitem_qtyp', 'search_input'],
    ['discounts', '#pos [data-dialog=newGroup]', 'discount_ok', 'gocheckout'],
    ['checkout', '#gocheckout', 'payamtinput', 'search_input'],
    ['past orders', '#order_history_btn', 'COID109017', 'search_input'],
    ['an order', '#COID109017', 'return_product', 'COID109017'],
    ['stock-takes', '#inventory_order_list', 'inventory_searchorderinfos', 'search_input'],
  ] as const
  for (const [place, opener, within, beyond] of places) {
    if (opener) await page.click(opener)
    await expect(page.locator(`#${within}`)).toBeVisible()
    // Covered parts become inert only after the next frame.
    await page.waitForTimeout(300)
    const { reached, unseen } = await walk(page)
    expect(unseen, place).toEqual([])
    expect(reached, place).toContain(within)
    expect(reached, place).not.toContain(beyond)
    await press(page, 'Escape')
  }
})

test('Tab goes on in the cart beside an open side panel, and Escape closes the menu of a narrow window', async ({
  page,
}) => {
  await openSale(page)
  await page.click('#categorymenu')
  await page.click('#inputmyids')
  // A single Tab instead of `reach`: the button has to be the very next stop, not merely one that
  // can be reached.
  await press(page, 'Tab')
  expect(await hasFocus(page, '#member_search_ok')).toBe(true)
  await press(page, 'Escape')

  await page.setViewportSize({ width: 640, height: 800 })
  await choose(page, '[data-menu]')
  await press(page, 'Tab')
  expect(await hasFocus(page, '.rail *')).toBe(true)
  await press(page, 'Escape')
  await expect(page.locator('.rail')).toBeHidden()
  // Closing the menu must give the focus back to its opener, otherwise the next Tab would start
  // from somewhere else.
  expect(await hasFocus(page, '[data-menu]')).toBe(true)
})

for (const language of ['', '_en']) {
  test(`a customer is served with keys alone${language}`, async ({ page, shop, boxes }) => {
    // The language is stored before the page's own scripts run, so the first page is already drawn
    // in it.
    await page.addInitScript((language) => localStorage.setItem('clang', language), language)
    await openSale(page)
    await press(page, 'Tab', 'Enter')
    await expect(page.locator('#search_input')).toBeFocused()
    await type(page, '茶')
    await press(page, 'Enter', 'ArrowDown', 'ArrowRight', 'ArrowDown', 'Enter')
    await expect(page.locator('#cartarea .line')).toHaveCount(1)
    await press(page, 'ArrowUp', 'ArrowUp')
    await choose(page, '#categorymenu')
    await choose(page, '#tree [cgid=c11]')
    await press(page, 'Enter')
    await expect(page.locator('#cartarea .line')).toHaveCount(2)

    await choose(page, '[data-skip]', 'Shift+Tab')
    await choose(page, '.pqcartitem', 'Shift+Tab')
    await expect(page.locator('#cnewqtys')).toBeFocused()
    // Nothing is clicked before typing, so the field must already have the focus. The quantity
    // becomes 3 here, and the minus button further down brings it to 2.
    await type(page, '3')
    await press(page, 'Enter')
    await expect(page.locator('.pqcartitem').last()).toHaveText('3')
    await choose(page, '.line .name')
    await choose(page, '#cartitem_qtym')
    await press(page, 'Escape')
    await expect(page.locator('.pqcartitem').last()).toHaveText('2')
    expect(await hasFocus(page, '.line .name')).toBe(true)

    await choose(page, '#gocheckout')
    await reach(page, '#payamtinput')
    await type(page, '5000')
    await press(page, 'Enter')
    // Each Enter acts on the focused control, so the test waits for the focus to move on before it
    // presses again. An Enter sent too early would hit the control before.
    await expect(page.locator('[datatext=現金支付找續]')).toBeFocused()
    await press(page, 'Enter')
    await expect(page.locator('#gogocheckoutbtn')).toBeFocused()
    await press(page, 'Enter')
    await expect(page.locator('#change_due')).toBeVisible()
    await expect(page.locator('#search_input')).toBeFocused()
    expect([(await shop.orders()).length, boxes.length]).toEqual([1, 1])
  })
}

test('goods come back with keys alone', async ({ page, shop }) => {
  await openSale(page)
  await choose(page, '#order_history_btn')
  await choose(page, '#order_search_btn', 'Shift+Tab')
  // The number is typed without going to a field, so choosing the search must have put the focus
  // into one.
  await type(page, '109005')
  await press(page, 'Enter')
  await expect(page.locator('#orderdetail')).toBeFocused()
  await choose(page, '#return_product')
  await choose(page, '.select_return_product_checkbox')
  expect(await hasFocus(page, '.select_return_product_ok')).toBe(true)
  await choose(page, '#return_product_btn')
  await expect(page.locator('#cartarea .line')).toHaveCount(1)
  await press(page, '`')
  await expect(page.locator('#to_refund')).toBeVisible()
  await choose(page, '[datatext=現金支付]')
  await expect(page.locator('#gogocheckoutbtn')).toBeFocused()
  await press(page, 'Enter')
  await expect.poll(async () => (await shop.orders()).length).toBe(1)
})

test('a shelf is counted and a shift handed over with keys alone', async ({ page, shop }) => {
  await openSale(page)
  await choose(page, '#inventory_order_list')
  await choose(page, '[data-dialog=inventory_add]', 'Shift+Tab')
  await reach(page, '#inventory_title_name')
  await type(page, 'Shelf')
  await choose(page, '#inventory_add_btn')
  // Wait for the new sheet, which comes to the top of the list.
  await expect(page.locator('.inventory_order_detail').first()).toContainText('Shelf')
  await choose(page, '.inventory_order_detail')
  await expect(page.locator('#inventory_search')).toBeFocused()
  await reach(page, '.edit_inventory_qty')
  // Enter after 12 moves on to the next product's field, so 7 is a second count and doesn't turn
  // the first into 127.
  await type(page, '12')
  await press(page, 'Enter')
  await type(page, '7')
  await choose(page, '#comp_inventory', 'Shift+Tab')
  await expect(page.locator('#inventory_stock')).toBeVisible()
  // The last save holds the whole sheet as JSON text. Products that weren't counted have an empty
  // quantity and are filtered out, which leaves the two that were typed.
  const counted = JSON.parse((await shop.requests('save_inventory')).at(-1)!.item_list_json!)
  expect(Object.values<{ inventory_qty: string }>(counted).filter(({ inventory_qty }) => inventory_qty)).toHaveLength(2)

  await choose(page, '[data-navigation-target=reportarea]', 'Shift+Tab')
  await choose(page, '#inventory_report')
  await choose(page, '#get_handover')
  await reach(page, '#handover_pay_val')
  await type(page, '1000')
  await reach(page, '#handover_balance_reason')
  await type(page, '?')
  await choose(page, '#handover_btn')
  await page.waitForURL(/login\.html/)
})

test('what is covered hears no key, and a reader is still heard', async ({ page, shop, context }) => {
  await openSale(page)
  await search(page, '錫蘭')
  await page.click('.card button >> nth=0')
  await page.click('#gocheckout')
  await page.click('[datatext=現金支付]')
  // The answer to the checkout is held until `order()` is called, which keeps the page in its
  // submitting state for the keys and the scan below. It has to be set up before the key that
  // sends the order.
  const order = await shop.holdBack('checkout_pos_v4')
  // The focus is put on the button that removes the line, so an Enter or a space that got through
  // would empty the cart.
  await page.focus('#cartarea .qremove_item')
  await press(page, '\\')
  await expect(page.locator('body')).toHaveClass(/submitting/)
  await press(page, 'Enter', ' ', 'ArrowRight')
  await expect(page.locator('#cartarea .line')).toHaveText([/錫蘭/])
  // What a person pressed just before would be taken for a part of the code.
  await page.waitForTimeout(100)
  await scan(page, darjeeling)
  await order()
  // The tea scanned during the checkout belongs to the next sale: it is alone in the new cart, and
  // the order sent has only the first sale's payment.
  await expect(page.locator('#cartarea .line')).toHaveText([/大吉嶺/])
  expect((await shop.orders()).map(({ fields }) => fields.pay_array)).toEqual([{ 現金支付: '36.0' }])

  const other = await context.newPage()
  await other.goto('/index.html')
  await expect(page.locator('#sell_here')).toBeVisible()
  await page.bringToFront()
  await page.waitForTimeout(300)
  expect(new Set((await walk(page)).reached)).toEqual(new Set(['sell_here']))
})

/** Opens every part of a page, and lists the controls that have no name for a screen reader. */
async function nameless(page: Page): Promise<string[]> {
  await page.evaluate(() => {
    // A temporary button carries the attributes of the page's own openers, so the page's click
    // handling opens each part, whether or not a visible button leads to it.
    const opener = document.body.appendChild(document.createElement('button'))
    for (const { id } of document.querySelectorAll('dialog')) {
      opener.dataset.dialog = id
      opener.click()
    }
    // With the dialog's attribute still in place, the clicks below would ask for the last dialog
    // again as well.
    delete opener.dataset.dialog
    for (const { id } of document.querySelectorAll('.panel, .drawer')) {
      opener.dataset.navigationTarget = id
      opener.click()
    }
    opener.remove()
  })
  // Covered parts turn inert a moment later.
  await page.waitForTimeout(500)
  // Whatever has `display: none` is missing from the accessibility tree, and opening one panel may
  // close another. They are therefore all forced to show at once.
  await page.addStyleTag({ content: '.panel, .drawer, .nokeyboard, .hadkeyboard { display: block !important }' })
  await page.evaluate(() => {
    // Hidden and inert parts are missing from the tree too. This comes after the wait, since the
    // page would otherwise set `inert` again.
    for (const part of document.querySelectorAll('[hidden], [inert]')) {
      part.removeAttribute('hidden')
      part.removeAttribute('inert')
    }
  })
  const browser = await page.context().newCDPSession(page)
  const { nodes } = await browser.send('Accessibility.getFullAXTree')
  const kinds = /^(dialog|textbox|searchbox|combobox|checkbox|radio|spinbutton|slider|Date)$/
  // A node without a role is tested as the text "undefined", which the pattern doesn't match.
  const found = nodes.filter(({ ignored, role }) => !ignored && kinds.test(role?.value))
  // Guards against an empty result that only means that nothing was found to check.
  expect(found.length).toBeGreaterThan(1)
  const unnamed = found.filter(({ name }) => !name?.value.trim())
  const told = await Promise.all(
    unnamed.map(({ backendDOMNodeId }) => browser.send('DOM.describeNode', { backendNodeId: backendDOMNodeId })),
  )
  // The browser gives attributes as one flat list of names and values, so a field reads like
  // `INPUT id qty type text`.
  return told.map(({ node }) => `${node.nodeName} ${node.attributes?.join(' ')}`)
}

for (const [name, address, email] of [
  ['the sales screen', 'index', 'cashier@shop.test'],
  ['the parcel lockers', 'tolvane', 'owner@shop.test'],
  ['the sign-in', 'login', ''],
] as const) {
  test(`each dialog of ${name} has a name, and each field a label`, async ({ page }) => {
    // The sign-in page has no address in its row and is opened signed out.
    if (email) await signIn(page, email)
    await page.goto(`/${address}.html`)
    expect(await nameless(page)).toEqual([])
  })
}
