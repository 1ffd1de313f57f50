import { listen } from '../../pos.ts'
import { keepAsking } from '../printer.ts'
import { printers } from '../printers.ts'
import { sunmiDriver } from './driver.ts'
import { checkSunmiPrinter, sunmiHealthRows } from './health.ts'
import { logRows } from './log.ts'
import { startTerminal, terminalRows } from './terminal.ts'

/** Lets the sales screen use the printer and the readers of the terminal that it runs on. */
export function startBuiltIn(): void {
  printers.sunmi = sunmiDriver
  listen([...terminalRows, ...sunmiHealthRows, ...logRows])
  startTerminal()
  checkSunmiPrinter()
  keepAsking(checkSunmiPrinter)
}
