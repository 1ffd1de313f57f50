import { Paper } from './devices/paper.ts'
import { PaymentTerminal } from './devices/payment-terminal.ts'
import type { Fields } from './form.ts'
import type { Shop } from './shop.ts'

/** How the next answer to a command is to be, for tests and for trying things out. */
export interface Planned {
  todo: string
  /** Only a request with these fields, where several are on their way at once. */
  only?: Record<string, string>
  status?: number
  reply?: Record<string, unknown>
  /** Milliseconds. */
  delay?: number
  /** The answer waits until it is let go. Unless it is planned here, the shop has done the work by then. */
  held?: true
  /** The shop does the work, and the answer never arrives. */
  lost?: true
  /** The answer's text as it stands. */
  raw?: string
}

/** What tests, and people who try the shop, can see of it and change. */
export class StandIn {
  requests: Fields[] = []
  #planned: (Planned & { letGo?: Promise<void> })[] = []
  #held: (() => void)[] = []
  readonly paper = new Paper()
  terminal = new PaymentTerminal(this.paper)
  readonly #shop: Shop

  constructor(shop: Shop) {
    this.#shop = shop
    shop.mail = (text) => void this.paper.print('mail', text)
  }

  /** Takes the plan for the answer to a request, if there is one. */
  planFor(fields: Fields) {
    const isFor = ({ todo, only = {} }: Planned) =>
      Object.entries({ todo, ...only }).every(([name, value]) => fields[name] === value)
    const at = this.#planned.findIndex(isFor)
    return at < 0 ? undefined : this.#planned.splice(at, 1)[0]
  }

  /** Tells the number under which a held answer is let go. */
  #plan(planned: Planned): number {
    const letGo = planned.held && new Promise<void>((done) => this.#held.push(done))
    this.#planned.push({ ...planned, letGo })
    return this.#held.length - 1
  }

  #reset(): void {
    this.requests = []
    for (const letGo of this.#held.splice(0)) letGo()
    this.#planned = []
    this.paper.reset()
    this.terminal.unplug()
    this.terminal = new PaymentTerminal(this.paper)
    this.#shop.reset()
  }

  readonly handles: Record<string, (body: string) => unknown> = {
    'GET /stand-in/requests': () => this.requests,
    'POST /stand-in/next': (body) => this.#plan(JSON.parse(body)),
    'POST /stand-in/let-go': (body) => this.#held[JSON.parse(body)]!(),
    'POST /stand-in/reset': () => this.#reset(),
    'GET /stand-in/orders': () => this.#shop.kept.orders,
    'POST /stand-in/repeats': (body) => {
      this.#shop.knowsRepeats = JSON.parse(body)
    },
    'POST /stand-in/paper': (body) => {
      const { device, text, codePage } = JSON.parse(body)
      return this.paper.print(device, text, codePage)
    },
    'POST /stand-in/paper/since': (body) => this.paper.since(JSON.parse(body).version),
    'POST /stand-in/interrupt': () => this.#shop.realtime.interrupt(),
    'GET /stand-in/faults': () => this.paper.faults,
    'POST /stand-in/faults': (body) => {
      this.paper.fail(JSON.parse(body))
      if (this.terminal.fault === 'unplugged') this.terminal.unplug()
    },
    'GET /stand-in/terminal/here': () => 'sample terminal',
    'POST /stand-in/terminal/write': (body) => this.terminal.write(body),
    'POST /stand-in/terminal/hold': (body) => this.terminal.hold(JSON.parse(body)),
  }
}
