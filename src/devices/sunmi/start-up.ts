import { pos } from '../../pos.ts'
import { checkSunmiPrinter } from './health.ts'
import { startTerminal } from './terminal.ts'

export function sunmi_dom_ready(): void {
  if (!startTerminal((code) => pos.handlePosBarcode(code))) return
  checkSunmiPrinter()
  setInterval(() => document.visibilityState === 'visible' && checkSunmiPrinter(), 10_000)
}
