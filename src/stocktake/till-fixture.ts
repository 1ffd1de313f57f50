import { vi } from 'vitest'
import { decode } from '../../service/form.ts'
import { answer } from '../../service/server.ts'
import { Shop } from '../../service/shop.ts'
import { addSheet } from '../../service/stock-take/stock-take.ts'
import { append, html } from '../lib/page/html.ts'
import { pause } from '../lib/wait.ts'
import { showFragments, silent } from '../page-fixture.ts'

const me = 'cashier@shop.test'

/**
 * How the shop answers, and after how many milliseconds. `lost`: it does the work, but no answer comes. `unheard`: it never hears of
 * the request.
 */
const times = { now: 0, slow: 4000, late: 12_000, hanging: 70_000, lost: 0, unheard: 70_000 }
export type Fate = keyof typeof times
export const fates = Object.keys(times) as Fate[]

/** What listens to the page. It ends with the page. */
const listeners: [EventTarget, Parameters<EventTarget['addEventListener']>][] = []
for (const target of [window, document] as EventTarget[]) {
  const listen = target.addEventListener.bind(target)
  target.addEventListener = (...all) => {
    listeners.push([target, all])
    listen(...all)
  }
}

/** A shop with the stock-take sheets A and B, and a till that can be loaded anew. Use it with fake timers. */
export class Till {
  readonly #shop = new Shop()
  readonly sheets = { A: this.#addSheet('A'), B: this.#addSheet('B') }
  /** What happens to the next requests. All others are answered at once. */
  fates: Fate[] = []
  /** The codes that were sold, and those that staff were told of: they were not counted. */
  readonly sold: string[] = []
  readonly told: string[] = []
  scan = (_code: string): void => {}
  open = (_panel: string): void => {}
  isSignedOut = (): boolean => true

  constructor() {
    localStorage.clear()
    sessionStorage.clear()
    vi.stubGlobal('fetch', async (_: string, { body, signal }: { body: URLSearchParams; signal: AbortSignal }) => {
      const fate = this.fates.shift() ?? 'now'
      const said = fate === 'unheard' ? {} : answer(this.#shop, decode(String(body)))
      const givenUp = new Promise((_, fail) => signal.addEventListener('abort', fail))
      await Promise.race([pause(times[fate]), givenUp])
      if (fate === 'lost') throw new Error('lost')
      return new Response(JSON.stringify(said))
    })
  }

  #addSheet(inventory_title_name: string) {
    return addSheet(this.#shop, me, '11', { category: 'c11', inventory_title_name })
  }

  async signIn(): Promise<void> {
    this.#shop.kept.signedIn[me] = { getToken: 'T', myToken: 'M' }
    Object.assign(localStorage, { getToken: 'T', myToken: 'M', my_email: me, warehouse_id: '11', store_id: '1536' })
    vi.resetModules()
    const { resume } = await import('../sign-in/unsettled.ts')
    resume('1536')
    await this.load()
  }

  /** Loads the sales screen. What the old page was waiting for never comes. */
  async load(): Promise<void> {
    for (const [target, [type, action, how]] of listeners.splice(0)) target.removeEventListener(type, action, how)
    vi.clearAllTimers()
    vi.resetModules()
    document.body.replaceChildren()
    showFragments('stocktake/panels')
    const fields = ['nowinput', 'inputmyid', 'search_input', 'logout_btn'].map((id) => html`<input id="${id}">`)
    append(document.body, html`<div class="panel" id="chat"></div>${fields}`)
    const { listen, pos } = await import('../pos.ts')
    const { stocktakeHandlers } = await import('./handlers.ts')
    const { leaveRows } = await import('../sign-in/leave.ts')
    const { page } = await import('../lib/page/leaving.ts')
    const { dialog } = await import('../lib/page/dialog.ts')
    const { panels } = await import('../lib/page/panels.ts')
    const { toast } = await import('../lib/page/toast.ts')
    toast.error = (text) => this.told.push(...(/條碼未計算：(.*)/.exec(String(text))?.[1]?.split(', ') ?? []))
    const others = silent('leave_display', 'list_offline_orders', 'replaced_login', 'sell_in_one_tab', 'upload_tmp')
    Object.assign(pos, others, await import('./index.ts'), await import('../input/index.ts'))
    Object.assign(pos, { sell_scanned: (code: string) => this.sold.push(code), leave_early_scans: () => true })
    listen([...stocktakeHandlers, ...leaveRows])
    this.scan = pos.handlePosBarcode
    this.open = panels.open
    this.isSignedOut = () => page.leaving
    panels.open('chat')
    pos.restore_sheet()
    // The catalogue has come, and its own cover goes.
    setTimeout(dialog.hidePreloader, 2000)
  }
}
