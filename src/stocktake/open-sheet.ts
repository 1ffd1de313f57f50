import { store } from '../lib/store/store.ts'
import type { Numeric } from '../sale/types.ts'
import { barcodes, type Counts, type Lines, mergeCounts, type StocktakeSheet } from './sheet.ts'

/** The unsaved counts of a sheet, and the scanned codes that it doesn't have. */
export interface Unsaved {
  /** The staff member and the warehouse of the counts. Staff may have changed the shop before they save. */
  by?: string
  warehouse_id?: string
  counts: Counts
  unknown: string[]
  /** The counts of each line that this device has got from the service or sent to it. Any other count is another device's. */
  known?: Record<string, Numeric[]>
}

export interface OpenSheet {
  about: StocktakeSheet
  lines: Lines
  byBarcode: Map<string, string>
  /** Whether the signed-in staff member has made the sheet. */
  own: boolean
  unsaved: Unsaved
  /** The lines that staff have ticked or unticked themselves. */
  ticks: Map<string, boolean>
  /** It is being completed, so nothing more can be counted. */
  closing?: true
  /** The counts that are being saved now. */
  beingSaved?: Counts
}

/** The sheet that was opened last, whether another one is loading, and how often each sheet was saved, by its id. */
export const open: { sheet?: OpenSheet; isLoading?: boolean; saves: Record<string, number> } = { saves: {} }

/** Whether staff see a sheet. Then scanned codes must not get into the cart, where nobody would notice them. */
export function isSheetInSight(): boolean {
  const { panel } = document.body.dataset
  return panel === 'inventory_order' || (!!open.isLoading && panel === 'inventory_list')
}

/** The unsaved counts of a sheet on this device. */
const kept = (id: string) => structuredClone(store.get('stocktake_counts')[id]) as Unsaved | undefined

export const warehouseOf = (id: string): string =>
  (open.sheet?.about.id === id ? open.sheet.unsaved : kept(id))?.warehouse_id ?? store.get('warehouse_id')

/** Opens a sheet from the service, and adds the unsaved counts of this device. */
export function take(about: StocktakeSheet, stored: Lines): OpenSheet {
  const by = store.get('my_email')
  const unsaved = kept(about.id) ?? { by, warehouse_id: warehouseOf(about.id), counts: {}, unknown: [] }
  const own = about.staff_email === by
  const lines = mayCount({ about, own }) ? mergeCounts(stored, unsaved.counts) : stored
  const ticks = open.sheet?.about.id === about.id ? open.sheet.ticks : new Map<string, boolean>()
  open.sheet = { about, lines, byBarcode: barcodes(lines), own, unsaved, ticks }
  return open.sheet
}

/** The sheet with its newest counts: it may have been loaded again, or left, and staff may have counted more. */
export function asItIsNow(sheet: OpenSheet): OpenSheet {
  const { id } = sheet.about
  if (open.sheet?.about.id === id) return open.sheet
  const unsaved = kept(id) ?? sheet.unsaved
  return { ...sheet, unsaved, lines: mergeCounts(sheet.lines, unsaved.counts) }
}

export const isCounting = ({ status }: StocktakeSheet): boolean => Number(status) === 0

/** Whether the signed-in staff member may count on a sheet: only the one who made it may. */
export const mayCount = ({ about, own }: Pick<OpenSheet, 'about' | 'own'>): boolean => own && isCounting(about)

export const takesCounts = (sheet: OpenSheet): boolean => mayCount(sheet) && !sheet.closing

export const unsavedCounts = (): number =>
  open.sheet && mayCount(open.sheet) ? Object.keys(open.sheet.unsaved.counts).length : 0

/** Removes the unsaved counts of a sheet from the device. */
export function forget(id: string): void {
  const { [id]: _, ...others } = store.get('stocktake_counts')
  store.set('stocktake_counts', others)
}

/** Keeps unsaved counts on the device: to count thousands of products takes hours. */
export function keep({ about, unsaved }: OpenSheet): void {
  const isEmpty = !Object.keys(unsaved.counts).length && !unsaved.unknown.length
  if (isEmpty) forget(about.id)
  // `count` changes the very record that the store holds: to copy thousands of counts with each scan would be slow.
  else store.set('stocktake_counts', { ...store.get('stocktake_counts'), [about.id]: unsaved })
}

/** Removes the counts for a sheet that accepts none any more, and gives back how many they were. */
export function dropLate(from: OpenSheet): number {
  if (!from.own || isCounting(from.about)) return 0
  const late = Object.keys(from.unsaved.counts).length
  from.unsaved.counts = {}
  if (late) keep(from)
  return late
}

/** Remembers which counts of some lines come from this device. If the service has other ones, another device has counted, too. */
export function know({ lines, unsaved }: OpenSheet, keys: readonly string[]): void {
  unsaved.known ??= {}
  for (const key of keys) {
    const before = (key in unsaved.counts && unsaved.known[key]) || []
    unsaved.known[key] = [...before, lines[key]!.inventory_qty]
  }
}

/** The lines that were also counted on another device. Both may have counted the same shelf, or two different ones. */
export function countedElsewhere(here: OpenSheet, stored: Lines): string[] {
  const { counts, known = {} } = here.unsaved
  const pieces = (counted?: Numeric) => Number(counted) || 0
  const isNews = (key: string) =>
    known[key] && stored[key] && ![...known[key], counts[key]].map(pieces).includes(pieces(stored[key].inventory_qty))
  const keys = Object.keys(counts).filter(isNews)
  if (keys.length) know({ ...here, lines: stored }, keys)
  return keys
}

export function count(to: OpenSheet, key: string, counted: Numeric): void {
  if (!(key in to.unsaved.counts)) know(to, [key])
  to.lines[key]!.inventory_qty = counted
  to.unsaved.counts[key] = counted
  keep(to)
}
