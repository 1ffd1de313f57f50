/*
 * Simulates the Star plug-in that is given a port with its calls and answers with promises. Calls
 * that need the printer pass `reach` first, which turns the chosen fault into an endless wait, an
 * error or a go-ahead; jobs then go through `put` to `paper.print`. The count in `printing` is
 * shared, so some questions fail as busy during a job. The older plug-in uses the same ports and
 * commands.
 */
import type { Fault } from '../../../service/devices/paper.ts'
import type { StarPrinterStatus } from '../bridge.ts'
import { paper } from './paper.ts'
import { either, type SimulatedPlugin } from './plugin.ts'
import { reader } from './reader.ts'

/**
 * An async function that returns this keeps its caller waiting for good.
 */
const never = new Promise<never>(() => {})
export const cut = '\x1bd\x02'
export const kick = '\x07'
const testPage = '\x1b\x1da\x01StarPRNT\nTest print\n測試打印\n'

/** The errors of the plug-in. Only the first one means that the printer is gone. */
const errors: Partial<Record<Fault, object>> = {
  offline: { errorMessage: 'Request timed out' },
  'no-paper': { errorMessage: 'Receipt paper empty' },
  busy: either<object>({ errorMessage: 'Printer is in use' }, { message: 'The printer is busy' }),
  third: { message: 'Printer error' },
}

export const ports = [
  { portName: 'TCP:192.168.1.50', modelName: 'TSP143IV' },
  { portName: 'BT:mPOP', modelName: 'mPOP' },
]

interface OnPort {
  portName: string
}

/** Fails unless the simulated printer is there. Gives the fault that was chosen for it on `/paper.html`. */
async function reach({ portName }: OnPort): Promise<Fault | undefined> {
  const { star } = await paper.faults()
  if (star === 'silent') return never
  if (star === 'offline' || star === 'busy') throw errors[star]
  // Nobody knows which error the plug-in has for a printer that was replaced.
  if (!ports.some((port) => port.portName === portName)) throw either(errors.offline, { message: 'No such printer' })
  // Other faults pass: `getStatus` reports 'no-paper' itself, and `put` leaves them to the answer
  // of `paper.print`.
  return star
}

/** Jobs under way: meanwhile the printer answers no question. */
let printing = 0

async function put(port: OnPort, text: string): Promise<object> {
  await reach(port)
  // A count and not a flag, as jobs can overlap: when the first of two ends, 1 is left and the
  // printer is still busy. `finally` lowers it after a failed request too; otherwise the printer
  // would stay busy.
  printing++
  const fault = await paper.print('star', text).finally(() => printing--)
  if (fault) throw errors[fault]
  return { success: true }
}

export const StarprntPlugin: SimulatedPlugin = {
  platforms: ['ios', 'android'],
  create: (emit) => ({
    // An error from `reach`, such as 'offline', gives an object without `ports` and not a
    // rejection. With 'silent' there is no answer at all.
    discover: () =>
      reach(ports[0]!).then(
        () => ({ ports }),
        () => ({}),
      ),
    printTest: ({ text = testPage, openDrawer, ...port }) => put(port, text + cut + (openDrawer ? kick : '')),
    printRawStarprnt: ({ text, ...port }) => put(port, text),
    openDrawer: (port) => put(port, kick),
    async getStatus(port): Promise<StarPrinterStatus> {
      const paperEmpty = (await reach(port)) === 'no-paper'
      // Checked after the wait in `reach`, so a job that began in the meantime counts.
      if (printing) throw errors.busy
      // Without paper, `offline` and `hasError` are true as well, so `offline` alone doesn't mean
      // that the printer is gone.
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
    // This isn't counted in `printing`, and a fault of the display is returned, not thrown.
    async showCustomerText({ line1, line2, ...port }) {
      await reach(port)
      return paper.print('display', `${line1}\n${line2}\n`)
    },
    async startBarcodeListener(port) {
      await reach(port)
      if (printing) throw errors.busy
      // `hear` replaces the handler set before, so starting twice doesn't report a code twice.
      reader.hear((text) => emit('barcodeData', { text }))
      emit('barcodeStatus', { connected: true })
      return { listening: true }
    },
    forceClose: async () => ({ closed: true }),
    requestLanPermission: async () => ({ granted: true }),
  }),
}
