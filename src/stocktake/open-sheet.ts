import { parsed } from '../lib/lists.ts'
import { store } from '../lib/store/store.ts'
import { attempt } from '../pos.ts'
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
  /** The counts that are being saved now. */
  beingSaved?: Counts
}

/**
 * The sheet that was opened last. `codes`: what is scanned while staff wait for a sheet; it is counted, or staff are told of it,
 * once they can go on.
 */
export const open: { sheet?: OpenSheet | undefined; codes?: string[] | undefined } = {}

/**
 * Whether staff see a sheet, or wait for one. Then scanned codes must not get into the cart, where nobody would notice them.
 */
export function isSheetInSight(): boolean {
  const { panel } = document.body.dataset
  return panel === 'inventory_order' || (!!open.codes && panel === 'inventory_list')
}

/** The unsaved counts of a sheet on this device. */
const kept = (id: string) => parsed<Unsaved>(JSON.stringify(store.get('stocktake_counts')[id]))

export const warehouseOf = (id: string): string =>
  (open.sheet?.about.id === id ? open.sheet.unsaved : kept(id))?.warehouse_id ?? store.get('warehouse_id')

/** The fields that every command of the stock-take has: the staff member and the warehouse. */
export const sender = () => ({
  clang: '',
  staff_email: store.get('my_email'),
  warehouse_id: store.get('warehouse_id'),
})

/** The fields for one sheet, with its own warehouse: staff may have changed the shop. */
export const senderOf = (inventory_order_id: string) => ({
  ...sender(),
  warehouse_id: warehouseOf(inventory_order_id),
  inventory_order_id,
})

/** A sheet from the service, with the unsaved counts of this device. The open sheet stays the same record. */
export function withCounts(about: StocktakeSheet, stored: Lines): OpenSheet {
  const by = store.get('my_email')
  const sheet =
    open.sheet?.about.id === about.id
      ? open.sheet
      : {
          unsaved: kept(about.id) ?? { by, warehouse_id: warehouseOf(about.id), counts: {}, unknown: [] },
          ticks: new Map<string, boolean>(),
        }
  const own = about.staff_email === by
  const lines = mayCount({ about, own }) ? mergeCounts(stored, sheet.unsaved.counts) : stored
  return Object.assign(sheet, { about, lines, byBarcode: barcodes(lines), own })
}

export const isCounting = ({ status }: StocktakeSheet): boolean => Number(status) === 0

/** Whether the signed-in staff member may count on a sheet: only the one who made it may. */
export const mayCount = ({ about, own }: Pick<OpenSheet, 'about' | 'own'>): boolean => own && isCounting(about)

export const unsavedCounts = (): number =>
  open.sheet && mayCount(open.sheet) ? Object.keys(open.sheet.unsaved.counts).length : 0

/** The sheets with unsaved counts of the signed-in staff member. A colleague's counts stay on this device for that colleague. */
export function sheetsToSave(): string[] {
  const me = store.get('my_email')
  const { sheet } = open
  // A full device may not have stored the newest counts of the open sheet.
  const all = { ...store.get('stocktake_counts'), ...(sheet && { [sheet.about.id]: sheet.unsaved }) }
  return Object.keys(all).filter((id) => (all[id]!.by ?? me) === me && Object.keys(all[id]!.counts).length)
}

/** Removes the unsaved counts of a sheet from the device. */
export function forget(id: string): void {
  const { [id]: _, ...others } = store.get('stocktake_counts')
  store.set('stocktake_counts', others)
}

/**
 * Keeps unsaved counts on the device: to count thousands of products takes hours. If the device is full, staff get a notice, and
 * can still save them.
 */
export function keep({ about, unsaved }: OpenSheet): void {
  attempt('Keeping the counts', () => {
    const isEmpty = !Object.keys(unsaved.counts).length && !unsaved.unknown.length
    if (isEmpty) forget(about.id)
    // `count` changes the very record that the store holds: to copy thousands of counts with each scan would be slow.
    else store.set('stocktake_counts', { ...store.get('stocktake_counts'), [about.id]: unsaved })
  })
}

/** Removes the counts for a sheet that accepts none any more, and gives back how many they were. */
export function dropLate(from: OpenSheet): number {
  if (!from.own || isCounting(from.about)) return 0
  const late = Object.keys(from.unsaved.counts).length
  from.unsaved.counts = {}
  if (late) keep(from)
  return late
}

/** Remembers which counts of some lines this device has got or sent. If the service has other ones, another device has counted, too. */
export function know({ lines, unsaved }: OpenSheet, keys: readonly string[]): void {
  unsaved.known ??= {}
  for (const key of keys) {
    const before = (key in unsaved.counts && unsaved.known[key]) || []
    unsaved.known[key] = [...before, lines[key]!.inventory_qty]
  }
}

/** The lines that were also counted on another device since staff were last told. Both may have counted the same shelf, or two different ones. */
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
