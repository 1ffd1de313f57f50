import { dialog } from '../lib/page/dialog.ts'

/** Work that will still change the open sale: what is in it, or what it costs. */
const underWay = new Set<Promise<void>>()

/** Told when there is something to wait for, and when there is nothing left. */
let told: (isUnderWay: boolean) => void = () => {}

/** Work that starts later, by what it is about. Without a timer it waits for somebody who wants to pay. */
const postponed = new Map<string, { timer?: ReturnType<typeof setTimeout>; start: () => void }>()

function startNow(about: string): void {
  const { timer, start } = postponed.get(about)!
  clearTimeout(timer)
  postponed.delete(about)
  start()
}

/** Whoever pays for the sale, or parks it, waits for the work that is named here. */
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

  /** Starts once someone stops pressing a button. */
  postpone(about: string, start: () => void): void {
    clearTimeout(postponed.get(about)?.timer)
    postponed.set(about, { timer: setTimeout(startNow, 2000, about), start })
  },

  /** What got no answer is asked once more before anybody pays. */
  askAgain(about: string, start: () => void): void {
    clearTimeout(postponed.get(about)?.timer)
    postponed.set(about, { start })
  },

  /** It got no answer so far. */
  isOpen: (about: string): boolean => postponed.has(about),

  /** What was pressed last is asked for now. */
  async settled(): Promise<void> {
    for (const [about, { timer }] of [...postponed]) if (timer) startNow(about)
    await saleWork.begun()
  },

  /** What got no answer is asked for as well. */
  async done(): Promise<void> {
    for (const about of [...postponed.keys()]) startNow(about)
    await saleWork.begun()
  },

  /** The same, with the page as it is: nobody turns to something else that what was tapped would then be done beside. */
  async doneFirst(): Promise<void> {
    dialog.showPreloader()
    await saleWork.done()
    dialog.hidePreloader()
  },

  /** Starts nothing more: once a sale is sent, what was still to be asked for it would reach the next customer's. */
  async begun(): Promise<void> {
    while (underWay.size) await Promise.allSettled(underWay)
  },
}
