import { t } from '../../lib/texts.ts'
import { reason } from '../log.ts'
import type { Outcome, Printer } from '../printer.ts'
import { within } from '../wait.ts'
import type { StarPrinterStatus } from './plugin.ts'
import { VelaStarprnt } from './printer.ts'
import { starHealth } from './status.ts'

/** What the connected printer last said; nothing while none is connected. */
export const last: { status?: StarPrinterStatus | undefined } = {}

/** The Star printer behind the app's plug-in. */
export const starDriver: Printer = {
  health: () => (last.status ? starHealth(last.status) : null),

  print(jobs) {
    const openDrawerLast = jobs.some(({ drawer }) => drawer)
    const list = jobs.map(({ text }) => text)
    return list.some(Boolean) ? VelaStarprnt.printBatchRaw({ list, openDrawerLast }) : openDrawer()
  },
}

const openDrawer = (): Promise<Outcome[]> =>
  within(10_000, VelaStarprnt.openDrawer(), t('打印機沒有回應', 'The printer does not answer')).then(
    () => [null],
    (error) => [reason(error) || t('開櫃失敗', 'The drawer did not open')],
  )
