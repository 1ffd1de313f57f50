import { show } from '../../lib/page.ts'
import { pos } from '../../pos.ts'
import { reason } from '../log.ts'
import { last, ready } from './driver.ts'
import { log } from './log.ts'
import { plugin } from './plugins.ts'
import { startTerminal } from './terminal.ts'

/** The plug-ins are on every Android device; only a Sunmi terminal has a printer to name. An older plug-in can't tell. */
async function hasPrinter(): Promise<boolean> {
  const printer = plugin('SunmiPrinter')
  if (!printer?.getPrinterModel) return true
  try {
    const { model } = await printer.getPrinterModel()
    log(`Printer model 回傳：${model}`)
    return !!model
  } catch (error) {
    log('detectRealSunmi 錯誤：', reason(error))
    return false
  }
}

export async function sunmi_dom_ready(): Promise<void> {
  if (!startTerminal((code) => pos.handlePosBarcode(code)) || !(await hasPrinter())) return
  last.health = ready
  pos.show_printers()
  show('#sunmi_area')
}
