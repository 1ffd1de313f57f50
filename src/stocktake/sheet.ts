import type { Numeric } from '../sale/types.ts'

/** A counting document of one warehouse. */
export interface StocktakeSheet {
  id: string
  /** What staff call it: its number and its name. */
  inventory_no: string
  title_name: string
  /** Who made it. Nobody else may change it. */
  staff_email: string
  up_date: string
  /** How many products are on it. */
  item_qty: Numeric
  /** 0 counting, 11 differs from the stock, 12 corrected, 20 complete. */
  status: Numeric
  /** The lines by their keys, as JSON text; the service gives it with a single sheet. */
  item_list_json?: string | null
}

export const nameOf = ({ inventory_no, title_name }: StocktakeSheet): string => `#${inventory_no} ${title_name}`

/** A line may hold more than this; all of it goes back as it came, but for the count. */
export interface StocktakeLine {
  main_photo: string
  item_name: string
  sub_barcode: string
  sub_sku: string
  /** What the system has. */
  item_qty: Numeric
  /** What was counted: a number after a scan, the text as typed after typing. */
  inventory_qty: Numeric
  /** 2: the stock was corrected. */
  status: Numeric
}

export type Lines = Record<string, StocktakeLine>

/** Line to count. */
export type Counts = Record<string, Numeric>

/** A shelf that nobody has looked at may well be full. */
export const isCounted = ({ inventory_qty }: StocktakeLine): boolean => String(inventory_qty ?? '').trim() !== ''

/** What was counted more than the system has; not a number while the count is none. */
export const difference = ({ inventory_qty, item_qty }: StocktakeLine): number =>
  Number(inventory_qty ?? 0) - Number(item_qty)

/** Half a piece, or less than none, was typed by mistake, unless the stock has parts of pieces too. */
export const isOdd = (line: StocktakeLine): boolean =>
  !Number.isInteger(difference(line)) || Number(line.inventory_qty) < 0

/** What is no number differs too. */
export const differs = (line: StocktakeLine): boolean => difference(line) !== 0

export const isCorrected = ({ status }: StocktakeLine): boolean => Number(status) === 2

/** The stock isn't what was counted, and can be made so. */
export const canCorrect = (line: StocktakeLine): boolean => differs(line) && !isCorrected(line)

export const oneMore = (counted: Numeric): number => (Math.trunc(Number.parseFloat(String(counted))) || 0) + 1

/** Barcode to the line that its scans count on: of several lines, the last. */
export const barcodes = (lines: Lines): Map<string, string> =>
  new Map(Object.entries(lines).map(([key, { sub_barcode }]) => [String(sub_barcode), key]))

/** The stored lines with what was counted since on top. */
export function mergeCounts(stored: Lines, mine: Counts): Lines {
  const merged = { ...stored }
  for (const [key, inventory_qty] of Object.entries(mine)) {
    if (key in stored) merged[key] = { ...stored[key]!, inventory_qty }
  }
  return merged
}

/** What is still to be saved once `saved` has arrived: all that was counted anew meanwhile. */
export const stillUnsaved = (mine: Counts, saved: Counts): Counts =>
  Object.fromEntries(Object.entries(mine).filter(([key, counted]) => saved[key] !== counted))
