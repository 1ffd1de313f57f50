import type { Printer, Road } from './printer.ts'

/** The driver of each road. One that this screen doesn't have prints nothing and opens no drawer. */
export const printers: Partial<Record<Road, Printer>> = {}
