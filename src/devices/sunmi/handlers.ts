import type { Row } from '../../pos.ts'
import { checkSunmiPrinter } from './health.ts'
import { disableLogPrint, enableLogPrint } from './log.ts'
import { sunmiTestPrint } from './printer.ts'
import { terminalHandlers } from './terminal.ts'

export const sunmiHandlers: Row[] = [
  ...terminalHandlers,
  ['click', '[data-dialog=printers], #find_star', checkSunmiPrinter],
  ['click', '#btnTestPrint', () => sunmiTestPrint().then(checkSunmiPrinter)],
  ['click', '#btnEnableLog', enableLogPrint],
  ['click', '#btnDisableLog', disableLogPrint],
]
