import { dialog } from '../lib/page/dialog.ts'

/** Requests whose answers will still change the goods or the prices of the open sale. */
const underWay = new Set<Promise<void>>()

/** Is told when the page begins to wait for the service, and when it no longer does. */
let watcher: (isUnderWay: boolean) => void = () => {}

/** Work that starts later, by its subject. If it has no timer, it starts just before the sale is paid. */
const postponed = new Map<string, { timer?: ReturnType<typeof setTimeout>; start: () => void }>()

function startNow(about: string): void {
  const { timer, start } = postponed.get(about)!
  clearTimeout(timer)
  postponed.delete(about)
  start()
}

/** Work that has to end before the sale is paid or parked. */
export const saleWork = {
  async add(work: Promise<void>): Promise<void> {
    if (!underWay.size) watcher(true)
    underWay.add(work)
    await work.finally(() => {
      underWay.delete(work)
      if (!underWay.size) watcher(false)
    })
  },

  watch(tell: typeof watcher): void {
    watcher = tell
  },

  /** Starts the work two seconds after the last call: staff may press a button many times. */
  postpone(about: string, start: () => void): void {
    clearTimeout(postponed.get(about)?.timer)
    postponed.set(about, { timer: setTimeout(startNow, 2000, about), start })
  },

  /** A request got no answer. It is sent again before the sale is paid. */
  askAgain(about: string, start: () => void): void {
    clearTimeout(postponed.get(about)?.timer)
    postponed.set(about, { start })
  },

  /** Whether work is postponed, or an unanswered request is still to be sent again. */
  isPostponed: (about: string): boolean => postponed.has(about),

  /** Starts what was postponed, and waits until all work has ended. */
  async settled(): Promise<void> {
    for (const [about, { timer }] of [...postponed]) if (timer) startNow(about)
    await saleWork.answered()
  },

  /** Starts what was postponed, sends unanswered requests again, and waits until all work has ended. */
  async done(): Promise<void> {
    for (const about of [...postponed.keys()]) startNow(about)
    await saleWork.answered()
  },

  /** Waits for `done` under a cover, so that staff can't change the sale before their tap takes effect. */
  async doneFirst(): Promise<void> {
    dialog.showPreloader()
    await saleWork.done()
    dialog.hidePreloader()
  },

  /** Waits for requests under way, but starts no postponed ones: after an order, those would change the next customer's sale. */
  async answered(): Promise<void> {
    while (underWay.size) await Promise.all([...underWay].map((work) => work.catch(() => {})))
  },
}
