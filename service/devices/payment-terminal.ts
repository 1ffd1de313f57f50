import type { ServerResponse } from 'node:http'
import { either } from '../../src/devices/simulated/plugin.ts'
import { pause } from '../../src/lib/wait.ts'
import { buildFrame, cutFrames, isAck, isWhole, parseFrame, type Said } from '../../src/terminal/frame.ts'
import type { Display, TerminalFault } from './paper.ts'

/** What a customer holds to the terminal, or a return code that it refuses with. */
type Held = 'card' | 'wallet' | 'coupon' | (string & {})

/** The terminal's link to people, who read its texts, and to tests, which set its faults. */
export interface Counter {
  readonly faults: { terminal?: TerminalFault | '' }
  show(display: Display): void
}

interface Sale {
  amount: number
  byWallet: boolean
  voided?: true
}

const money = (cents: number) => (cents / 100).toFixed(2)

/** A payment terminal on a serial line, with the balance of one card and one wallet. It knows nothing of the shop. */
export class PaymentTerminal {
  #card = 50_000
  #wallet = 100_000
  #loggedOn = false
  #line: ServerResponse | undefined
  #received = ''
  #sales = new Map<string, Sale>()
  #invoice = 100
  /** An answer may carry the number of its command or one of its own: pages must cope with both. */
  readonly #repeats = either(true, false)
  #answers = 0
  #waiting: ((held: Held) => void) | undefined
  #before = ''
  readonly #counter: Counter

  constructor(counter: Counter) {
    this.#counter = counter
  }

  get fault(): TerminalFault | undefined {
    return this.#counter.faults.terminal || undefined
  }

  /** Opens the port: from now on, the page gets what the terminal sends. */
  open(line: ServerResponse): void {
    if (this.#line || this.fault === 'taken' || this.fault === 'unplugged') {
      line.statusCode = 409
      line.end()
      return
    }
    this.#line = line
    line.on('close', () => {
      if (this.#line === line) this.#line = undefined
    })
    // Firefox holds an answer back until something of it has come.
    line.write('\n')
  }

  /** Its cable is pulled, or it is switched off over night: the page gets nothing any more. */
  unplug(): void {
    this.#line?.destroy()
    this.#line = undefined
    this.#waiting?.('8102')
  }

  /** Answers whether the bytes arrived. */
  write(text: string): boolean {
    if (!this.#line || this.fault === 'deaf') return false
    const { frames, rest } = cutFrames(this.#received + text)
    this.#received = rest
    for (const frame of frames) if (!isAck(frame)) this.#obey(frame)
    return true
  }

  /** A person holds something to the terminal, or presses its red button. */
  hold(held: Held): void {
    this.#waiting?.(held)
  }

  #show(text: string, waits = false): void {
    this.#counter.show({ text, waits })
  }

  async #obey(frame: string): Promise<void> {
    const request = parseFrame(frame)
    const answer = isWhole(frame) ? await this.#work(request) : '001'
    const items = typeof answer === 'string' ? ['STATUS=R', `RETCODE=${answer}`] : ['STATUS=A', ...pairs(answer)]
    this.#show(typeof answer === 'string' ? `拒絕 Refused ${answer}` : '完成 Done')
    if (this.fault === 'late') await pause(request.CMD === 'GETTOTAL' ? 75_000 : 25_000)
    const number = this.#repeats ? request.TXNNO : String(++this.#answers)
    const said = buildFrame([...items, 'SHOP=雨前茶莊'], number ?? '0')
    if (this.fault !== 'silent') this.#say(said)
    this.#before = said
  }

  /** Cuts an answer in two inside a character, as the page must cope with that. */
  #say(frame: string): void {
    const noise = this.fault === 'noise' ? `\r\n??${this.#before}` : ''
    const bytes = Buffer.from(noise + (this.fault === 'twice' ? frame + frame : frame))
    const middle = bytes.indexOf(Buffer.from('雨')) + 1
    this.#line?.write(bytes.subarray(0, middle))
    setTimeout(() => this.#line?.write(bytes.subarray(middle)), 20)
  }

  /** What a customer holds to the terminal, or the return code 203 after 18 seconds. */
  async #ask(text: string): Promise<Held> {
    if (this.#waiting) return '301'
    this.#show(text, true)
    const held = await new Promise<Held>((done) => {
      this.#waiting = done
      setTimeout(done, 18_000, '203')
    })
    this.#waiting = undefined
    return held
  }

  /** Answers with what it did, or with the code of why not. */
  async #work(request: Said): Promise<Said | string> {
    const { CMD = '', AMT = '', PAYTYPE } = request
    if (CMD === 'LOGON') {
      this.#loggedOn = true
      return { MERCHANTID: 'M00000000000042', TERMINALID: 'T0000001' }
    }
    if (!this.#loggedOn) return '305'
    if (CMD === 'LOGOFF') {
      this.#loggedOn = false
      return {}
    }
    const [TXNDATE = '', TXNTIME = ''] = new Date().toLocaleString('sv').replace(/[-:]/g, '').split(' ')
    const done = { TXNDATE, TXNTIME, INVOICENO: String(this.#invoice + 1).padStart(6, '0') }
    if (CMD === 'BALANCE') {
      const held = await this.#ask('請拍卡 Tap the card')
      return held === 'card' ? { ...card, PURSETYPE1: 'MOP', BALANCE1: money(this.#card) } : refusal(held)
    }
    if (CMD === 'GETSUM' || CMD === 'GETTOTAL') {
      const totals = { ...this.#totals(), TERMINALID: 'T0000001', MERCHANTID: 'M00000000000042', BATCHNO: '000007' }
      if (CMD === 'GETTOTAL') this.#sales.clear()
      return { ...totals, TXNDATE, TXNTIME }
    }
    if (CMD === 'VOID') {
      const sale = this.#sales.get(request.INVOICENO ?? '')
      const amount = Math.round(Number(AMT) * 100)
      if (!sale?.byWallet || sale.voided || sale.amount !== amount || request.TERMINALID !== 'T0000001') return '521'
      sale.voided = true
      this.#wallet += amount
      return { ...done, INVOICENO: request.INVOICENO!, TOTALAMT: money(amount) }
    }
    if (CMD !== 'SALE' && CMD !== 'RELOAD') return '101'
    const amount = CMD === 'SALE' ? Number(AMT) : Math.round(Number(AMT) * 100)
    if (!Number.isInteger(amount) || amount <= 0) return '101'
    const held = await this.#ask(
      `${PAYTYPE ? '請出示付款碼 Show the code' : '請拍卡 Tap the card'} ${CMD === 'RELOAD' ? '+' : ''}MOP ${money(amount)}`,
    )
    const wanted = PAYTYPE ? ['wallet', ...(CMD === 'SALE' ? ['coupon'] : [])] : ['card']
    if (!wanted.includes(held)) return refusal(held)
    return this.#move(CMD === 'SALE' ? -amount : amount, held, done)
  }

  #move(by: number, held: Held, done: { INVOICENO: string } & Said): Said | string {
    const before = held === 'card' ? this.#card : this.#wallet
    if (held !== 'coupon' && before + by < 0) return '201'
    this.#invoice++
    if (by < 0) this.#sales.set(done.INVOICENO, { amount: -by, byWallet: held === 'wallet' })
    const TOTALAMT = money(Math.abs(by))
    // For a coupon, the terminal may send only the amount. The service adds its code and name.
    if (held === 'coupon')
      return { ...(this.#invoice % 2 ? {} : { ...done, COUPONSNAME: '' }), COUPONSSUMAMT: TOTALAMT }
    if (held === 'wallet') {
      this.#wallet += by
      return { ...done, PAY_MODE: 'mpay', PAY_ACCOUNT: '6600****', PAY_PURSETYPE: 'MOP', TOTALAMT }
    }
    this.#card += by
    return { ...done, ...card, ORIGBALANCE: money(before), TOTALAMT, BALANCE: money(this.#card) }
  }

  #totals(): Said {
    const sum = (name: string, amount: string, counts: (sale: Sale) => unknown): Said => {
      const sales = [...this.#sales.values()].filter(counts)
      const total = sales.reduce((all, sale) => all + sale.amount, 0)
      return { [name]: String(sales.length).padStart(4, '0'), [amount]: money(total) }
    }
    return {
      ...sum('MSNUM', 'MSAMT', ({ byWallet }) => !byWallet),
      ...sum('BCS_NUM', 'BCS_AMT', ({ byWallet }) => byWallet),
      ...sum('BCV_NUM', 'BCV_AMT', ({ voided }) => voided),
    }
  }
}

const card: Said = { PAN: '8012345678', CARDTYPE: '85' }
const pairs = (said: Said) => Object.entries(said).map(([name, value]) => `${name}=${value}`)
/** Tests may hold a return code to the terminal to make it refuse. 500 stands for the wrong kind of card. */
const refusal = (held: Held): string => (/^\d+$/.test(held) ? held : '500')
