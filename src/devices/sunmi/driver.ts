import { lastOf } from '../../lib/lists.ts'
import { pos } from '../../pos.ts'
import type { Printer } from '../printer.ts'
import { checkSunmiPrinter, showSunmiHealth, sunmiHealth } from './health.ts'
import { showHint } from './hint.ts'
import { JobList } from './jobs.ts'
import { sunmiEscPosPrint } from './printer.ts'

const jobs = new JobList({ print: sunmiEscPosPrint, hint: showHint })

export const sunmiDriver: Printer = {
  health: sunmiHealth,
  find: checkSunmiPrinter,

  async print(list) {
    const outcomes = await jobs.print(
      list.map(({ text }) => text),
      5000,
    )
    showSunmiHealth(lastOf(outcomes) ?? null)
    pos.onSunmiPrintQueueDone()
    return outcomes
  },
}
