/*
 * Joins the event rows of the device modules into one list, in this order, so that the code
 * binding them needs a single import.
 */
import type { Row } from '../pos.ts'
import { bluetoothConnectionRows } from './bluetooth/connection.ts'
import { desktopPrinterRows } from './desktop-printers.ts'
import { ecoRows } from './eco.ts'
import { labelRows } from './labels.ts'
import { printRows } from './print.ts'
import { starConnectionRows } from './star/connection.ts'

export const devicesHandlers: Row[] = [
  ...desktopPrinterRows,
  ...ecoRows,
  ...printRows,
  ...labelRows,
  ...starConnectionRows,
  ...bluetoothConnectionRows,
]
