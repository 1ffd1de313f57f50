import { t } from '../../lib/page/texts.ts'
import { session } from '../../lib/store/store.ts'
import { within } from '../../lib/wait.ts'
import { pos } from '../../pos.ts'
import { appPlugin, type BluetoothPlugin } from '../bridge.ts'
import { reason } from '../log.ts'
import { type Health, type Job, noPrinter, type Outcome, type Printer, printEach } from '../printer.ts'

/** Calls the plug-in, which may never answer. */
export const tell = (method: keyof BluetoothPlugin, argument?: string): Promise<unknown> =>
  new Promise((ok, failed) => {
    const plugin = appPlugin('BTPrinter')
    if (plugin) plugin[method](ok, failed, argument!)
    else failed(t(...noPrinter))
  })

/** Calls the plug-in, and fails if no answer comes in time. */
export const ask = (...what: Parameters<typeof tell>): Promise<unknown> =>
  within(10_000, tell(...what), t('藍芽打印機沒有回應', 'The Bluetooth printer does not answer'))

/** How the last job ended; undefined before any job. */
let last: Outcome | undefined

async function print({ text }: Job): Promise<Outcome> {
  // Some printers know neither command, but still print.
  tell('setEncoding', 'GBK').catch(() => {})
  tell('printPOSCommand', '0A').catch(() => {})
  last = await ask('printText', text).then(
    () => null,
    // Staff chose no printer, so the plug-in tried the last one that it knew. Now they have to choose one.
    (error) => (session.get('btprinter') ? reason(error) || t('打印失敗', 'Print failed') : t(...noPrinter)),
  )
  pos.show_printers()
  return last
}

/** A printer that the app reaches by Bluetooth. Its state is unknown until it has to print. */
export const bluetoothDriver: Printer = {
  health(): Health | null {
    const name = session.get('btprinter')
    if (!name && last !== null) return null
    if (last) return { ready: false, text: [`藍芽打印機: ${last}`, `Bluetooth printer: ${last}`] }
    return { ready: true, text: [`藍芽打印機 ${name} 已連接`, `The Bluetooth printer ${name} is connected`] }
  },
  print: (jobs) => printEach(jobs, print),
}

/** Stores the newly connected printer. An earlier failure says nothing about it. */
export function noteConnected(name: string): void {
  last = undefined
  session.set('btprinter', name)
}
