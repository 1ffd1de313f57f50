import { lastOf } from '../lib/lists.ts'
import type { Words } from '../lib/page/texts.ts'

/**
 * The kinds of printers: USB printers through the print manager, a Star printer on the network, a Sunmi terminal's own, a Star
 * printer through the app's plug-in or through the older one, and a Bluetooth printer. `none` is for receipts without a
 * printer.
 */
export type Road = 'usb' | 'network' | 'sunmi' | 'star' | 'older_star' | 'bluetooth' | 'none'

/** What is printed on one piece of paper. */
export interface Job {
  road: Road
  /** Ready for the printer, with its commands in it. Empty: nothing is printed, only the drawer opens. */
  text: string
  /** Opens the cash drawer. Only Star printers do: on the network before they print, in the app after it. */
  drawer?: true
  /** A receipt that nobody has asked for, and that has no printer. In a browser that never had one, staff aren't warned. */
  unasked?: true
}

export const noPrinter: Words = ['沒有打印機可用，請選擇打印機', 'No printer selected. Please choose one.']

/** Null: printed. Else why it wasn't, in the language of the screen. */
export type Outcome = string | null

/** The state of a printer, as it reported it last, or as far as it is known without asking. */
export interface Health {
  ready: boolean
  /** In both languages: "XP-80 已就緒", "XP-80 is ready". */
  text: Words
}

/** A driver. `printers.ts` has one for each kind of printer. */
export interface Printer {
  /** Null while no printer of this kind is connected or chosen. */
  health(): Health | null
  /** Looks for a device that may not have answered yet. */
  find?(): Promise<void>
  /** Called as soon as jobs begin to wait for their turn. */
  queued?(jobs: readonly Job[]): void
  /**
   * Prints the jobs in their order, and gives the outcome of each. It never rejects, and answers within a
   * reasonable time even if the device doesn't. It isn't called again before it has answered.
   */
  print(jobs: readonly Job[]): Promise<Outcome[]>
}

/** Prints job by job. At the first failure it stops, and what is left shares the reason. */
export async function printEach(jobs: readonly Job[], print: (job: Job) => Promise<Outcome>): Promise<Outcome[]> {
  const outcomes: Outcome[] = []
  for (const job of jobs) outcomes.push(lastOf(outcomes) ?? (await print(job)))
  return outcomes
}

/**
 * Asks a printer every ten seconds how it is: it may fall asleep or go out of reach without reporting it, and staff have to
 * know before the next sale. Not while the page is in the background, when another till may use the printer.
 */
export function keepAsking(ask: () => unknown): void {
  setInterval(() => document.visibilityState === 'visible' && ask(), 10_000)
}
