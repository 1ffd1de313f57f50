import { show } from '../../lib/page/page.ts'
import { t } from '../../lib/page/texts.ts'
import { pos, type Row } from '../../pos.ts'
import { appPlugin } from '../bridge.ts'
import { reason } from '../log.ts'
import type { Health, Outcome } from '../printer.ts'
import { log } from './log.ts'
import { answered, sunmiTestPrint, sunmiTrouble } from './printer.ts'

/** The state of the terminal's own printer. Null until it is known that there is one. */
let last: Health | null = null

export const sunmiHealth = (): Health | null => last

export function showSunmiHealth(trouble: Outcome): void {
  last = trouble
    ? { ready: false, text: [`商米打印機：${trouble}`, `Sunmi printer: ${trouble}`] }
    : { ready: true, text: ['商米打印機已就緒', 'The Sunmi printer is ready'] }
  show('#sunmi_area')
  pos.show_printers()
}

let said = ''
/** Logs an answer once, though the printer gives the same one every ten seconds. */
function say(line: string): void {
  if (line !== said) log(line)
  said = line
}

/**
 * Whether this is a Sunmi terminal. Every Android app has the plug-in, but only a terminal has a printer with a model. Its
 * service may take long to start, so a "no" isn't final. An older plug-in can't tell the model, and counts as a terminal.
 */
async function detectRealSunmi(): Promise<boolean> {
  const printer = appPlugin('SunmiPrinter')
  if (!printer) return false
  if (!printer.getPrinterModel) return true
  try {
    await answered(printer.bindService?.()).catch(() => {})
    const model = (await answered(printer.getPrinterModel()))?.model
    say(`Printer model 回傳：${model}`)
    return !!model
  } catch (error) {
    say(`detectRealSunmi 錯誤：${reason(error)}`)
    return false
  }
}

async function check(): Promise<void> {
  if (!last && !(await detectRealSunmi())) return
  try {
    const trouble = await sunmiTrouble()
    if (trouble !== undefined || !last) showSunmiHealth(trouble ?? null)
  } catch (error) {
    showSunmiHealth(reason(error) || t('打印機沒有回應', 'The printer does not answer'))
  }
}

let checking: Promise<void> | undefined

/** Asks the terminal's own printer whether it works, and first of all whether there is one. */
export function checkSunmiPrinter(): Promise<void> {
  checking ??= check().finally(() => {
    checking = undefined
  })
  return checking
}

export const sunmiHealthRows: Row[] = [
  ['click', '[data-dialog=printers], #find_star', checkSunmiPrinter],
  ['click', '#btnTestPrint', () => sunmiTestPrint().then(checkSunmiPrinter)],
]
