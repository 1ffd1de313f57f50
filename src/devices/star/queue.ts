import { t } from '../../lib/page/texts.ts'

/** Prints one job after another. Each caller learns when its own job is done, or why it failed. */
export class PrintQueue {
  private turn: Promise<unknown> = Promise.resolve()
  private connection = {}
  private jobs = 0

  /** A job is printing or waiting. */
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

  clear(): void {
    this.connection = {}
  }
}
