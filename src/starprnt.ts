/*
 * Runs a test page for a Star printer: its buttons search for the printer, print, open the drawer,
 * read the status and write to the customer display. Each tap goes through `press`, which logs it
 * and, except for the search, needs a chosen port.
 */
import { enterApp } from './devices/bridge.ts'
import { note, showWhole } from './devices/log.ts'
import { StarPrinter } from './devices/star/printer.ts'
import { statusLine } from './devices/star/status.ts'
import { setText } from './lib/page/page.ts'
import { listen, type Row } from './pos.ts'
import { change_clang_active } from './settings/language.ts'

const star = new StarPrinter()
let waiting = 0
let printing = false

/** Prints the test pages one after another, even if the button is tapped faster than they come out. */
async function print(): Promise<void> {
  waiting++
  note(`📝 新增列印任務，目前排隊：${waiting} 張`)
  if (printing) return
  printing = true
  while (waiting > 0) {
    // Counted down before the wait, so taps during a print add to the rest. Three quick taps: the
    // first prints with 0 left, the other two raise the count to 2, and the loop goes on with 1,
    // then 0.
    waiting--
    note(`🖨️ 正在印刷…（剩餘：${waiting} 張）`)
    // If a failure ended the loop, `printing` would stay true and later taps would only queue.
    await star.printOnce().catch(() => {})
  }
  printing = false
  note('✅ 所有列印已完成')
}

async function showStatus(): Promise<void> {
  const { status, extra } = await star.getStatus()
  if (status) setText('#status', statusLine(status, extra.barcodeConnected))
  else note('❌ getStatus() 沒有返回狀態')
}

/** A failure needs no message here: the printer's own code writes it to the log. */
const press =
  (does: () => Promise<unknown>, needsPrinter = true): Row[2] =>
  ({ textContent }) => {
    note(`▶ 按下「${textContent}」`)
    if (needsPrinter && !star.getCurrentPort()) note('⚠️ 請先搜尋打印機')
    else does().catch(() => {})
  }

window.addEventListener('error', ({ message, lineno, colno, error }) =>
  note(`❌ ${message} (${lineno}:${colno})\n${error?.stack ?? ''}`),
)
async function start(): Promise<void> {
  await enterApp()
  change_clang_active()
  star.init({ onLog: note })
  listen([
    ['click', '#btnDiscover', press(() => star.discoverAndSelect(), false)],
    ['click', '#btnPrint', press(print)],
    ['click', '#btnOpenDrawer', press(() => star.openDrawer())],
    ['click', '#btnStatus', press(showStatus)],
    ['click', '#btnDisplayWelcome', press(() => star.showCustomerText('歡迎光臨', 'Welcome'))],
    ['click', '#btnDisplayAmount', press(() => star.showCustomerText('合計 HKD 123.00', '找續 0.00'))],
  ])
}

showWhole()
// A rejected promise doesn't reach the `error` listener above.
start().catch((error) => note(`❌ ${error.stack ?? error}`))
