import { show } from '../../lib/page.ts'
import { t } from '../../lib/texts.ts'
import { pos, type Row } from '../../pos.ts'
import { reason } from '../log.ts'
import type { Health, Outcome } from '../printer.ts'
import { log } from './log.ts'
import { plugin } from './plugins.ts'
import { answered, sunmiTestPrint, sunmiTrouble } from './printer.ts'

/** What the terminal's own printer last said: null on a device that has none, nothing until that is known. */
let last: Health | null | undefined

export const sunmiHealth = (): Health | null => last ?? null

export function showSunmiHealth(trouble: Outcome): void {
  last = trouble
    ? { ready: false, text: [`商米打印機：${trouble}`, `Sunmi printer: ${trouble}`] }
    : { ready: true, text: ['商米打印機已就緒', 'The Sunmi printer is ready'] }
  show('#sunmi_area')
  pos.show_printers()
}

let failure = ''

/**
 * The plug-ins are on every Android device; only a Sunmi terminal has a printer to name. Its service may be long in
 * waking up, so a question that fails is asked again. An older plug-in can't tell.
 */
async function detectRealSunmi(): Promise<boolean> {
  const printer = plugin('SunmiPrinter')
  if (!printer) return false
  if (!printer.getPrinterModel) return true
  try {
    await answered(printer.bindService?.()).catch(() => {})
    const model = (await answered(printer.getPrinterModel()))?.model
    log(`Printer model 回傳：${model}`)
    if (!model) last = null
    return !!model
  } catch (error) {
    if (reason(error) !== failure) log('detectRealSunmi 錯誤：', error)
    failure = reason(error)
    return false
  }
}

async function check(): Promise<void> {
  if (last === null || !(last || (await detectRealSunmi()))) return
  try {
    const trouble = await sunmiTrouble()
    if (trouble !== undefined || !last) showSunmiHealth(trouble ?? null)
  } catch (error) {
    showSunmiHealth(reason(error) || t('打印機沒有回應', 'The printer does not answer'))
  }
}

let checking: Promise<void> | undefined

/** Asks the terminal's own printer how it is, and before that whether there is one. */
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
