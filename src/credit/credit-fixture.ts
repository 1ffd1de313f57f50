import { readFileSync } from 'node:fs'
import { vi } from 'vitest'
import { compose } from '../../scripts/fragments.ts'
import { decode, type Fields } from '../../service/form.ts'
import { answer } from '../../service/server.ts'
import { Shop } from '../../service/shop.ts'
import { staff } from '../../service/staff.ts'
import { profile } from '../../service/store.ts'
import * as checkout from '../checkout/index.ts'
import { Html, put } from '../lib/html.ts'
import { all, el } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import * as promotions from '../promotions/index.ts'
import * as terminal from '../terminal/index.ts'
import * as creditFeature from './index.ts'

const fragments = ['credit/dialogs', 'credit/panel', 'terminal/open-charges', 'terminal/settings']
  .map((name) => `{{src/${name}.html}}`)
  .join('')

/** A counter of its own shop, with a sale of which $70 is left to pay. */
export function openCounter() {
  const shop = new Shop()
  const by = staff[1]!
  const sent: Fields[] = []
  /** What becomes of the next requests, instead of the shop's work and its answer. */
  const fates: ((work: () => object) => unknown)[] = []
  shop.kept.signedIn[by.email] = { getToken: 'T', myToken: 'M' }
  for (const [key, value] of Object.entries({
    getToken: 'T',
    my_id: profile(by).my_id,
    shop_id: '1',
    store_id: '1536',
  })) {
    store.set(key as 'getToken', String(value))
  }
  store.set('clang', '_en')
  put(document.body, new Html(compose(fragments, (file) => readFileSync(file, 'utf8'))))
  vi.stubGlobal('fetch', async (_: string, { body }: { body: URLSearchParams }) => {
    const fields = decode(String(body))
    sent.push(fields)
    const work = () => answer(shop, fields)
    const fate = fates.shift() ?? work
    return new Response(JSON.stringify(await fate(work)))
  })
  const others = ['gocheckoutbtn', 'set_scan_target', 'print_voucher_receipts', 'print_mpecr_receipts', 'updateAmount']
  Object.assign(
    pos,
    checkout,
    promotions,
    terminal,
    creditFeature,
    Object.fromEntries(others.map((name) => [name, vi.fn()])),
    {
      amount_due: () => 70,
    },
  )
  const credit = (id = '128') => shop.kept.members.find((member) => member.id === id)!.credit
  return { shop, sent, fates, credit }
}

/** The shop does its work, and nobody hears of it. */
export const lost = (work: () => object): never => {
  work()
  throw new Error('lost')
}
/** What a dialog complains about. */
export const complaint = (id: string): string =>
  all(`#${id} .alert-reg:not([hidden])`)
    .map(({ textContent }) => textContent)
    .join()
export const fill = (fields: Record<string, string>): void => {
  for (const [id, value] of Object.entries(fields)) el(id).value = value
}
