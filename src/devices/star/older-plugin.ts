import { reword, t } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import { within } from '../../lib/wait.ts'
import { pos } from '../../pos.ts'
import { appPlugin, type Emulation, type OlderStarEvent, type Paper, type StarPrinterStatus } from '../bridge.ts'
import type { StarLink } from './plugin.ts'
import { VelaStarprnt } from './printer.ts'

/** How an event changes the printer's status. */
const news: Record<string, Partial<StarPrinterStatus>> = {
  printerOnline: { offline: false, hasError: false },
  printerOffline: { offline: true },
  printerImpossible: { offline: true, hasError: true },
  printerCoverOpen: { coverOpen: true },
  printerCoverClose: { coverOpen: false },
  printerPaperEmpty: { paperEmpty: true },
  printerPaperNearEmpty: { paperNearEmpty: true },
  printerPaperReady: { paperEmpty: false, paperNearEmpty: false },
  cashDrawerOpen: { drawerOpen: true },
  cashDrawerClose: { drawerOpen: false },
}
const reader: Record<string, boolean> = { barcodeReaderConnect: true, barcodeReaderDisconnect: false }

const healthy: StarPrinterStatus = {
  coverOpen: false,
  paperEmpty: false,
  paperNearEmpty: false,
  drawerOpen: false,
  drawerSignal: false,
  offline: false,
  hasError: false,
}

/** The command language for connecting. On iOS, printers on the network need another one. */
export const greeting = (port: string): Emulation =>
  port.startsWith('TCP:') && pos.getplatform() === 'iOS' ? 'StarLine' : 'StarPRNT'

/** The command language of receipts. An older sales screen replaces this function. */
export const language = { ofReceipts: (_port: string): Emulation => 'StarPRNT' }

const words = {
  'Cover open': '打印機機蓋打開',
  'Cover closed': '打印機機蓋正常',
  'Out of paper': '沒有熱敏紙',
  'Paper in place': '熱敏紙正常',
  'Drawer open': '現金抽屜打開',
  'Drawer closed': '現金抽屜關閉',
  'Barcode reader connected': 'Barcode 掃描已連接',
  'Barcode reader disconnected': 'Barcode 掃描已斷開',
  'No Star printer was found': '請開啟藍芽及連接STAR 打印設備',
  'The test page is printed': '已成功打印！',
  'Successfully printed': '打印完成',
}

function hear(happened: (event: OlderStarEvent) => void): void {
  window.addEventListener('starPrntData', (event) => happened(event as OlderStarEvent))
}

/**
 * Makes the earlier plug-in usable like the current one. It has to be connected to a printer first, reports the
 * printer's state only when that changes, and knows no customer display.
 */
export function bindOlderStar(log: (line: string) => void): StarLink | undefined {
  const plugin = appPlugin('starprnt')
  if (!plugin) return void log('❌ 找不到 starprnt')
  reword(words)
  let link: { port: string; ready: Promise<unknown> } | undefined
  let reached = () => {}
  let status = healthy
  hear(({ dataType }) => {
    // `printerOffline` may come from the old printer, just disconnected. Any other event comes from the new one.
    if (dataType !== 'printerOffline') reached()
    if (!(dataType in news || dataType in reader)) return
    status = { ...status, ...news[dataType] }
    // This passes on the stored status. The printer isn't asked, so it may be printing.
    if (link && store.has('btport')) VelaStarprnt.getStatus().catch(() => {})
  })

  /** Connects to the printer, unless that is done already. After a failure the next call tries again. */
  async function reach(port: string): Promise<void> {
    if (link?.port !== port) {
      if (link) status = healthy
      const answer = new Promise<void>((done) => (reached = done))
      plugin!.disconnect()
      plugin!.connect(port, greeting(port), true, () => {})
      const made = { port, ready: within(10_000, answer, t('打印機沒有回應', 'The printer does not answer')) }
      link = made
      made.ready.catch(() => {
        if (link === made) link = undefined
      })
    }
    await link.ready
  }
  async function print(portName: string, emulation: Emulation, text = '', openDrawer = false): Promise<void> {
    await reach(portName)
    const openCashDrawer = openDrawer && 'true'
    const paper: Paper = { text, fontSize: 20, paperWidth: 384, cutReceipt: 'true', openCashDrawer }
    await new Promise((printed, failed) => {
      const refused = (error: unknown) => {
        // Perhaps the plug-in has lost the printer.
        link = undefined
        failed(error)
      }
      plugin!.printRawText(null, emulation, paper, printed, refused)
    })
  }

  return {
    discover: () => new Promise((found, failed) => plugin.portDiscovery('All', (ports) => found({ ports }), failed)),
    // The test page opens the drawer as well, so that staff see whether it is connected.
    printTest: ({ portName, text }) => print(portName, 'StarPRNT', text, true),
    opensWithReceipt: true,
    printRawStarprnt: ({ portName, text, openDrawer }) =>
      print(portName, language.ofReceipts(portName), text, openDrawer),
    openDrawer: ({ portName }) => reach(portName).then(() => plugin.openCashDrawer(null, 'StarPRNT')),
    getStatus: async ({ portName }) => {
      await reach(portName)
      return status
    },
    showCustomerText: async () => {},
    startBarcodeListener: ({ portName }) => reach(portName),
    async forceClose() {
      link = undefined
      status = healthy
      plugin.disconnect()
    },
    hear(event, told) {
      hear(({ dataType, data = '' }) => {
        if (event === 'barcodeData' && dataType === 'barcodeDataReceive') told({ text: data })
        if (event === 'barcodeStatus' && dataType in reader) told({ connected: reader[dataType]! })
      })
      return true
    },
  }
}
