import { t } from '../../lib/page/texts.ts'
import { Silence } from '../../lib/wait.ts'
import { pos } from '../../pos.ts'
import { reason } from '../log.ts'
import { type Health, type Job, type Outcome, type Printer, printEach } from '../printer.ts'
import type { StarPrinterStatus } from './plugin.ts'
import { VelaStarprnt } from './printer.ts'
import { starHealth } from './status.ts'

/** What the connected printer last said; nothing while none is connected. `silent`: it left the last question unanswered. */
export const last: { status?: StarPrinterStatus | undefined; silent?: boolean } = {}

const noAnswer: Health = { ready: false, text: ['Star 打印機沒有回應', 'The Star printer does not answer'] }

function health(): Health | null {
  if (!last.status) return null
  return last.silent ? noAnswer : starHealth(last.status)
}

/** Out of paper, open, gone: the printer knows it better than the error of one job. */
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
