import { t } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import { within } from '../../lib/wait.ts'
import { pos } from '../../pos.ts'
import type { CodePage } from '../code-page.ts'
import { type Health, type Outcome, type Printer, printEach } from '../printer.ts'
import { loadManager, type PrintManager } from './manager.ts'

/** The ids of the two lists of installed printers. What staff choose is stored under the same names. */
export const lists = { receipt: 'installedPrinterName', label: 'installedPrinterName1' } as const
type List = keyof typeof lists

/** The types that callers use: 0 a receipt of older sales screens, 1 a label, 4 a receipt or a waybill's label. */
const types: Record<number, { list: List; codePage?: CodePage }> = {
  0: { list: 'receipt' },
  1: { list: 'label', codePage: 936 },
  4: { list: 'receipt', codePage: 950 },
}

const feed = '\x1bd\x03'
const patience = 20_000

let manager: PrintManager | undefined
/** The printers that the print manager has found; undefined until it has answered. */
let installed: string[] | undefined

const links: Health['text'][] = [
  ['', ''],
  ['打印管理程式未連接', 'The print manager is not connected'],
  ['JSPM has blocked this website!', 'JSPM has blocked this website!'],
  ['請在打印管理程式中允許此網站', 'Please allow this website in the print manager'],
]

/** Whether the shop has a page library for the print manager. */
export const hasManager = (): boolean => !!manager

/** The link to the print manager: 0 open, 1 closed, 2 blocked, 3 waiting for the user. */
export const managerStatus = (): number => manager?.websocket_status ?? 1

/** Whether the print manager can be reached. */
export const jspmWSStatus = (): boolean => managerStatus() === 0

export const installedPrinters = (): string[] => installed ?? []

/** The printer of a list: the one that the staff chose, else the first. */
export const printerOf = (list: List): string => store.get(lists[list]) || (installed?.[0] ?? '')

/** Why nothing can be printed on the printer of a list; null while it can. */
function trouble(list: List): Health['text'] | null {
  if (pos.getplatform() !== 'browser')
    return ['此標籤請在連接標籤打印機的電腦上打印', 'Please print this label on a computer with a label printer']
  const name = printerOf(list)
  if (!jspmWSStatus()) return links[managerStatus()] ?? links[1]!
  if (!installed) return ['正在尋找打印機', 'Looking for printers']
  if (!name) return ['這台電腦沒有安裝打印機', 'No printer is installed on this computer']
  return installed.includes(name) ? null : [`找不到打印機 ${name}`, `The printer ${name} is not there`]
}

/** Starts the link to the print manager. Only desktop browsers have one. */
export async function jspm_wiring(): Promise<void> {
  if (pos.getplatform() !== 'browser') return
  manager = await loadManager()
  if (manager) {
    manager.auto_reconnect = true
    manager.status_changed = () => on_jspm_status_changed()
    manager.start()
  }
  pos.show_printers()
}

export async function on_jspm_status_changed(): Promise<void> {
  pos.show_printers()
  if (!jspmWSStatus()) return
  installed = await manager!.getPrinters().catch(() => installed)
  pos.show_printers()
}

/** Prints one text through the print manager: on the receipt or the label printer, as the type or the caller says. */
export async function jspm_print(commands: string, type = 0, list = types[type]?.list ?? 'label'): Promise<Outcome> {
  const wrong = trouble(list)
  if (wrong) return t(...wrong)
  const job = { printer: printerOf(list), text: commands + feed, codePage: types[type]?.codePage }
  try {
    await within(patience, manager!.print(job), t('打印機沒有回應', 'The printer does not answer'))
    return null
  } catch (error) {
    return (error as Error).message || t('打印機出錯', 'The printer failed')
  }
}

/** Receipts on a printer of this computer. */
export const usbDriver: Printer = {
  health() {
    if (!['1', '2'].includes(store.get('select_printer'))) return null
    const [wrong, name] = [trouble('receipt'), printerOf('receipt')]
    return { ready: !wrong, text: wrong ?? [`${name} 已就緒`, `${name} is ready`] }
  },
  print: (jobs) => printEach(jobs, ({ text }) => pos.jspm_print(text, 4)),
}
