import { t } from '../../lib/page/texts.ts'
import { pause } from '../../lib/wait.ts'
import type { Outcome } from '../printer.ts'

interface JobDriver {
  /** Prints a receipt, and calls `handOver` as the printer gets it: whether it came out is known a moment later. */
  print(receipt: string, handOver: () => void): Promise<Outcome>
  hint(text: string): void
}

/** Prints receipts one after another, with time to tear each one off before the next. */
export class JobList {
  private readonly driver: JobDriver
  /** When the printer got the last receipt that came out, by `performance.now()`: the time of day can be set back. */
  private lastSent = -Infinity

  constructor(driver: JobDriver) {
    this.driver = driver
  }

  async print(receipts: readonly string[], delay: number): Promise<Outcome[]> {
    const outcomes: Outcome[] = []
    for (const [at, receipt] of receipts.entries()) {
      await this.tearOff(delay, at)
      const [k, n] = [at + 1, receipts.length]
      this.driver.hint(t(`正在列印第 ${k} 張 / 共 ${n} 張…`, `Printing receipt ${k} of ${n}…`))
      let sent = this.lastSent
      const outcome = await this.driver.print(receipt, () => {
        sent = performance.now()
      })
      if (outcome === null) this.lastSent = sent
      outcomes.push(outcome)
    }
    const failed = outcomes.flatMap((outcome, at) => (outcome === null ? [] : at + 1)).join(', ')
    this.driver.hint(
      failed
        ? t(`❌ 第 ${failed} 張收據未能列印`, `❌ Receipt ${failed} did not print`)
        : t('✅ 所有收據已列印完成', '✅ All receipts are printed'),
    )
    return outcomes
  }

  /** Gives staff time to tear off the last receipt, even if it was another sale's. */
  private async tearOff(delay: number, done: number): Promise<void> {
    const printed = done ? t(`第 ${done} 張已列印`, `Receipt ${done} is done`) : t('請撕紙', 'Tear off the paper')
    const wait = () => this.lastSent + delay - performance.now()
    for (let left = wait(); left > 0; left = wait()) {
      const seconds = Math.ceil(left / 1000)
      const next = t(`，約 ${seconds} 秒後自動列印下一張…`, `. The next one follows in ${seconds} s…`)
      this.driver.hint(printed + next)
      await pause(Math.min(left, 1000))
    }
  }
}
