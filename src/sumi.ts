/*
 * Runs a page for trying out the receipt printer: it shows the platform, offers a test print and a
 * look at the printer, and logs what happens. Start-up enters the app, waits for the plug-ins if
 * there is a bridge, and only then starts the terminal part. The buttons are connected only if
 * that succeeds.
 */
import { appPlugin, enterApp, pluginsReady, type SunmiPrinter } from './devices/bridge.ts'
import { showWhole } from './devices/log.ts'
import { enableLogPrint, log, print } from './devices/sunmi/log.ts'
import { accepted, sunmiReadPrinter, wake } from './devices/sunmi/printer.ts'
import { startTerminal, terminalRows } from './devices/sunmi/terminal.ts'
import { html, put } from './lib/page/html.ts'
import { el } from './lib/page/page.ts'
import { both } from './lib/page/texts.ts'
import { listen } from './pos.ts'
import { change_clang_active } from './settings/language.ts'

/** Three lines, each in another size and place, through the printer's own calls for text. */
async function testPrint(): Promise<void> {
  log('開始測試打印…')
  try {
    const to = appPlugin('SunmiPrinter') as SunmiPrinter
    await wake()
    // The calls are all made at once, in this order, as the arguments are evaluated; none waits
    // for the result of the one before. So each size, weight and alignment has to stand before the
    // text it is meant for. Where the plug-in lacks an optional call, its place holds undefined,
    // and without a cutter three lines are fed if possible.
    await accepted(
      to.enterPrinterBuffer({ clean: true }),
      to.setFontSize({ size: 35 }),
      to.setBold({ enable: true }),
      to.setAlignment({ alignment: 0 }),
      to.printText({ text: 'This is an\n' }),
      to.setFontSize({ size: 65 }),
      to.setBold({ enable: false }),
      to.setAlignment({ alignment: 1 }),
      to.setAntiWhitePrintStyle?.({ enable: true }),
      to.printText({ text: 'EXAMPLE\n' }),
      to.setFontSize({ size: 30 }),
      to.setAlignment({ alignment: 2 }),
      to.setAntiWhitePrintStyle?.({ enable: false }),
      to.printText({ text: 'of a SunmiPrinter plugin\n' }),
      to.cutPaper ? to.cutPaper() : to.lineWrap?.({ lines: 3 }),
      to.exitPrinterBuffer({ commit: true }),
    )
    log('✅ 測試指令已全部呼叫完（如果 printer OK 應該出紙）')
  } catch (error) {
    log('❌ 打印錯誤：', error)
  }
}

async function start(): Promise<void> {
  await enterApp()
  change_clang_active()
  const platform = window.nativeBridge?.getPlatform()
  put(
    el('platform'),
    platform
      ? html`Platform: ${platform}`
      : both('未載入 native bridge（可能在普通瀏覽器中）', 'No native bridge: this may be a plain browser'),
  )
  if (platform) await pluginsReady()
  if (startTerminal()) {
    listen([...terminalRows, ['click', '#btnTestPrint', testPrint], ['click', '#btnStatus', sunmiReadPrinter]])
    // This page prints its whole log. These lines came before the printer was ready.
    print(el('log').textContent ?? '')
    enableLogPrint()
  }
}

showWhole()
start()
