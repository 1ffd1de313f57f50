import type { Fault } from '../../../service/devices/paper.ts'
import type { StarPrinterStatus } from '../bridge.ts'
import { paper } from './paper.ts'
import type { SimulatedPlugin } from './plugin.ts'
import { reader } from './reader.ts'

const never = new Promise<never>(() => {})
const cut = '\x1bd\x02'
const kick = '\x07'
const testPage = '\x1b\x1da\x01StarPRNT\nTest print\n測試打印\n'

/** The errors of the plug-in. Only the first one means that the printer is gone. */
const errors: Partial<Record<Fault, object>> = {
  offline: { errorMessage: 'Request timed out' },
  'no-paper': { errorMessage: 'Receipt paper empty' },
  third: { message: 'Printer error' },
}

const ports = [
  { portName: 'TCP:192.168.1.50', modelName: 'TSP143IV' },
  { portName: 'BT:mPOP', modelName: 'mPOP' },
]

interface OnPort {
  portName: string
}

/** Fails unless the printer is there. Gives the fault that it was told to have. */
async function reach({ portName }: OnPort): Promise<Fault | undefined> {
  const { star } = await paper.faults()
  if (star === 'silent') return never
  if (star === 'offline' || !ports.some((port) => port.portName === portName)) throw errors.offline
  return star
}

const found = () =>
  reach(ports[0]!).then(
    () => ports,
    () => [],
  )

/** Jobs under way: meanwhile the printer answers no question. */
let printing = 0

async function put(port: OnPort, text: string): Promise<object> {
  await reach(port)
  printing++
  const fault = await paper.print('star', text).finally(() => printing--)
  if (fault) throw errors[fault]
  return { success: true }
}

export const StarprntPlugin: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create: (emit) => ({
    discover: async () => ({ ports: await found() }),
    printTest: ({ text = testPage, openDrawer, ...port }) => put(port, text + cut + (openDrawer ? kick : '')),
    printRawStarprnt: ({ text, ...port }) => put(port, text),
    openDrawer: (port) => put(port, kick),
    async getStatus(port): Promise<StarPrinterStatus> {
      const paperEmpty = (await reach(port)) === 'no-paper'
      if (printing) throw { errorMessage: 'Printer is in use' }
      return {
        coverOpen: false,
        paperEmpty,
        paperNearEmpty: false,
        drawerOpen: false,
        drawerSignal: false,
        offline: paperEmpty,
        hasError: paperEmpty,
      }
    },
    async showCustomerText({ line1, line2, ...port }) {
      await reach(port)
      return paper.print('display', `${line1}\n${line2}\n`)
    },
    async startBarcodeListener(port) {
      await reach(port)
      reader.hear((text) => emit('barcodeData', { text }))
      emit('barcodeStatus', { connected: true })
      return { listening: true }
    },
    forceClose: () => ({ closed: true }),
    requestLanPermission: () => ({ granted: true }),
  }),
}

/**
 * The plug-in that the app had before. It has to be connected to a printer, in the right language for it, and reports the
 * printer's state only when that changes. To open the drawer it needs no connection.
 */
export const starprnt: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create() {
    let held: OnPort | undefined
    let said: Fault | undefined
    const tell = (dataType: string, data?: string) =>
      window.dispatchEvent(new CustomEvent('starPrntData', { detail: { dataType, data } }))

    const ownLanguage = (portName: string) =>
      portName.startsWith('TCP:') && window.nativeBridge?.getPlatform() === 'ios' ? 'StarLine' : 'StarPRNT'

    async function ready(emulation: string): Promise<OnPort> {
      if (!held || !['StarPRNT', ownLanguage(held.portName)].includes(emulation)) throw 'Not connected'
      const fault = await reach(held)
      if (fault === 'no-paper' && said !== fault) tell('printerPaperEmpty')
      if (said === 'no-paper' && said !== fault) tell('printerPaperReady')
      said = fault
      return held
    }

    return {
      discover: found,
      async connect(portName, emulation) {
        await reach({ portName })
        held = emulation === ownLanguage(portName) ? { portName } : undefined
        if (held) tell('printerOnline')
        reader.hear((text) => tell('barcodeDataReceive', text))
        tell('barcodeReaderConnect')
      },
      disconnect() {
        held = undefined
      },
      printRawText: async (_port, emulation, { text, cutReceipt, openCashDrawer }) =>
        put(
          await ready(emulation),
          text + (cutReceipt === 'true' ? cut : '') + (openCashDrawer === 'true' ? kick : ''),
        ),
      openCashDrawer: async (_port, emulation) => put(held ? await ready(emulation) : ports[1]!, kick),
    }
  },
}
