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

/** The printer, which first of all has to be there. */
async function reach(): Promise<Fault | undefined> {
  const { star } = await paper.faults()
  if (star === 'silent') return never
  if (star === 'offline') throw errors.offline
  return star
}

async function put(text: string): Promise<object> {
  await reach()
  const fault = await paper.print('star', text)
  if (fault) throw errors[fault]
  return { success: true }
}

export const StarprntPlugin: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create: (emit) => ({
    async discover() {
      const gone = await reach().then(
        () => false,
        () => true,
      )
      const ports = [
        { portName: 'TCP:192.168.1.50', modelName: 'TSP143IV' },
        { portName: 'BT:mPOP', modelName: 'mPOP' },
      ]
      return { ports: gone ? [] : ports }
    },
    printTest: ({ text = testPage, openDrawer }) => put(text + cut + (openDrawer ? kick : '')),
    printRawStarprnt: ({ text }) => put(text),
    openDrawer: () => put(kick),
    async getStatus(): Promise<StarPrinterStatus> {
      const paperEmpty = (await reach()) === 'no-paper'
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
    showCustomerText: ({ line1, line2 }) => paper.print('display', `${line1}\n${line2}\n`),
    startBarcodeListener() {
      reader.hear((text) => emit('barcodeData', { text }))
      emit('barcodeStatus', { connected: true })
      return { listening: true }
    },
    forceClose: () => ({ closed: true }),
    requestLanPermission: () => ({ granted: true }),
  }),
}

/** The plug-in that the app had before is still asked to open the drawer. */
export const starprnt: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create: () => ({ openCashDrawer: () => put(kick) }),
}
