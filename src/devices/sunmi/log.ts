import type { Row } from '../../pos.ts'
import { appPlugin } from '../bridge.ts'
import { brief, note, reason } from '../log.ts'

let onPaper = false

/** Logs what the devices do, for the people who set them up: on the page, in the console and, if that is on, on paper. */
export function log(message: string, detail?: unknown): void {
  const line = note(detail === undefined ? message : message + (reason(detail) || brief(detail)))
  console.info('[SUNMI]', line.trimEnd())
  if (onPaper) print(line)
}

export function print(text: string): void {
  Promise.resolve(appPlugin('SunmiPrinter')?.printText?.({ text })).catch((error) =>
    console.error('A log line did not print', error),
  )
}

export function enableLogPrint(): void {
  appPlugin('SunmiPrinter')?.setFontSize?.({ size: 18 })
  onPaper = true
  log('🟢 Log 打印已啟用')
}

function disableLogPrint(): void {
  onPaper = false
  log('🔴 Log 打印已停用')
}

export const logRows: Row[] = [
  ['click', '#btnEnableLog', enableLogPrint],
  ['click', '#btnDisableLog', disableLogPrint],
]
