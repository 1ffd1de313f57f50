import { t } from '../../lib/page/texts.ts'
import { session } from '../../lib/store/store.ts'
import { within } from '../../lib/wait.ts'
import { appPlugin, type BluetoothPlugin } from '../bridge.ts'
import { reason } from '../log.ts'
import { type Health, type Job, noPrinter, type Outcome, type Printer, printEach } from '../printer.ts'

/** Tells the plug-in to do something, which it may never answer. */
export const tell = (method: keyof BluetoothPlugin, argument?: string): Promise<unknown> =>
  new Promise((ok, failed) => {
    const plugin = appPlugin('BTPrinter')
    if (plugin) plugin[method](ok, failed, argument!)
    else failed(t(...noPrinter))
  })

/** The same, but fails if no answer comes in time. */
export const ask = (...what: Parameters<typeof tell>): Promise<unknown> =>
  within(10_000, tell(...what), t('藍芽打印機沒有回應', 'The Bluetooth printer does not answer'))

/** What became of the last job. */
let last: Outcome | undefined

async function print({ text }: Job): Promise<Outcome> {
  // A printer that knows neither command prints all the same.
  tell('setEncoding', 'GBK').catch(() => {})
  tell('printPOSCommand', '0A').catch(() => {})
  last = await ask('printText', text).then(
    () => null,
    // Staff have chosen none here, and the app seems to have none from before.
    (error) => (session.get('btprinter') ? reason(error) || t('打印失敗', 'Print failed') : t(...noPrinter)),
  )
  return last
}

/** A printer that the app reaches by Bluetooth. It tells nothing about itself until it has to print. */
export const bluetoothDriver: Printer = {
  health(): Health | null {
    const name = session.get('btprinter')
    if (!name && last !== null) return null
    if (last) return { ready: false, text: [`藍芽打印機: ${last}`, `Bluetooth printer: ${last}`] }
    return { ready: true, text: [`藍芽打印機 ${name} 已連接`, `The Bluetooth printer ${name} is connected`] }
  },
  print: (jobs) => printEach(jobs, print),
}

/** Notes the printer that was just connected. The trouble with the one before no longer counts. */
export function noteConnected(name: string): void {
  last = undefined
  session.set('btprinter', name)
}
