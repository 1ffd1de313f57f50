import type { Row } from '../../pos.ts'
import { disableLogPrint, enableLogPrint } from './log.ts'
import { sunmiTestPrint } from './printer.ts'
import { terminalHandlers } from './terminal.ts'

export const sunmiHandlers: Row[] = [
  ...terminalHandlers,
  ['click', '#btnTestPrint', sunmiTestPrint],
  ['click', '#btnEnableLog', enableLogPrint],
  ['click', '#btnDisableLog', disableLogPrint],
]
