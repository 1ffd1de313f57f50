import type { TerminalFault } from '../../../service/devices/paper.ts'
import type { Serial, SerialPort } from '../../terminal/link.ts'
import { paper } from './paper.ts'

const at = (path: string) => new URL(`stand-in/terminal/${path}`, document.baseURI)
const lost = () => new DOMException('The device has been lost.', 'NetworkError')

/** A serial port to the sample shop's payment terminal, with the network as its cable. */
class SimulatedPort implements SerialPort {
  readable: ReadableStream<Uint8Array> | null = null
  writable: WritableStream<Uint8Array> | null = null
  #line: AbortController | undefined

  async open(): Promise<void> {
    if (this.#line) throw new DOMException('The port is already open.', 'InvalidStateError')
    const control = new AbortController()
    const line = await fetch(at('line'), { signal: control.signal })
    if (!line.ok) throw new DOMException('Failed to open serial port.', 'NetworkError')
    this.#line = control
    this.readable = line.body
    this.#renew()
  }

  /** After a failure the port has a fresh stream. */
  #renew(): void {
    this.writable = new WritableStream({
      write: async (bytes) => {
        const answer = await fetch(at('write'), { method: 'POST', body: new TextDecoder().decode(bytes) })
        if (await answer.json()) return
        this.#renew()
        throw lost()
      },
    })
  }

  async close(): Promise<void> {
    if (this.readable?.locked || this.writable?.locked) throw new TypeError('Cannot cancel a locked stream')
    this.#line?.abort()
    this.#line = undefined
    this.readable = null
    this.writable = null
  }
}

/**
 * In the sample shop, the port to its simulated payment terminal; elsewhere the browser's own ports. The server is asked
 * which it is, so that no page address can bring simulated money into a real shop.
 */
export async function simulatedSerial(own: Serial | undefined): Promise<Serial | undefined> {
  const there = await fetch(at('here')).then(
    (answer) => answer.text(),
    () => '',
  )
  if (there !== '"sample terminal"') return own
  if ((await paper.faults()).terminal === 'no-serial') return undefined
  const port = new SimulatedPort()
  const now = async (): Promise<TerminalFault | ''> => (await paper.faults()).terminal ?? ''
  return {
    getPorts: async () => (['unchosen', 'unplugged'].includes(await now()) ? [] : [port]),
    async requestPort() {
      const fault = await now()
      if (fault === 'unplugged') throw new DOMException('No port selected by the user.', 'NotFoundError')
      if (fault === 'unchosen') await paper.fail({ terminal: '' })
      return port
    },
  }
}
