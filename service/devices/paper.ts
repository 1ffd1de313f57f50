import { type CodePage, encode } from '../../src/devices/code-page.ts'
import { pause } from '../../src/lib/wait.ts'

/** The simulated devices that put something out, and the mails that the shop sends. */
export type Device = 'usb' | 'label' | 'network' | 'star' | 'sunmi' | 'bluetooth' | 'display' | 'mail'

/**
 * How a device is told to fail: it is unreachable, has no paper, is in use by another till, takes five seconds, never
 * answers, or fails at the third thing that it's sent from now on. `manager` is the print manager's link to the page.
 */
export type Fault = 'offline' | 'no-paper' | 'busy' | 'slow' | 'silent' | 'third'
/**
 * What is wrong with the payment terminal. `late` answers after the sales screen has stopped waiting, `noise` sends stray
 * characters and an older answer first, `deaf` gets nothing that is sent, `taken` means that another program uses the port, and
 * `unchosen` that staff have yet to choose it.
 */
export type TerminalFault =
  'silent' | 'late' | 'twice' | 'noise' | 'deaf' | 'taken' | 'no-serial' | 'unchosen' | 'unplugged'

export type Faults = Partial<Record<Device, Fault>> & {
  manager?: 'closed' | 'blocked' | 'waiting'
  terminal?: TerminalFault | ''
  /** No command reaches the shop until this is set back. */
  service?: 'cut-off' | ''
}

/** What the payment terminal shows to people. */
export interface Display {
  text: string
  /** Whether it waits for a card or a code. */
  waits: boolean
}

export interface Sheet {
  device: Device
  /** As the device got it, commands and all. */
  text: string
  time: number
}

export interface News {
  version: number
  sheets: Sheet[]
  faults: Faults
  /** What the payment terminal shows. */
  terminal: Display
}

const never = new Promise<never>(() => {})

/** A printer without paper can still open the drawer. */
const isKick = (text: string) => text.replace('\x1b@', '') === '\x07'

const through = (page: CodePage, text: string) =>
  new TextDecoder(page === 936 ? 'gbk' : 'big5').decode(encode(text, page))

/** What came out of the simulated devices. */
export class Paper {
  #sheets: Sheet[] = []
  #faults: Faults = {}
  #sent: Partial<Record<Device, number>> = {}
  #terminal: Display = { text: '', waits: false }
  #version = 1
  #readers: (() => void)[] = []

  #changed(): void {
    this.#version++
    for (const read of this.#readers.splice(0)) read()
  }

  /** Why a device can't print, if it can't. */
  async ask(device: Device): Promise<Fault | null> {
    const fault = this.#faults[device]
    if (fault === 'silent') return never
    return fault === 'offline' || fault === 'no-paper' || fault === 'busy' ? fault : null
  }

  /** Gives back what went wrong, if anything. Characters that the code page lacks are lost. */
  async print(device: Device, text: string, codePage?: CodePage): Promise<Fault | null> {
    const trouble = await this.ask(device)
    if (trouble && !(trouble === 'no-paper' && isKick(text))) return trouble
    const fault = this.#faults[device]
    this.#sent[device] = (this.#sent[device] ?? 0) + 1
    if (fault === 'third' && this.#sent[device] === 3) return fault
    if (fault === 'slow') await pause(5000)
    this.#sheets.push({ device, text: codePage ? through(codePage, text) : text, time: Date.now() })
    this.#changed()
    return null
  }

  get faults(): Faults {
    return this.#faults
  }

  fail(faults: Faults): void {
    Object.assign(this.#faults, faults)
    this.#sent = {}
    this.#changed()
  }

  show(terminal: Display): void {
    this.#terminal = terminal
    this.#changed()
  }

  reset(): void {
    this.#sheets = []
    this.#faults = {}
    this.#terminal = { text: '', waits: false }
    this.#changed()
  }

  /** Everything, as soon as there is something newer than `version`. */
  async since(version: number): Promise<News> {
    if (version === this.#version) await new Promise<void>((done) => this.#readers.push(done))
    return { version: this.#version, sheets: this.#sheets, faults: this.#faults, terminal: this.#terminal }
  }
}
