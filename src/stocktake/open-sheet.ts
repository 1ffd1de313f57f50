import { store } from '../lib/store/store.ts'
import type { Numeric } from '../sale/types.ts'
import { barcodes, type Counts, type Lines, mergeCounts, type StocktakeSheet } from './sheet.ts'

/** What was counted on a sheet and isn't saved yet, and the codes that none of its lines has. */
export interface Unsaved {
  /** Who has counted, and in which warehouse: staff may work in another shop by the time that they save. */
  by?: string
  warehouse_id?: string
  counts: Counts
  unknown: string[]
  /** What the service had of a line when it was counted here, and what it was sent and told of since. */
  known?: Record<string, Numeric[]>
}

export interface OpenSheet {
  about: StocktakeSheet
  lines: Lines
  byBarcode: Map<string, string>
  /** Whoever is signed in has made it. */
  own: boolean
  unsaved: Unsaved
  /** What staff have ticked or unticked themselves, by line. */
  ticks: Map<string, boolean>
  /** On its way to being completed, it takes no more counts. */
  closing?: true
  /** Counts that are just being saved. */
  leaving?: Counts
}

/** The sheet that was opened last, and whether staff wait for another one. */
export const open: { sheet?: OpenSheet; isLoading?: boolean } = {}

/** What is scanned now is for a sheet: in the cart nobody would look for goods that they are counting. */
export function isSheetInSight(): boolean {
  const { panel } = document.body.dataset
  return panel === 'inventory_order' || (!!open.isLoading && panel === 'inventory_list')
}

/** What was kept of a sheet, for whoever counts on. */
const kept = (id: string) => structuredClone(store.get('stocktake_counts')[id]) as Unsaved | undefined

/** Where a sheet is counted. */
export const warehouseOf = (id: string): string =>
  (open.sheet?.about.id === id ? open.sheet.unsaved : kept(id))?.warehouse_id ?? store.get('warehouse_id')

/** Opens a sheet as the service has it, with what was counted on this device since on top. */
export function take(about: StocktakeSheet, stored: Lines): OpenSheet {
  const by = store.get('my_email')
  const unsaved = kept(about.id) ?? { by, warehouse_id: warehouseOf(about.id), counts: {}, unknown: [] }
  const own = about.staff_email === by
  const lines = isCountedHere({ about, own }) ? mergeCounts(stored, unsaved.counts) : stored
  const ticks = open.sheet?.about.id === about.id ? open.sheet.ticks : new Map<string, boolean>()
  open.sheet = { about, lines, byBarcode: barcodes(lines), own, unsaved, ticks }
  return open.sheet
}

/** The sheet with what isn't saved by now: staff may have left it, and come back to count on. */
export const asItIsNow = (sheet: OpenSheet): OpenSheet =>
  open.sheet?.about.id === sheet.about.id ? open.sheet : { ...sheet, unsaved: kept(sheet.about.id) ?? sheet.unsaved }

export const isCounting = ({ status }: StocktakeSheet): boolean => Number(status) === 0

/** Only who made a sheet counts on it. */
export const isCountedHere = ({ about, own }: Pick<OpenSheet, 'about' | 'own'>): boolean => own && isCounting(about)

/** Whether what is scanned or typed now counts. */
export const takesCounts = (sheet: OpenSheet): boolean => isCountedHere(sheet) && !sheet.closing

export const unsavedCounts = (): number =>
  open.sheet && isCountedHere(open.sheet) ? Object.keys(open.sheet.unsaved.counts).length : 0

/** Nothing of a sheet is kept on the device any more. */
export function forget(id: string): void {
  const { [id]: _, ...others } = store.get('stocktake_counts')
  store.set('stocktake_counts', others)
}

/** Keeps on the device what isn't saved: counting thousands of things takes hours. */
export function keep({ about, unsaved }: OpenSheet): void {
  const isEmpty = !Object.keys(unsaved.counts).length && !unsaved.unknown.length
  if (isEmpty) forget(about.id)
  // Not a copy: thousands of counts would be copied with each scan.
  else store.set('stocktake_counts', { ...store.get('stocktake_counts'), [about.id]: unsaved })
}

/** Gives up what was counted on a sheet that takes no more counts, and tells how much that was. */
export function dropLate(from: OpenSheet): number {
  if (!from.own || isCounting(from.about)) return 0
  const late = Object.keys(from.unsaved.counts).length
  from.unsaved.counts = {}
  if (late) keep(from)
  return late
}

/** Notes what stands on some lines as no news to this device. */
export function know({ lines, unsaved }: OpenSheet, keys: readonly string[]): void {
  unsaved.known ??= {}
  for (const key of keys) {
    const before = (key in unsaved.counts && unsaved.known[key]) || []
    unsaved.known[key] = [...before, lines[key]!.inventory_qty]
  }
}

/** The lines of which the service has a count that isn't this device's. Nobody knows whether the two are of the same shelf. */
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
