import { t } from '../../lib/texts.ts'
import { reason } from '../log.ts'
import { inTurn, type Job, type Outcome, type Printer } from '../printer.ts'
import { within } from '../wait.ts'
import type { StarPrinterStatus } from './plugin.ts'
import { VelaStarprnt } from './printer.ts'
import { starHealth } from './status.ts'

/** What the connected printer last said; nothing while none is connected. */
export const last: { status?: StarPrinterStatus | undefined } = {}

async function print({ text, drawer }: Job): Promise<Outcome> {
  try {
    if (text) await VelaStarprnt.printOnce({ rawText: text, openDrawer: !!drawer })
    else await within(10_000, VelaStarprnt.openDrawer(), t('打印機沒有回應', 'The printer does not answer'))
    return null
  } catch (error) {
    return reason(error) || t('打印失敗', 'Print failed')
  }
}

/** The Star printer behind the app's plug-in. */
export const starDriver: Printer = {
  health: () => (last.status ? starHealth(last.status) : null),
  print: (jobs) => inTurn(jobs, print),
}
