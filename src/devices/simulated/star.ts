import type { Fault } from '../../../service/paper.ts'
import type { StarPrinterStatus } from '../star/plugin.ts'
import { paper } from './paper.ts'
import type { SimulatedPlugin } from './plugin.ts'
import { reader } from './reader.ts'

const never = new Promise<never>(() => {})
const cut = '\x1bd\x02'
const kick = '\x07'
const testPage = '\x1b\x1da\x01StarPRNT\nTest print\n測試打印\n'

/** How the plug-in puts it. Only the first means that the printer is gone. */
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

/** A printer, which first of all has to be there. */
async function reach({ portName }: OnPort): Promise<Fault | undefined> {
  const { star } = await paper.faults()
  if (star === 'silent') return never
  if (star === 'offline' || !ports.some((port) => port.portName === portName)) throw errors.offline
  return star
}

/** It talks to one at a time. */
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
    async discover() {
      const gone = await reach(ports[0]!).then(
        () => false,
        () => true,
      )
      return { ports: gone ? [] : ports }
    },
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

/** The plug-in that the app had before is still asked to open the drawer. It takes the printer that it knows. */
export const starprnt: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create: () => ({ openCashDrawer: () => put(ports[1]!, kick) }),
}
