import { dialog } from '../lib/page/dialog.ts'

/** Requests whose answers will still change the goods or the prices of the open sale. */
const underWay = new Set<Promise<void>>()

/** Called when the first of them begins, and when the last has ended. */
let told: (isUnderWay: boolean) => void = () => {}

/** Work that is to start later, by its subject. Without a timer it starts when somebody pays. */
const postponed = new Map<string, { timer?: ReturnType<typeof setTimeout>; start: () => void }>()

function startNow(about: string): void {
  const { timer, start } = postponed.get(about)!
  clearTimeout(timer)
  postponed.delete(about)
  start()
}

/** Before a sale is paid or parked, everybody waits for this work. */
export const saleWork = {
  async add(work: Promise<void>): Promise<void> {
    if (!underWay.size) told(true)
    underWay.add(work)
    await work.finally(() => {
      underWay.delete(work)
      if (!underWay.size) told(false)
    })
  },

  watch(tell: typeof told): void {
    told = tell
  },

  /** Starts the work two seconds after the last call: staff may press a button many times. */
  postpone(about: string, start: () => void): void {
    clearTimeout(postponed.get(about)?.timer)
    postponed.set(about, { timer: setTimeout(startNow, 2000, about), start })
  },

  /** A request got no answer. It is sent again before anybody pays. */
  askAgain(about: string, start: () => void): void {
    clearTimeout(postponed.get(about)?.timer)
    postponed.set(about, { start })
  },

  /** It got no answer so far. */
  isOpen: (about: string): boolean => postponed.has(about),

  /** Starts what waits for its two seconds, and waits until all work has ended. */
  async settled(): Promise<void> {
    for (const [about, { timer }] of [...postponed]) if (timer) startNow(about)
    await saleWork.begun()
  },

  /** The same, and sends requests again that got no answer. */
  async done(): Promise<void> {
    for (const about of [...postponed.keys()]) startNow(about)
    await saleWork.begun()
  },

  /** The same under a cover, so that staff can't open or change something else before what they tapped has happened. */
  async doneFirst(): Promise<void> {
    dialog.showPreloader()
    await saleWork.done()
    dialog.hidePreloader()
  },

  /** Waits, but starts nothing: after a sale was sent, a new request would change the next customer's. */
  async begun(): Promise<void> {
    while (underWay.size) await Promise.allSettled(underWay)
  },
}
