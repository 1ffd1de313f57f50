import { pos } from '../../pos.ts'
import type { Health, Printer } from '../printer.ts'
import { showHint } from './hint.ts'
import { JobList } from './jobs.ts'
import { sunmiEscPosPrint } from './printer.ts'

const jobs = new JobList({ print: sunmiEscPosPrint, hint: showHint })

/** How the terminal's own printer was at the last print. Null on a device that has none. */
export const last: { health: Health | null } = { health: null }

export const ready: Health = { ready: true, text: ['商米打印機已就緒', 'The Sunmi printer is ready'] }

export const sunmiDriver: Printer = {
  health: () => last.health,

  async print(list) {
    const outcomes = await jobs.print(
      list.map(({ text }) => text),
      5000,
    )
    const failure = outcomes.at(-1)
    last.health = failure ? { ready: false, text: [`商米打印機：${failure}`, `Sunmi printer: ${failure}`] } : ready
    pos.show_printers()
    pos.onSunmiPrintQueueDone()
    return outcomes
  },
}
