import { isPayment } from './answers.ts'
import { ackFor, cutFrames, isAck, isWhole, parseFrame, type Said } from './frame.ts'

/** The parts of the browser's serial interface that are used here. */
export interface SerialPort {
  readonly readable: ReadableStream<Uint8Array> | null
  readonly writable: WritableStream<Uint8Array> | null
  open(options: { baudRate: number }): Promise<void>
  close(): Promise<void>
}
export interface Serial {
  /** The ports that staff have allowed before. */
  getPorts(): Promise<SerialPort[]>
  /** Lets staff choose a port. */
  requestPort(): Promise<SerialPort>
  /** An allowed port was plugged in. */
  addEventListener?(type: 'connect', listener: () => void): void
}

export type Direction = 'sent' | 'received' | 'acknowledged'

interface Listener {
  /** Called with each new frame. When it returns, everything important has to be stored. */
  hear(said: Said): void
  log(direction: Direction, frame: string): void
}

/** The frames that were handled. If the terminal misses a confirmation, it sends the same frame again. */
const heard = new Set<string>()

/** Whether the terminal has given two different answers the same number. Then the next refusal may have the text of the last one. */
let numbersRepeat = false

/** Before a command, forgets what such a terminal has said, except for payments: these must never count twice. */
function forgetAnswers(): void {
  if (!numbersRepeat) return
  for (const frame of heard) {
    const said = parseFrame(frame)
    if (said.STATUS === 'R' || !isPayment(said)) heard.delete(frame)
  }
}

export class Link {
  private readonly port: SerialPort
  private reader: ReadableStreamDefaultReader<Uint8Array>
  private writer: WritableStreamDefaultWriter<Uint8Array>
  private readonly listener: Listener
  private closing = false
  /** Ends when the connection is closed and its port is free; with the error, unless it was closed on purpose. */
  readonly ended: Promise<Error | undefined>

  private constructor(port: SerialPort, listener: Listener) {
    this.port = port
    this.listener = listener
    this.writer = port.writable!.getWriter()
    this.reader = port.readable!.getReader()
    this.ended = this.listen()
  }

  static async open(port: SerialPort, listener: Listener): Promise<Link> {
    await port.open({ baudRate: 115200 })
    return new Link(port, listener)
  }

  async send(frame: string, direction: Direction = 'sent'): Promise<void> {
    const { writer } = this
    if (direction === 'sent') forgetAnswers()
    try {
      await writer.write(new TextEncoder().encode(frame))
    } catch (error) {
      if (writer === this.writer) this.renewWriter()
      throw error
    }
    this.listener.log(direction, frame)
  }

  /** Gets a new stream after an error. If the cable was pulled out, there is none. */
  private renewWriter(): void {
    const { writable } = this.port
    if (!writable || writable.locked) return
    this.writer.releaseLock()
    this.writer = writable.getWriter()
  }

  async close(): Promise<void> {
    this.closing = true
    await this.reader.cancel().catch(() => {})
    await this.ended
  }

  private async listen(): Promise<Error | undefined> {
    let broken: Error | undefined
    for (let readable = this.port.readable; readable; ) {
      try {
        await this.read()
        broken = new Error('The line was closed')
      } catch (error) {
        broken = error as Error
      }
      this.reader.releaseLock()
      // After an error on the line, the port has a new stream. If the cable was pulled out, it has none.
      const fresh = !this.closing && this.port.readable !== readable ? this.port.readable : null
      if (fresh) this.reader = fresh.getReader()
      readable = fresh
    }
    this.writer.releaseLock()
    // Without its cable, the port may refuse to close. It is free all the same.
    await this.port.close().catch(() => {})
    return this.closing ? undefined : broken
  }

  private async read(): Promise<void> {
    const decoder = new TextDecoder()
    let text = ''
    for (;;) {
      const { value, done } = await this.reader.read()
      if (done) return
      const { frames, rest } = cutFrames(text + decoder.decode(value, { stream: true }))
      text = rest
      for (const frame of frames) await this.take(frame)
    }
  }

  private async take(frame: string): Promise<void> {
    this.listener.log('received', frame)
    if (isAck(frame)) return
    const ack = ackFor(frame)
    if (!isWhole(frame)) console.warn('The check values of a frame are wrong', frame)
    else if (ack && !heard.has(frame)) numbersRepeat ||= [...heard].some((other) => ackFor(other) === ack)
    // A frame without a number is never sent again: the same text is another answer.
    if (!ack || !heard.has(frame)) this.listener.hear(parseFrame(frame))
    heard.add(frame)
    // If this gets lost, the terminal sends the frame again. Go on: the next frame may be a payment.
    if (ack) await this.send(ack, 'acknowledged').catch(() => {})
  }
}
