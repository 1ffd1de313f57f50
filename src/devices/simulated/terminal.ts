/*
 * Answers a charge as `paper.faults()` directs: never, refused after 0.6 seconds, or approved,
 * which takes 25 seconds when late.
 */
import type { PaymentTerminal } from '../../terminal/terminal.ts'
import { pause } from '../wait.ts'
import { paper } from './paper.ts'

const never = new Promise<never>(() => {})
let last = Date.now() % 1_000_000

export const simulatedTerminal: PaymentTerminal = {
  async charge(amount, kind) {
    const { terminal } = await paper.faults()
    if (terminal === 'silent') return never
    await pause(terminal === 'late' ? 25_000 : 600)
    if (terminal === 'refuses') return { approved: false, said: { STATUS: 'R' }, reason: '餘額不足 Insufficient funds' }
    const [date, time] = new Date().toISOString().slice(0, 19).replace(/[-:]/g, '').split('T')
    const how = kind === 'macaupass' ? 'CARDTYPE' : 'PAY_MODE'
    // The counter starts at the clock's last six digits and goes up before use, so 42 gives
    // 000043. Seven digits aren't cut.
    const INVOICENO = String(++last).padStart(6, '0')
    const said = { STATUS: 'A', TXNDATE: date!, TXNTIME: time!, INVOICENO, TOTALAMT: amount, [how]: kind }
    return { approved: true, said }
  },
}
