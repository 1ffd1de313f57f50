/*
 * Wraps the Star driver so that a bar among the notices follows each batch. `queued` announces the
 * papers, and `print` hands the jobs over one by one, with a message before and after each paper.
 * Both go through `setPrintStatus`, which keeps one bar and one timer for the whole page.
 */
import { type Job, type Printer, printEach } from '../../devices/printer.ts'
import { starDriver } from '../../devices/star/driver.ts'
import { lastOf } from '../../lib/lists.ts'
import { append, html } from '../../lib/page/html.ts'
import { setText, show } from '../../lib/page/page.ts'
import { t } from '../../lib/page/texts.ts'
import { notices } from '../../lib/page/toast.ts'

/** How long the bar stays once there is nothing more to say. */
const stays = { done: 1200, error: 2500 }
type State = 'queue' | 'start' | 'printing' | keyof typeof stays

/**
 * The timer that will remove the bar, if one was set.
 */
let leaving: ReturnType<typeof setTimeout> | undefined

/** Says below all other notices how far the receipts are. */
export function setPrintStatus(state: State, text: string): void {
  // Without this, the timer of a finished batch would take the bar away during the next one.
  clearTimeout(leaving)
  if (!document.getElementById('printStatusBar')) {
    const inside = html`<i id="printStatusSpin"></i><span id="printStatusText"></span>`
    append(notices(), html`<div class="toast" id="printStatusBar" role="status">${inside}</div>`)
  }
  setText('#printStatusText', text)
  const isOver = state === 'done' || state === 'error'
  show('#printStatusSpin', !isOver)
  if (isOver) leaving = setTimeout(() => document.getElementById('printStatusBar')?.remove(), stays[state])
}

/**
 * Jobs without text, such as one that only opens the drawer, are not counted as papers.
 */
const papers = (jobs: readonly Job[]) => jobs.filter(({ text }) => text).length

/** The Star printer, with a message about each paper. */
export const printerWithStatus: Printer = {
  health: starDriver.health,
  queued(jobs) {
    const all = papers(jobs)
    if (all) setPrintStatus('queue', t(`佇列中… 本批 ${all} 張`, `Waiting to print: ${all}`))
  },
  async print(jobs) {
    const all = papers(jobs)
    // With no paper to tell of, the bar is left alone.
    if (!all) return starDriver.print(jobs)
    let printed = 0
    setPrintStatus('start', t(`開始列印（共 ${all} 張）`, `Printing ${all}`))
    const outcomes = await printEach(jobs, async (job) => {
      // `at` is fixed before `printed` goes up, so with one paper done both messages say 2.
      const [at, of] = [printed + 1, all]
      if (job.text) setPrintStatus('printing', t(`正在列印第 ${at}/${of} 張…`, `Printing ${at} of ${of}…`))
      const [outcome = null] = await starDriver.print([job])
      if (outcome || !job.text) return outcome
      printed++
      setPrintStatus('printing', t(`第 ${at}/${of} 張完成…`, `${at} of ${of} printed…`))
      return null
    })
    // The last outcome alone decides how the batch ends on the bar.
    const trouble = lastOf(outcomes)
    if (trouble) setPrintStatus('error', t(`列印中斷：${trouble}`, `Printing stopped: ${trouble}`))
    else setPrintStatus('done', t(`所有 ${printed} 張列印完成`, `${printed} printed`))
    return outcomes
  },
}
