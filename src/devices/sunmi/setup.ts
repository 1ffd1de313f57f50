/*
 * Starts the terminal's devices, and only if that succeeds checks the printer, at once and then on
 * a ten-second timer.
 */
import { pos } from '../../pos.ts'
import { checkSunmiPrinter, sunmiHealth } from './health.ts'
import { startTerminal } from './terminal.ts'

export function sunmi_dom_ready(): void {
  if (!startTerminal((code) => pos.handlePosBarcode(code))) return
  checkSunmiPrinter()
  setInterval(() => sunmiHealth() && document.visibilityState === 'visible' && checkSunmiPrinter(), 10_000)
}
