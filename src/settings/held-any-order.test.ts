import fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { decode } from '../../service/form.ts'
import { answer } from '../../service/server.ts'
import { Shop } from '../../service/shop.ts'
import { html, put } from '../lib/page/html.ts'
import { silent } from '../page-fixture.ts'
import type { HeldCart } from '../sale/types.ts'

// Nobody waits in a test.
vi.mock(import('../lib/wait.ts'), async (real) => ({ ...(await real()), pause: async () => {} }))

const me = 'cashier@shop.test'

/** How the shop answers. `lost`: it does the work, but no answer comes. `unheard`: it never hears of the request. */
const fates = ['done', 'done', 'lost', 'unheard', 'refused'] as const

/** One cashier, who parks and sells carts on two tills. */
class Cashier {
  readonly #shop = new Shop()
  /** What happens to the next requests. All others are answered. */
  fates: (typeof fates)[number][] = []
  isSaved = false
  #elsewhere: Record<string, string> = {}
  /** What the browser has written to the disk. A power cut takes the rest. */
  #disk: Record<string, string> = {}
  #logins = 0
  #carts = 0
  /** The carts that were parked and not lost in a power cut, and those whose sale the shop has confirmed. */
  readonly parked = new Set<string>()
  readonly sold = new Set<string>()

  constructor() {
    localStorage.clear()
    vi.stubGlobal('fetch', async (_: string, { body }: { body: URLSearchParams }) => {
      const fields = decode(String(body))
      const fate = this.fates.shift() ?? 'done'
      this.isSaved = fate === 'done' && fields.todo === 'upload_tmp'
      // To a device that has had no state yet, a refusal says that there is none.
      if (fate === 'refused' && localStorage.terminal_state) return new Response('{"status":500}')
      const said = fate === 'done' || fate === 'lost' ? answer(this.#shop, fields) : undefined
      if (fate !== 'done') throw new Error(fate)
      return new Response(JSON.stringify(said))
    })
  }

  list = (): HeldCart[] => JSON.parse(localStorage.savecartlist ?? '[]')

  async load(): Promise<void> {
    vi.resetModules()
    put(document.body, html`<div id="savelistarea"></div><button id="savecart_btn"></button>`)
    const { pos } = await import('../pos.ts')
    const others = ['change_clang_active', 'show_keywords', 'update_cart', 'show_payment_methods', 'updateAmount']
    Object.assign(pos, silent(...others), await import('./staff-state.ts'), await import('../cart/held-carts.ts'))
    const { dialog } = await import('../lib/page/dialog.ts')
    vi.spyOn(dialog, 'confirmHtml').mockImplementation((_, __, ___, no) => no?.())
    this.#disk = { ...localStorage }
    await pos.download_tmp()
  }

  async signIn(): Promise<void> {
    const token = String(++this.#logins)
    this.#shop.kept.signedIn[me] = { getToken: token, myToken: token }
    vi.resetModules()
    const { resume, wipe } = await import('../sign-in/unsettled.ts')
    wipe()
    Object.assign(localStorage, { getToken: token, my_email: me, store_id: '1536' })
    resume('1536')
    await this.load()
  }

  readonly steps = {
    park: async () => {
      const { pos } = await import('../pos.ts')
      const { store } = await import('../lib/store/store.ts')
      const code = `(${++this.#carts})`
      this.parked.add(code)
      const cart = { cartlist: {}, save_date: code, searchmeminfo: '', total_product: 1, sale_code: code }
      store.set('savecartlist', [...store.get('savecartlist'), cart])
      await pos.upload_tmp()
    },
    sell: async () => {
      const { pos } = await import('../pos.ts')
      const { atRest } = await import('../lib/one-at-a-time.ts')
      const code = this.list().find(({ paid }) => !paid)?.sale_code
      if (!code) return
      pos.mark_paid_cart(code)
      await atRest()
      if (this.isSaved) this.sold.add(code)
    },
    load: () => this.load(),
    goToOtherTill: async () => {
      const here = { ...localStorage }
      localStorage.clear()
      Object.assign(localStorage, this.#elsewhere)
      this.#elsewhere = here
      await this.signIn()
    },
    powerCut: async () => {
      localStorage.clear()
      Object.assign(localStorage, this.#disk)
      const left = JSON.stringify([this.#shop.kept.staffStates, this.#disk])
      for (const code of this.parked) if (!left.includes(code)) this.parked.delete(code)
      await this.load()
    },
  }
}

it('loses no parked cart and offers none twice, whatever staff do while the shop answers', async () => {
  const play = fc.asyncProperty(fc.gen(), async (choose) => {
    const cashier = new Cashier()
    const log: string[] = []
    await cashier.signIn()
    for (let steps = 0; steps < 10; steps++) {
      const step: keyof Cashier['steps'] = choose(fc.constantFrom, ...Object.keys(cashier.steps))
      cashier.fates = choose(() => fc.array(fc.constantFrom(...fates), { maxLength: 4 }))
      log.push(`${step} (${cashier.fates})`)
      await cashier.steps[step]()
    }
    cashier.fates = []
    for (const _ of 'AB') await cashier.steps.goToOtherTill()
    const list = cashier.list()
    const codes = list.map(({ save_date }) => save_date)
    const lost = [...cashier.parked].filter((code) => !codes.includes(code))
    const unpaid = list.filter(({ save_date, paid }) => !paid && cashier.sold.has(save_date))
    expect([lost, unpaid, codes.length], log.join('\n')).toEqual([[], [], new Set(codes).size])
  })
  await fc.assert(play, { numRuns: Number(process.env.ROUNDS ?? 15), endOnFailure: true })
  // `ROUNDS=200` plays more, and a busy machine takes longer for each.
}, 600_000)
