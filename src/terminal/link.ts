import { ackFor, cutFrames, isAck, isWhole, parseFrame, type Said } from './frame.ts'

/** What of the browser's serial access the terminal needs. */
export interface SerialPort {
  readonly readable: ReadableStream<Uint8Array> | null
  readonly writable: WritableStream<Uint8Array> | null
  open(options: { baudRate: number }): Promise<void>
  close(): Promise<void>
}
export interface Serial {
  /** The ports that this page may use already. */
  getPorts(): Promise<SerialPort[]>
  /** Lets a person choose one. */
  requestPort(): Promise<SerialPort>
  /** One that the page may use was plugged in. */
  addEventListener?(type: 'connect', listener: () => void): void
}

export type Direction = 'sent' | 'received' | 'acknowledged'

interface Listener {
  /** A frame has come that wasn't there before. What has to outlive the page is stored when this returns. */
  hear(said: Said): void
  log(direction: Direction, frame: string): void
}

/** Frames that were dealt with. The terminal sends one again when it missed the acknowledgement. */
const heard = new Set<string>()

/** An open line to the terminal. */
export class Link {
  private readonly port: SerialPort
  private reader: ReadableStreamDefaultReader<Uint8Array>
  private writer: WritableStreamDefaultWriter<Uint8Array>
  private readonly listener: Listener
  private closing = false
  /** Settles when the line is gone and its port free again: with why, unless it was closed on purpose. */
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
    try {
      await writer.write(new TextEncoder().encode(frame))
    } catch (error) {
      if (writer === this.writer) this.renewWriter()
      throw error
    }
    this.listener.log(direction, frame)
  }

  /** A stream that failed takes nothing any more. The port has a fresh one, unless its cable is gone. */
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
      // After a disturbance on the line the port has a fresh stream; without a cable it has none.
      const fresh = !this.closing && this.port.readable !== readable ? this.port.readable : null
      if (fresh) this.reader = fresh.getReader()
      readable = fresh
    }
    this.writer.releaseLock()
    // A port whose cable is gone may refuse to be closed. It's free all the same.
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
    if (!isWhole(frame)) console.warn('The check values of a frame are wrong', frame)
    if (!heard.has(frame)) {
      heard.add(frame)
      this.listener.hear(parseFrame(frame))
    }
    const ack = ackFor(frame)
    if (ack) await this.send(ack, 'acknowledged')
  }
}
