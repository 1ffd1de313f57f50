import { show } from '../../lib/page/page.ts'
import { typed } from '../../lib/page/presses.ts'
import type { Row } from '../../pos.ts'
import { appPlugin } from '../bridge.ts'
import { masked } from '../log.ts'
import { cameraRows } from './camera.ts'
import { cardReader, cardRows } from './cards.ts'
import { log } from './log.ts'
import { sunmiCutPaper } from './printer.ts'
import { secondScreenRows } from './second-screen.ts'

/** Opens the printer's buffer and throws it away: that starts a service which the card reader needs. */
function wakePrinter(): void {
  const printer = appPlugin('SunmiPrinter')!
  printer.bindService?.().then(
    () => log('（初始化）Printer bindService 成功 → NFC 會正常'),
    (error) => log('（初始化）Printer bindService 失敗：', error),
  )
  Promise.all([printer.enterPrinterBuffer?.({ clean: true }), printer.exitPrinterBuffer?.({ commit: false })]).catch(
    (error) => log('（初始化）Sunmi service 初始化錯誤：', error),
  )
}

function offer(button: string, device: string, there: boolean): void {
  show(button, there)
  if (!there) log(`⚠️ ${device} 未載入（可能未安裝或未同步到 App）`)
}

/** Starts the devices of a Sunmi terminal. Gives false if the app has no such devices. */
export function startTerminal(): boolean {
  const { nativeBridge: bridge } = window
  if (!bridge) {
    log('❌ 找不到 native bridge')
    return false
  }
  log(`可用 plugins: ${JSON.stringify(Object.keys(bridge.plugins))}`)
  if (!appPlugin('SunmiPrinter')) {
    log('❌ 找不到 SunmiPrinter 插件')
    return false
  }
  log('✅ SunmiPrinter 插件已就緒')
  wakePrinter()

  const { cutPaper, lineWrap } = appPlugin('SunmiPrinter')!
  const screen = appPlugin('SecondaryScreen')
  offer('#btnCutPaper', 'SunmiPrinter.cutPaper', !!(cutPaper || lineWrap))
  offer('#btnScanAny', 'SunmiCameraScanner', !!appPlugin('SunmiCameraScanner')?.scan)
  offer('#btnNfc', 'SunmiNfc', !!cardReader()?.discoverNfcCard)
  offer('#btnListDisplays', 'SecondaryScreen.listDisplays', !!screen?.listDisplays)
  offer('#btnShowSecond, #btnHideSecond', 'SecondaryScreen', !!screen?.show && !!screen.close)
  cardReader()
    ?.echo?.({ value: 'hello-nfc' })
    .then(
      (reply) => log('NFC echo 回來：', reply),
      (error) => log('NFC echo 錯誤：', error),
    )

  const { code: take } = typed
  typed.code = (code) => {
    log(`🔍 USB Scanner (${code.ended ? 'Enter' : 'timeout'}): ${masked(code.text)}`)
    take?.(code)
  }
  return true
}

/** The terminal's buttons, on the sales screen and on the page to try a terminal on. */
export const terminalRows: Row[] = [
  ['click', '#btnCutPaper', sunmiCutPaper],
  ...cameraRows,
  ...cardRows,
  ...secondScreenRows,
]
