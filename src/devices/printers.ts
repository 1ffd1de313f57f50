import type { Printer, Road } from './printer.ts'
import { starDriver } from './star/driver.ts'
import { sunmiDriver } from './sunmi/driver.ts'

/** The driver of each road. One that this screen doesn't have prints nothing and opens no drawer. */
export const printers: Partial<Record<Road, Printer>> = { star: starDriver, sunmi: sunmiDriver }
