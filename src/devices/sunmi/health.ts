import { show } from '../../lib/page.ts'
import { t } from '../../lib/texts.ts'
import { pos } from '../../pos.ts'
import { reason } from '../log.ts'
import type { Health, Outcome } from '../printer.ts'
import { within } from '../wait.ts'
import { log } from './log.ts'
import { plugin, type SunmiPrinter } from './plugins.ts'
import { wake } from './printer.ts'

/** What the terminal's own printer last said. Null on a device that has none. */
let last: Health | null = null

export const sunmiHealth = (): Health | null => last

export function showSunmiHealth(trouble: Outcome): void {
  last = trouble
    ? { ready: false, text: [`商米打印機：${trouble}`, `Sunmi printer: ${trouble}`] }
    : { ready: true, text: ['商米打印機已就緒', 'The Sunmi printer is ready'] }
  show('#sunmi_area')
  pos.show_printers()
}

/** The plug-ins are on every Android device; only a Sunmi terminal has a printer to name. An older plug-in can't tell. */
async function detectRealSunmi(printer: Partial<SunmiPrinter>): Promise<boolean> {
  if (!printer.getPrinterModel) return true
  try {
    // Right after the start its service isn't awake yet, and a terminal would pass for one without a printer.
    await wake('（檢測）').catch(() => {})
    const { model } = await printer.getPrinterModel()
    log(`Printer model 回傳：${model}`)
    return !!model
  } catch (error) {
    log('detectRealSunmi 錯誤：', error)
    return false
  }
}

/** Asks the terminal's own printer how it is, once it is known to be there. */
export async function checkSunmiPrinter(): Promise<void> {
  const printer = plugin('SunmiPrinter')
  if (!printer || !(last || (await detectRealSunmi(printer)))) return
  const silence = t('打印機沒有回應', 'The printer does not answer')
  try {
    const state = await within(5000, Promise.resolve(printer.updatePrinterState?.()), silence)
    const { code = 1, status } = state ?? {}
    if (state || !last) showSunmiHealth(code === 1 ? null : status || `${code}`)
  } catch (error) {
    showSunmiHealth(reason(error) || silence)
  }
}
