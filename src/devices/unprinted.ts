import { store } from '../lib/store/store.ts'
import type { Job } from './printer.ts'
import type { PrinterSettings } from './receipts.ts'

export type Plan = (settings: PrinterSettings) => Job[]

/** Receipts that didn't print, as they are kept over a reload: staff load the page anew when a device misbehaves. */
export interface Unprinted {
  /** What each printer would get, by `select_printer`: staff may choose another one after the reload. */
  papers: Record<string, Job[]>
  printed: readonly Job[]
  reason: string
}

function papersOf(plan: Plan, settings: PrinterSettings): Unprinted['papers'] {
  const network = settings.platform === 'browser'
  const attached = { eco: false, network, sunmi: !network, star: !network, bluetooth: !network }
  const papers = (choice: string) =>
    plan({ ...settings, ...attached, choice }).filter(({ road, text }) => road !== 'none' && text)
  return Object.fromEntries((network ? ['0', '1', '2'] : ['0']).map((choice) => [choice, papers(choice)]))
}

/** Plans the papers for the printers that are attached now. */
const planOf =
  ({ papers }: Unprinted): Plan =>
  (settings) => {
    const jobs = papers[settings.choice] ?? papers['0']!
    const taken = jobs.filter(({ road }) => road === 'usb' || settings[road as 'star'])
    return taken.length ? taken : [{ road: 'none', text: 'receipt' }]
  }

/** Stores what didn't print. If the storage is full, only this page keeps it, and the sale goes on. */
export function keepUnprinted(
  receipts: readonly { plan: Plan; printed: readonly Job[]; reason: string }[],
  settings: () => PrinterSettings,
): void {
  const kept = receipts.map(({ plan, printed, reason }) => ({ papers: papersOf(plan, settings()), printed, reason }))
  try {
    if (kept.length) store.set('unprinted', kept)
    else store.remove('unprinted')
  } catch (error) {
    store.remove('unprinted')
    console.error('Receipts that did not print are on this page alone', error)
  }
}

/** What didn't print before the page was loaded anew. */
export const leftUnprinted = () =>
  store
    .get('unprinted')
    .map((left) => ({ plan: planOf(left as Unprinted), printed: left.printed, reason: left.reason }))
