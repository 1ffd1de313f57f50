import { listen, pos } from '../../pos.ts'
import { printers } from '../printers.ts'
import { sunmiDriver } from './driver.ts'
import { checkSunmiPrinter, sunmiHealthRows } from './health.ts'
import { logRows } from './log.ts'
import { startTerminal, terminalRows } from './terminal.ts'

/** Has the sales screen print, scan and test on the devices of the terminal that it runs on. */
export function startBuiltIn(): void {
  printers.sunmi = sunmiDriver
  listen([...terminalRows, ...sunmiHealthRows, ...logRows])
  startTerminal((code) => pos.handlePosBarcode(code))
  checkSunmiPrinter()
  setInterval(() => document.visibilityState === 'visible' && checkSunmiPrinter(), 10_000)
}
