import fc from 'fast-check'
import { expect, it, vi } from 'vitest'
import { fates, Till } from './till-fixture.ts'

const find = (selector: string) => document.querySelector<HTMLInputElement>(selector)
const panel = () => document.body.dataset.panel

/** What staff can do just now. What stands here more often happens more often. */
function possible(): string {
  if (find('.modal-overlay')) return 'agree agree decline scan'
  if (find('.preloader-overlay')) return 'wait wait wait scan scan scan load'
  if (panel() === 'chat') return 'list list list list scan signOut'
  if (panel() === 'inventory_list') return 'openA openA openA openB openB scan sell signOut'
  return 'scan scan scan type type type save save leave sell list signOut load'
}

/** Does what staff may do, and notes what should come of it. */
class Staff {
  readonly till = new Till()
  readonly lines = Object.entries(this.till.sheets.A.lines)
  /** The counts of each line, by its sheet and key. */
  readonly counted: Record<string, string | number> = {}
  readonly sold: string[] = []
  /** The sheet that staff wait for: they have tapped it, or it opens again with the page. */
  awaited = ''
  opensAgain = false
  /** What was scanned under a cover, and where it belongs. Staff may still be told that it was not counted. */
  held: { code: string; to: string }[] = []
  /** Notes the count that staff are typing. It counts as soon as they do something else. */
  typed = () => {}

  inSight = () => (panel() === 'inventory_order' ? find('#inventory_name')!.textContent!.slice(-1) : this.awaited)

  enter(): void {
    this.typed()
    this.typed = () => {}
  }

  tap(selector: string): void {
    this.enter()
    find(selector)!.click()
  }

  async turnTo(id: string): Promise<void> {
    this.enter()
    this.till.open(id)
    // The focus leaves the old panel with the next frame.
    await vi.advanceTimersByTimeAsync(50)
  }

  openSheet(name: 'A' | 'B'): void {
    const row = `.inventory_order_detail[data-id="${this.till.sheets[name].id}"]`
    if (!find(row)) return
    this.awaited = name
    this.tap(row)
  }

  readonly actions: Record<string, (line: number) => unknown> = {
    scan: (line) => {
      this.enter()
      const [key, { sub_barcode: code }] = this.lines[line]!
      const to = this.inSight() && `${this.inSight()} ${key}`
      if (to) this.counted[to] = Number(this.counted[to] ?? 0) + 1
      else this.sold.push(code)
      if (find('.preloader-overlay, .modal-overlay')) this.held.push({ code, to })
      this.till.scan(code)
    },
    type: (line) => {
      const [key] = this.lines[line]!
      const to = `${this.inSight()} ${key}`
      const field = find(`.edit_inventory_qty[data-key="${key}"]`)!
      if (field !== document.activeElement) this.enter()
      field.focus()
      field.value = String(Number(field.value) + 10)
      field.dispatchEvent(new Event('input', { bubbles: true }))
      this.typed = () => {
        this.counted[to] = field.value
      }
    },
    save: () => this.tap('#save_inventory'),
    leave: () => this.tap('#cancel_inventory_order'),
    signOut: () => this.tap('#logout_btn'),
    sell: () => this.turnTo('chat'),
    list: () => this.turnTo('inventory_list'),
    openA: () => this.openSheet('A'),
    openB: () => this.openSheet('B'),
    agree: () => find('.btn-ok')!.click(),
    decline: () => (find('.btn-cancel') ?? find('.btn-ok'))!.click(),
    wait: () => {},
    load: async () => {
      // What the page itself holds is lost with it.
      if (this.held.length) return
      this.typed = () => {}
      this.opensAgain ||= panel() === 'inventory_order'
      this.awaited = this.opensAgain ? this.inSight() : ''
      await this.till.load()
    },
  }

  async wait(time: number): Promise<void> {
    const { till } = this
    await vi.advanceTimersByTimeAsync(time)
    for (const told of till.told.splice(0)) {
      const at = this.held.findIndex(({ code }) => code === told)
      const [{ code, to }] = this.held.splice(at, 1) as [(typeof this.held)[0]]
      if (to) this.counted[to] = Number(this.counted[to]) - 1
      else this.sold.splice(this.sold.lastIndexOf(code), 1)
    }
    if (till.isSignedOut()) {
      this.typed = () => {}
      await till.signIn()
    }
    if (find('.preloader-overlay, .btn-cancel')) return
    this.awaited = ''
    this.opensAgain = false
    // While a message says why no sheet has opened, what is scanned for it still waits.
    if (!find('.modal-overlay')) this.held = []
  }

  /** What has become of the counts: they are in the shop, or still on the device. */
  become(): Staff['counted'] {
    const device = JSON.parse(localStorage.stocktake_counts ?? '{}')
    const all = Object.entries(this.till.sheets).flatMap(([name, { id, lines }]) =>
      Object.entries(lines).map(([key, { inventory_qty }]) => [
        `${name} ${key}`,
        device[id]?.counts[key] ?? inventory_qty,
      ]),
    )
    return Object.fromEntries(all)
  }
}

const plain = (counts: Staff['counted']) =>
  Object.fromEntries(Object.entries(counts).flatMap(([line, count]) => (Number(count) ? [[line, Number(count)]] : [])))

it('counts each piece once, whatever staff do while the shop answers', async () => {
  vi.useFakeTimers()
  const play = fc.asyncProperty(fc.gen(), async (choose) => {
    const staff = new Staff()
    const log: string[] = []
    await staff.till.signIn()
    for (let steps = 0; steps < 150; steps++) {
      const action = choose(fc.constantFrom, ...possible().split(' '))
      const line = choose(fc.nat, 2)
      staff.till.fates = choose(() => fc.array(fc.constantFrom('now' as const, ...fates), { maxLength: 4 }))
      const time = choose(fc.constantFrom, 0, 0, 0, 20, 1000, 5000, 16_000)
      log.push(`${action} ${line}, wait ${time} (${staff.till.fates})`)
      await staff.actions[action]!(line)
      await staff.wait(time)
    }
    // Everything comes to its end, and a last save must store nothing outdated.
    staff.till.fates = []
    for (let left = 9; left; left--) {
      if (find('.modal-overlay')) staff.actions.agree!(0)
      else if (panel() === 'inventory_order') staff.actions.save!(0)
      await staff.wait(100_000)
    }
    const meant = [plain(staff.counted), staff.sold]
    expect([plain(staff.become()), staff.till.sold], log.join('\n')).toEqual(meant)
  })
  await fc.assert(play, { numRuns: Number(process.env.ROUNDS ?? 15), endOnFailure: true })
  vi.useRealTimers()
  // `ROUNDS=200` plays more, and a busy machine takes longer for each.
}, 600_000)
