import { t } from '../../lib/page/texts.ts'
import { Silence } from '../../lib/wait.ts'
import { pos } from '../../pos.ts'
import type { StarPrinterStatus } from '../bridge.ts'
import { reason } from '../log.ts'
import { type Health, type Job, type Outcome, type Printer, printEach } from '../printer.ts'
import { VelaStarprnt } from './printer.ts'
import { starHealth } from './status.ts'

/** The connected printer: the last status that it sent, and whether it has stopped answering after that. */
export const connected: { status?: StarPrinterStatus | undefined; silent?: boolean } = {}

const noAnswer: Health = { ready: false, text: ['Star 打印機沒有回應', 'The Star printer does not answer'] }

function health(): Health | null {
  if (!connected.status) return null
  return connected.silent ? noAnswer : starHealth(connected.status)
}

/** Tells why a job failed. The printer's own status says it better than the error: that it has no paper, for example. */
async function explain(error: unknown): Promise<string> {
  if (!(error instanceof Silence)) await pos.poll_star_printer()
  const state = health()
  if (!state) return t('打印機已離線，請重新連接', 'The printer is offline. Please connect it again')
  return state.ready ? reason(error) || t('打印失敗', 'Print failed') : t(...state.text)
}

async function print({ text, drawer }: Job): Promise<Outcome> {
  try {
    if (text) await VelaStarprnt.printOnce({ rawText: text, openDrawer: !!drawer })
    else await VelaStarprnt.openDrawer()
    return null
  } catch (error) {
    return explain(error)
  }
}

/** The Star printer behind the app's plug-in. */
export const starDriver: Printer = { health, print: (jobs) => printEach(jobs, print) }
