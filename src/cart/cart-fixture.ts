import { vi } from 'vitest'
import type { Commands } from '../../service/command.ts'
import { decode } from '../../service/form.ts'
import { stock } from '../../service/products/catalogue.ts'
import { answer } from '../../service/server.ts'
import { Shop } from '../../service/shop.ts'
import * as choices from '../choices/index.ts'
import { html, put } from '../lib/page/html.ts'
import { afterFrame } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import { silent } from '../page-fixture.ts'
import { pos } from '../pos.ts'
import * as products from '../products/index.ts'
import { items } from '../products/items.ts'
import { update_cart_reply_each_gift_rule } from '../promotions/gift-rules.ts'
import * as sale from '../sale/index.ts'
import * as cart from './index.ts'

/** Answers of the service that haven't reached the page yet, oldest first. */
export let onTheirWay: ((lost?: true) => void)[] = []

/** Lets an answer arrive or get lost, and waits until the page has dealt with it. */
export async function deliver(which = 0, lost?: true): Promise<void> {
  for (const arrive of onTheirWay.splice(which, 1)) arrive(lost)
  await new Promise((done) => setTimeout(done))
  // The page asks for prices one frame later.
  await afterFrame()
}

export async function deliverAll(): Promise<void> {
  do await deliver()
  while (onTheirWay.length)
}

/** A page with a cart, signed in to a new sample shop that answers the `known` commands. The page's other features do nothing. */
export function openShop(known?: Commands): Shop {
  const shop = new Shop()
  shop.kept.signedIn['cashier@shop.test'] = { getToken: 'T', myToken: 'M' }
  store.set('getToken', 'T')
  store.set('warehouse_id', '11')
  items.main = new Map(stock(shop, '11').map((record) => [record.id, record]))
  put(
    document.body,
    html`<ul id="cartarea"></ul>${['setshop', 'mem_id', 'now_pt'].map((id) => html`<input id="${id}">`)}`,
  )
  const others = [
    'updateAmount',
    'reset_payment',
    'forget_change',
    'warn_of_taken_money',
    'clean_meminfo',
    'show_buyer',
    'show_open_charges',
    'show_discount_product_html',
    'add_store_discount_product',
  ]
  const devices = ['show_on_customer_display', 'upload_tmp', 'mark_held_carts', 'addmyidfn']
  const signOut = ['leave_display', 'list_offline_orders']
  const elsewhere = silent(...others, ...devices, ...signOut)
  Object.assign(pos, { update_cart_reply_each_gift_rule }, sale, products, cart, choices, elsewhere)

  onTheirWay = []
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => draw())
  vi.stubGlobal('fetch', (_: string, { body }: { body: URLSearchParams }) => {
    const reply = JSON.stringify(answer(shop, decode(String(body)), known))
    return new Promise((arrive, fail) =>
      onTheirWay.push((lost) => (lost ? fail(new TypeError('Failed to fetch')) : arrive(new Response(reply)))),
    )
  })
  return shop
}
