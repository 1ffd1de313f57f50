import { t } from '../../lib/page/texts.ts'

/** Jobs take turns, and each caller learns of its own: when it is done, or why it isn't. */
export class PrintQueue {
  private turn: Promise<unknown> = Promise.resolve()
  private connection = {}
  private jobs = 0

  /** Something is printed or waits for it. */
  get busy(): boolean {
    return this.jobs > 0
  }

  add(print: () => Promise<unknown>): Promise<unknown> {
    const connection = this.connection
    this.jobs++
    const job = this.turn
      .then(() => {
        if (connection !== this.connection) throw new Error(t('打印機已斷開連接', 'Printer disconnected'))
        return print()
      })
      .finally(() => {
        this.jobs--
      })
    this.turn = job.catch(() => {})
    return job
  }

  /** Nothing that waits now is printed any more. */
  clear(): void {
    this.connection = {}
  }
}
