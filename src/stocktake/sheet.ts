import type { Numeric } from '../sale/types.ts'

/** A counting document of one warehouse. */
export interface StocktakeSheet {
  id: string
  /** Its number and name, as staff know them. */
  inventory_no: string
  title_name: string
  /** The staff member who made it. Nobody else may change it. */
  staff_email: string
  up_date: string
  /** How many products are on it. */
  item_qty: Numeric
  /** 0 counting, 11 differs from the stock, 12 corrected, 20 complete. */
  status: Numeric
  /** The lines by their keys, as JSON text. A list of sheets comes without it. */
  item_list_json?: string | null
}

export const nameOf = ({ inventory_no, title_name }: StocktakeSheet): string => `#${inventory_no} ${title_name}`

/** A line of a sheet. It may have more fields, which are sent back unchanged. */
export interface StocktakeLine {
  main_photo: string
  item_name: string
  sub_barcode: string
  sub_sku: string
  /** The stock in the system. */
  item_qty: Numeric
  /** The count: a number if it was scanned, a text if it was typed. */
  inventory_qty: Numeric
  /** 2: the stock was corrected. */
  status: Numeric
}

export type Lines = Record<string, StocktakeLine>

export type Counts = Record<string, Numeric>

/** Whether a line was counted. An empty count isn't 0: the products may all be there. */
export const isCounted = ({ inventory_qty }: StocktakeLine): boolean => String(inventory_qty ?? '').trim() !== ''

/** The count less the stock; NaN if the count isn't a number. */
export const difference = ({ inventory_qty, item_qty }: StocktakeLine): number =>
  Number(inventory_qty ?? 0) - Number(item_qty)

/** Whether a count looks like a typing mistake: below 0, or half a piece where the stock is whole. */
export const isOdd = (line: StocktakeLine): boolean =>
  !Number.isInteger(difference(line)) || Number(line.inventory_qty) < 0

/** Whether the count differs from the stock. A count that isn't a number does, too. */
export const differs = (line: StocktakeLine): boolean => difference(line) !== 0

export const isCorrected = ({ status }: StocktakeLine): boolean => Number(status) === 2

/** Whether the stock can be corrected to the count. */
export const canCorrect = (line: StocktakeLine): boolean => differs(line) && !isCorrected(line)

export const oneMore = (counted: Numeric): number => (Math.trunc(Number.parseFloat(String(counted))) || 0) + 1

/** The line of each barcode. If several lines have the same one, the last. */
export function barcodes(lines: Lines): Map<string, string> {
  const found = new Map<string, string>()
  for (const key in lines) found.set(String(lines[key]!.sub_barcode), key)
  return found
}

/** The lines from the service, with this device's counts. */
export function mergeCounts(stored: Lines, mine: Counts): Lines {
  // To copy thousands of lines takes a while.
  if (!Object.keys(mine).length) return stored
  const merged = { ...stored }
  for (const [key, inventory_qty] of Object.entries(mine)) {
    if (key in stored) merged[key] = { ...stored[key]!, inventory_qty }
  }
  return merged
}

/** The counts that are still unsaved after `saved` was saved. */
export const stillUnsaved = (mine: Counts, saved: Counts): Counts =>
  Object.fromEntries(Object.entries(mine).filter(([key, counted]) => saved[key] !== counted))
