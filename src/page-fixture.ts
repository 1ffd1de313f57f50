import { readFileSync } from 'node:fs'
import { vi } from 'vitest'
import { compose } from '../scripts/fragments.ts'
import type { Commands } from '../service/command.ts'
import { decode, type Fields } from '../service/form.ts'
import { answer } from '../service/server.ts'
import { Shop } from '../service/shop.ts'
import { staff } from '../service/staff/staff.ts'
import { profile } from '../service/store.ts'
import { append, Html, html, put } from './lib/page/html.ts'
import { store } from './lib/store/store.ts'

/** Adds parts of the page to the empty one that every test begins with: `orders/list` is `src/orders/list/list.html`. */
export const showFragments = (...names: string[]): void =>
  append(
    document.body,
    new Html(compose(names.map((name) => `{{src/${name}.html}}`).join(''), (file) => readFileSync(file, 'utf8'))),
  )

/** Operations of other features, which do nothing but remember that they were called. */
export const silent = (...names: string[]) => Object.fromEntries(names.map((name) => [name, vi.fn()]))

/** Gives a test an empty page and a shop of its own, with `by` signed in. The shop answers the `known` commands. */
export function signInToShop(by = staff[0]!, known?: Commands) {
  const shop = new Shop()
  put(document.body, html``)
  const sent: Fields[] = []
  /** What happens to the next requests, in their order. `work` lets the shop do its work, and gives its answer. */
  const fates: ((work: () => object) => unknown)[] = []
  shop.kept.signedIn[by.email] = { getToken: 'T', myToken: 'M' }
  const kept = {
    getToken: 'T',
    my_id: profile(by).my_id,
    my_email: by.email,
    shop_id: '1',
    store_id: '1536',
    clang: '_en',
  }
  for (const [key, value] of Object.entries(kept)) store.set(key as 'getToken', String(value))
  vi.stubGlobal('fetch', async (_: string, { body }: { body: URLSearchParams }) => {
    const fields = decode(String(body))
    sent.push(fields)
    const work = () => answer(shop, fields, known)
    const fate = fates.shift() ?? work
    return new Response(JSON.stringify(await fate(work)))
  })
  return { shop, sent, fates }
}

/** The sample shop does what a request asks, but its answer is lost. */
export const lost = (work: () => object): never => {
  work()
  throw new Error('lost')
}
