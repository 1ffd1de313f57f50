import { t } from '../../lib/texts.ts'
import { within } from '../wait.ts'

/** How long a printer may take over one text, a slow one with a long receipt included. */
const patience = 30_000

/**
 * Batches take turns. Each caller learns of its own batch: when it is on paper, or why it isn't. What is left of a
 * failed batch is dropped, so that nothing of it comes out before the next customer's receipt.
 */
export class PrintQueue<Job> {
  readonly #print: (job: Job, waiting: number) => Promise<unknown>
  #turn: Promise<unknown> = Promise.resolve()
  #waiting = 0
  #connection = 0

  constructor(print: (job: Job, waiting: number) => Promise<unknown>) {
    this.#print = print
  }

  add(jobs: readonly Job[]): Promise<void> {
    const connection = this.#connection
    this.#waiting += jobs.length
    const batch = this.#turn.then(async () => {
      let left = jobs.length
      try {
        for (const job of jobs) {
          if (connection !== this.#connection) throw new Error(t('打印機已斷開連接', 'Printer disconnected'))
          this.#waiting--
          left--
          await within(patience, this.#print(job, this.#waiting), t('打印機沒有回應', 'The printer does not answer'))
        }
      } finally {
        this.#waiting -= left
      }
    })
    this.#turn = batch.catch(() => {})
    return batch
  }

  /** Nothing that waits now is printed any more. */
  clear(): void {
    this.#connection++
  }
}
