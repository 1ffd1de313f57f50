/*
 * Plays the customer display with a bare WebSocket and checks both what the till tells it and what
 * the till accepts from it. `display` fetches a password, connects and subscribes to one channel,
 * and a test points the till at that channel by writing the same name to `myipad` in localStorage.
 * In the other direction, `say` publishes a member's sign-in to the channel that the till keeps in
 * `localStorage.mygoeasy`. The array `heard` grows while a test runs, so the tests look at its
 * end.
 */
import type { Page } from '@playwright/test'
import { WebSocket } from 'ws'
import { assam, expect, noticed, openSale, pay, scan, signIn, test } from './shop.ts'

/** The messages to the display, without those about the cart, which may come at any time. */
const prompts = (heard: Record<string, unknown>[]) =>
  heard.filter(({ type }) => type !== 'cartupdate' && type !== 'cartlines')

/** Stands in for a customer display: it hears one realtime channel, and can send to others. */
async function display(address: string, channel: string) {
  const form = new URLSearchParams({ todo: 'goEasyOTP', now_domain: 'display' })
  const { opt } = await (await fetch(`${address}/api/index10.php`, { method: 'POST', body: form })).json()
  const socket = new WebSocket(`${address.replace('http', 'ws')}/ws`)
  const heard: Record<string, unknown>[] = []
  socket.on('message', (data) => {
    // The content is JSON within JSON, just as `say` builds it: the message is stringified first,
    // then the frame around it.
    const { content, channel } = JSON.parse(String(data))
    if (channel) heard.push(JSON.parse(content))
  })
  await new Promise((done) => socket.on('open', done))
  const send = (frame: object) => socket.send(JSON.stringify({ id: 1, ...frame }))
  send({ connect: 'key', password: opt })
  // Nothing here waits until the subscription has taken effect, so the first tests repeat their
  // scan until a prompt arrives.
  send({ subscribe: channel })
  return { heard, say: (to: string, message: object) => send({ publish: to, content: JSON.stringify(message) }) }
}

const scanInto = (page: Page, id: string) =>
  page.evaluate((target) => {
    // Setting `value` from a script fires no event, so the change event has to be dispatched by
    // hand.
    const field = document.querySelector<HTMLInputElement>('#nowinput')!
    field.value = target
    field.dispatchEvent(new Event('change', { bubbles: true }))
  }, id)

test('the paired display prompts for what the cashier scans next', async ({ page, baseURL }) => {
  const paired = await display(baseURL!, 'teahouse12345')
  await signIn(page)
  await page.evaluate(() => localStorage.setItem('myipad', 'teahouse12345'))
  await expect(async () => {
    await scanInto(page, 'inputmyid')
    expect(prompts(paired.heard).at(-1)).toEqual({ type: 'member' })
  }).toPass()
  await scanInto(page, 'search_input')
  await expect.poll(() => prompts(paired.heard).at(-1)).toEqual({ type: 'clean_member' })
})

test('a member who signs in on the display joins the sale', async ({ page, baseURL }) => {
  const paired = await display(baseURL!, 'teahouse12345')
  await signIn(page)
  await page.evaluate(() => localStorage.setItem('myipad', 'teahouse12345'))
  const own = await page.evaluate(() => localStorage.mygoeasy)
  await expect(async () => {
    await scanInto(page, 'inputmyid')
    // The message is sent again with each attempt, and the short timeout below lets a failed
    // attempt repeat soon.
    paired.say(own, { type: 'returnemail', maildata: '66000128' })
    await expect(page.locator('#mem_name')).toHaveText('陳大文', { timeout: 500 })
  }).toPass()
})

test('the thanks for a sale come before what clears it away', async ({ page, baseURL }) => {
  const paired = await display(baseURL!, 'teahouse12345')
  await openSale(page)
  await page.evaluate(() => localStorage.setItem('myipad', 'teahouse12345'))
  await scan(page, assam)
  await pay(page, '信用卡')
  // The emptied cart is waited for first, because the prompts below are read once, without
  // polling.
  await expect
    .poll(() => paired.heard.at(-1))
    .toMatchObject({
      type: 'cartupdate',
      qtytotal: '0',
      order_pt_use: '0 積分',
    })
  expect(prompts(paired.heard).slice(-3)).toEqual([
    { type: 'finish', msgtext: '感謝您購買!', msgtext2: '支付方式：信用卡[$68.0]' },
    { type: 'cleanmsg' },
    { type: 'success_msg', msgtext: '清空成功！' },
  ])
})

test('a customer who signs in on the display while the order is sent joins nobody’s sale', async ({
  page,
  baseURL,
  shop,
}) => {
  const paired = await display(baseURL!, 'teahouse12345')
  // The wait starts before the page loads, as an event that has already fired would be missed.
  const link = page.waitForEvent('websocket')
  await openSale(page)
  await page.evaluate(() => localStorage.setItem('myipad', 'teahouse12345'))
  const own = await page.evaluate(() => localStorage.mygoeasy)
  await scan(page, assam)
  await expect(async () => {
    await scanInto(page, 'inputmyid')
    expect(prompts(paired.heard).at(-1)).toEqual({ type: 'member' })
  }).toPass()
  // The unanswered stock check keeps the order on its way until `stock()` lets the answer through.
  const stock = await shop.holdBack('check_stock')
  await pay(page)
  await expect.poll(() => prompts(paired.heard).at(-1)).toEqual({ type: 'cleanmsg' })
  // Without proof that the till has received the sign-in, the checks below could pass merely
  // because the message was late.
  const heard = (await link).waitForEvent('framereceived', ({ payload }) => payload.includes('returnemail'))
  paired.say(own, { type: 'returnemail', maildata: '66000128' })
  await heard
  await stock()
  await expect.poll(() => noticed(page)).toContain('成功落單')
  expect((await shop.orders())[0]!.fields.mem_id).toBe('')
  expect(await shop.requests('nqrc_myid')).toEqual([])
})
