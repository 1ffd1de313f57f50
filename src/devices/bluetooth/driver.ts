import { t } from '../../lib/page/texts.ts'
import { session } from '../../lib/store/store.ts'
import { within } from '../../lib/wait.ts'
import { appPlugin, type BluetoothPlugin } from '../bridge.ts'
import { reason } from '../log.ts'
import { type Health, type Job, type Outcome, type Printer, printEach } from '../printer.ts'

const patience = 10_000

/** Calls the plug-in, which has to answer in time. */
export function ask(method: keyof BluetoothPlugin, argument?: string): Promise<unknown> {
  const plugin = appPlugin('BTPrinter')
  if (!plugin)
    return Promise.reject(new Error(t('此設備不支援藍芽打印機', 'This device does not support Bluetooth printers')))
  const answer = new Promise((ok, failed) => plugin[method](ok, failed, argument!))
  return within(patience, answer, t('藍芽打印機沒有回應', 'The Bluetooth printer does not answer'))
}

/** The plug-in's answer or error as a text: some apps give a plain text, others a record. */
export const said = (error: unknown): string => (typeof error === 'string' ? error : reason(error))

/** Why the last job didn't print. */
let trouble = ''

async function print({ text }: Job): Promise<Outcome> {
  try {
    await ask('setEncoding', 'GBK')
    await ask('printPOSCommand', '0A')
    await ask('printText', text)
    trouble = ''
  } catch (error) {
    trouble = said(error) || t('打印失敗', 'Print failed')
  }
  return trouble || null
}

/** A printer that the app reaches by Bluetooth. It tells nothing about itself until it has to print. */
export const bluetoothDriver: Printer = {
  health(): Health | null {
    const name = session.get('btprinter')
    if (!name) return null
    if (trouble) return { ready: false, text: [`藍芽打印機: ${trouble}`, `Bluetooth printer: ${trouble}`] }
    return { ready: true, text: [`藍芽打印機 ${name} 已連接`, `The Bluetooth printer ${name} is connected`] }
  },
  print: (jobs) => printEach(jobs, print),
}

/** Notes the printer that was just connected. The trouble with the one before no longer counts. */
export function noteConnected(name: string): void {
  trouble = ''
  session.set('btprinter', name)
}
