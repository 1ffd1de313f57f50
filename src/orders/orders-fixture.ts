import { readFileSync } from 'node:fs'
import { vi } from 'vitest'
import { compose } from '../../scripts/fragments.ts'
import { decode, type Fields } from '../../service/form.ts'
import { answer } from '../../service/server.ts'
import { Shop } from '../../service/shop.ts'
import { staff } from '../../service/staff.ts'
import * as couriers from '../couriers/index.ts'
import { Html, put } from '../lib/html.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import * as orders from './index.ts'
import { list } from './list.ts'

const fragments = ['orders/list', 'orders/detail', 'orders/dialogs', 'couriers/couriers']

/** The orders of a shop of its own, seen by somebody who may do everything, or by one who needs a supervisor. */
export function openOrders(by = staff[0]!) {
  const shop = new Shop()
  const sent: Fields[] = []
  /** What becomes of the next requests, instead of the shop's work and its answer. */
  const fates: ((work: () => object) => unknown)[] = []
  shop.kept.signedIn[by.email] = { getToken: 'T', myToken: 'M' }
  const kept = { getToken: 'T', my_id: '1', my_email: by.email, shop_id: '1', store_id: '1536', clang: '_en' }
  for (const [key, value] of Object.entries(kept)) store.set(key as 'getToken', value)
  put(
    document.body,
    new Html(compose(fragments.map((name) => `{{src/${name}.html}}`).join(''), (file) => readFileSync(file, 'utf8'))),
  )
  vi.stubGlobal('fetch', async (_: string, { body }: { body: URLSearchParams }) => {
    const fields = decode(String(body))
    sent.push(fields)
    const work = () => answer(shop, fields)
    return new Response(JSON.stringify(await (fates.shift() ?? ((work) => work()))(work)))
  })
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      unobserve() {}
    },
  )
  const others = ['change_clang_active', 'star_display', 'set_scan_target', 'print_out', 'open_drawer', 'jspm_print']
  Object.assign(pos, orders, couriers, Object.fromEntries(others.map((name) => [name, vi.fn()])))
  list.query = undefined
  list.ticked.clear()
  return { shop, sent, fates, requests: (todo: string) => sent.filter((fields) => fields.todo === todo) }
}

/** The shop does its work, and nobody hears of it. */
export const lost = (work: () => object): never => {
  work()
  throw new Error('lost')
}
