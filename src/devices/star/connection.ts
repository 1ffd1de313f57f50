import { dialog } from '../../lib/page/dialog.ts'
import { type Html, html, put } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { sure } from '../../lib/page/sure.ts'
import { both, t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { store } from '../../lib/store/store.ts'
import { pause, Silence } from '../../lib/wait.ts'
import { op, pos, type Row } from '../../pos.ts'
import type { BarcodeEvent, StarPrinterStatus } from '../bridge.ts'
import { reason } from '../log.ts'
import { keepAsking } from '../printer.ts'
import { connected } from './driver.ts'
import { type StarExtra, VelaStarprnt } from './printer.ts'
import { statusLines } from './status.ts'

/** Draws the section of the Star printer. Only a printer that has sent its status counts as connected. */
function showSection(title: Html, body: Html, connected = false): void {
  el('usempop').value = connected ? '1' : '0'
  el('starfooter').hidden = !connected
  put(el('mopmodaltitle'), title)
  put(el('mpopstatus'), body)
  pos.show_printers()
}
const connectTitle = () => both('連接 STAR 設備', 'Connect a Star device')
/** Shows a message while no printer is connected. */
const showMessage = (zh: string, en: string): void => {
  Object.assign(connected, { status: undefined, silent: false })
  showSection(connectTitle(), html`<p>${both(zh, en)}</p>`)
}

/** Starts the printer that was used last since the sign-in, in the app only. */
export async function index_v10_dom_ready_star(): Promise<void> {
  if (pos.getplatform() === 'browser') return
  VelaStarprnt.init({
    onBarcode: (event) => star_on_barcode(event),
    onStatus: (...said) => star_on_status(...said),
  })
  askPermissions()
  pos.show_printers()
  const port = store.get('vela_star_last_port') || store.get('btport')
  if (!port) return
  VelaStarprnt.setCurrentPort(port)
  store.set('btport', port)
  await pos.poll_star_printer()
}

/** Makes iOS ask for its network and Bluetooth permissions at the start, not in the middle of the first sale. */
async function askPermissions(): Promise<void> {
  if (pos.getplatform() !== 'iOS') return
  await VelaStarprnt.requestLanPermission().catch(() => {})
  await pause(3000)
  await VelaStarprnt.discover({ interface: 'bt', timeout: 3000 }).catch(() => {})
}

export function watch_printer(): void {
  keepAsking(() => (store.has('vela_star_last_port') || store.has('btport')) && pos.poll_star_printer())
}

/** Asks the printer for its status, but not while it prints: it can't do both. The answer goes to `star_on_status`. */
export async function poll_star_printer(): Promise<void> {
  if (VelaStarprnt.printing) return
  try {
    await VelaStarprnt.getStatus()
  } catch (error) {
    connected.silent = error instanceof Silence
    handleStarTimeout(error)
    pos.show_printers()
  }
}

function star_on_barcode({ text }: BarcodeEvent): void {
  if (text) pos.handlePosBarcode(text)
}

function star_on_status(status: StarPrinterStatus | undefined, { barcodeConnected }: StarExtra): void {
  // An answer without a status says nothing about the printer, so nothing changes.
  if (!status) return
  Object.assign(connected, { status, silent: false })
  const lines = Object.entries(statusLines(status, barcodeConnected))
  showSection(
    both('STAR 設備狀態', 'Star device'),
    html`${lines.map(([id, [mark, zh, en, more]]) => html`<p id="${id}" data-mark="${mark}"><i>${mark}</i> ${both(zh, en)}${more && both(...more)}</p>`)}`,
    true,
  )
  // The printer may have refused to pass on its barcode reader's codes before. If it already passes them on, nothing changes.
  VelaStarprnt.enableBarcode().catch(() => {})
}

/** Only these two errors mean that the printer is gone. Others come while the paper is changed, or while another till prints. */
function handleStarTimeout(error: unknown): void {
  const message = reason(error)
  console.info('[STAR]', message)
  if (!/Request timed out|Not opened/.test(message)) return
  VelaStarprnt.forceClose().catch(() => {})
  forgetPrinter()
  dialog.toast(t('🖨️ 打印機已離線，請重新連接', '🖨️ The printer is offline. Please connect it again'))
}

export function velastarclose(): void {
  showMessage('🖨️ 打印機已離線，請重新連接', '🖨️ The printer is offline. Please connect it again')
}

function forgetPrinter(): void {
  store.remove('btport')
  store.remove('vela_star_last_port')
  velastarclose()
}

/** When staff tap the logo to load the page anew, shows the printer as offline. Its port stays stored for the next start. */
export function release_printers(): void {
  if (pos.getplatform() !== 'browser') velastarclose()
}

let searching = false

/** Asks the printer in use how it is. If there is none, or it can't answer now, staff get others to choose from. */
export async function on_mpop_click(): Promise<void> {
  if (pos.getplatform() === 'browser') return
  const isKnown = store.has('btport')
  if (isKnown) {
    if (!connected.status) showMessage('正在查詢打印機狀態…', 'Asking the printer…')
    await pos.poll_star_printer()
    if ((connected.status && !connected.silent) || !store.has('btport')) return
  }
  if (searching) return
  searching = true
  showMessage('正在搜尋打印機…', 'Looking for printers…')
  try {
    // A known printer that is only busy stays in use until staff pick another.
    const ports = isKnown ? await VelaStarprnt.discover() : (await VelaStarprnt.discoverAndSelect()).ports
    if (connected.status) return
    if (!ports.length) return showMessage('未找到任何 STAR 打印機', 'No Star printer was found')
    showSection(
      connectTitle(),
      html`${isKnown && html`<p>${both('打印機未能回答。請稍候再試，或改用：', 'The printer cannot answer. Try again shortly, or choose one:')}</p>`}
      ${ports.map(
        ({ portName, modelName }) =>
          html`<button class="btprint ios-star" data-port="${portName}">${modelName} [${portName}]</button>`,
      )}`,
    )
  } catch {
    showMessage('搜尋時發生錯誤，請再試一次', 'The search failed. Please try again')
  } finally {
    searching = false
  }
}

export async function pickStarPrinter({ dataset: { port = '' } }: HTMLElement): Promise<void> {
  VelaStarprnt.setCurrentPort(port)
  store.set('btport', port)
  store.set('vela_star_last_port', port)
  await pos.on_mpop_click()
}

const testPage = `VELA POS
STAR printer connected successfully!
Thank you

VELA POS
連接 STAR 打印機成功!
感謝

`

async function on_connect_mpop_click(): Promise<void> {
  try {
    await VelaStarprnt.printOnce({ text: testPage })
    toast.success(t('測試打印完成', 'The test page is printed'), 1000)
  } catch {
    toast.error(t('測試打印失敗', 'The test page did not print'), 1500)
  }
}

async function on_btnStarOpenDrawer_click(): Promise<void> {
  if (!VelaStarprnt.getCurrentPort())
    return dialog.toast(t('請先連接 STAR 打印機', 'Please connect a Star printer first'))
  try {
    await VelaStarprnt.openDrawer()
    dialog.toast(
      t('現金櫃已打開。如仍關上，請檢查打印機', 'The drawer opens now. If it stays closed, check the printer'),
    )
  } catch {
    dialog.alert(t('開櫃失敗，請檢查打印機連線', 'The drawer did not open. Please check the printer'))
  }
}

export async function on_btn_printer_disconnect_click(): Promise<void> {
  if (!(await sure('你確定要斷開打印機連接嗎？', 'Disconnect the printer?'))) return
  dialog.toast(t('🔌 正在斷開打印機連接…', '🔌 Disconnecting the printer…'))
  const port = VelaStarprnt.getCurrentPort()
  try {
    await VelaStarprnt.forceClose()
    forgetPrinter()
    dialog.toast(t('✅ 打印機已斷開連接', '✅ The printer is disconnected'))
  } catch {
    // It is still connected, so it stays the printer in use, with its reader.
    if (!VelaStarprnt.getCurrentPort()) VelaStarprnt.setCurrentPort(port)
    VelaStarprnt.enableBarcode().catch(() => {})
    dialog.toast(t('❌ 斷開打印機失敗', '❌ The printer could not be disconnected'))
  }
}

export const starConnectionRows: Row[] = [
  ['click', '[data-dialog=printers], #find_star', op.on_mpop_click],
  ['click', '#connect_mpop', on_connect_mpop_click],
  ['click', '#btnStarOpenDrawer', on_btnStarOpenDrawer_click],
  ['click', '#btn_printer_disconnect', on_btn_printer_disconnect_click],
  ['click', '.btprint', pickStarPrinter],
]
