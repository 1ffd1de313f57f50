/*
 * Runs a real Link against a port made of in-memory streams: the test plays the terminal, feeding
 * text or errors in and collecting what is written. It covers repeated and cut frames, lost
 * writes, new streams after an error, and the release of the port. Link remembers handled frames
 * for the whole module, not per connection, so what one test sends still counts in the next.
 */
import { expect, it, vi } from 'vitest'
import { buildFrame, type Said } from './frame.ts'
import { Link, type SerialPort } from './link.ts'

/** A port with the test at its other end, in place of a terminal. */
function cable() {
  const sent: string[] = []
  let far!: ReadableStreamDefaultController<Uint8Array>
  const port = {
    readable: new ReadableStream<Uint8Array>({
      // The stream calls this while it is being constructed, so far is set before anyone can use
      // it.
      start(controller) {
        far = controller
      },
    }),
    writable: new WritableStream<Uint8Array>({ write: (bytes) => void sent.push(new TextDecoder().decode(bytes)) }),
    open: vi.fn(async () => {}),
    close: vi.fn(async () => {}),
  } satisfies SerialPort
  const tell = (text: string) => far.enqueue(new TextEncoder().encode(text))
  return {
    port,
    sent,
    tell,
    bytes: (bytes: Uint8Array) => far.enqueue(bytes),
    pull: () => far.error(new Error('gone')),
  }
}
/**
 * Each test needs numbers of its own: a frame that an earlier test sent would be acknowledged but
 * not heard.
 */
const reply = (txnno: number, item: string) => buildFrame(['STATUS=A', item], String(txnno))
const ack = (txnno: number) => `"<START>","TXNNO=${txnno}","<END>"`

async function connect() {
  const heard: Said[] = []
  const line = cable()
  const link = await Link.open(line.port, { hear: (said) => void heard.push(said), log: () => {} })
  return { ...line, link, heard }
}

it('hears every frame once and in order, and acknowledges each as often as it comes', async () => {
  const { tell, bytes, sent, heard } = await connect()
  tell(`?${reply(1, 'A=1')}${reply(2, 'A=2')}${ack(9)}`)
  tell(reply(1, 'A=1'))
  const chinese = new TextEncoder().encode(reply(3, 'A=茶'))
  // Cuts 茶 after the first of its three bytes, so the decoder has to keep that byte for the next
  // read.
  const middle = chinese.indexOf(0xe8) + 1
  bytes(chinese.slice(0, middle))
  bytes(chinese.slice(middle))
  await vi.waitFor(() => expect(sent).toEqual([1, 2, 1, 3].map(ack)))
  expect(heard.map(({ A }) => A)).toEqual(['1', '2', '茶'])
})

it('goes on listening after a disturbance on the line', async () => {
  const { port, pull, heard, link } = await connect()
  const next = cable()
  // The new stream has to be in place before the error: Link looks for it right after the failed
  // read, and ends if it finds the old one.
  port.readable = next.port.readable
  pull()
  next.tell(reply(4, 'A=4'))
  await vi.waitFor(() => expect(heard).toHaveLength(1))
  await link.close()
})

/** A line on which the first thing that is written gets lost. */
function disturbed() {
  const line = cable()
  const { writable } = line.port
  line.port.writable = new WritableStream({
    write() {
      // The working stream is put in place before the error, so that Link finds it when it renews
      // its writer.
      line.port.writable = writable
      throw new Error('disturbed')
    },
  })
  return line
}

it('sends on after a command that did not get through', async () => {
  const { port, sent } = disturbed()
  const link = await Link.open(port, { hear: () => {}, log: () => {} })
  // Link reports the lost command but doesn't repeat it, so only the second one arrives below.
  await expect(link.send('1')).rejects.toThrow('disturbed')
  await link.send('2')
  expect(sent).toEqual(['2'])
})

it('hears what follows an answer whose acknowledgement did not get through', async () => {
  const { port, tell } = disturbed()
  const hear = vi.fn()
  await Link.open(port, { hear, log: () => {} })
  tell(reply(5, 'A=5') + reply(6, 'A=6'))
  await vi.waitFor(() => expect(hear).toHaveBeenCalledTimes(2))
})

it('hears the same refusal twice from a terminal whose answers have no numbers', async () => {
  // These frames carry no check values either, so Link warns about each, but still passes it on.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { tell, heard } = await connect()
  for (const _ of [1, 2]) tell('"<START>","STATUS=R","RETCODE=203","<END>"')
  await vi.waitFor(() => expect(heard).toHaveLength(2))
})

it('hears a refusal again after the next command only if the terminal gives all answers one number, and never a payment', async () => {
  const { tell, link, sent, heard } = await connect()
  const refused = (number: string) => buildFrame(['STATUS=R', 'RETCODE=203'], number)
  const paid = buildFrame(['STATUS=A', 'INVOICENO=000101', 'TOTALAMT=68.00'], '0')
  // The second 91 is taken for a repeat. In the third round, the refusal and the payment share the
  // number 0, which shows that numbers repeat. The fourth command therefore forgets the refusals
  // but keeps the payment, so only the refusal is heard again.
  for (const [at, said] of [refused('91'), refused('91'), refused('0') + paid, refused('0') + paid].entries()) {
    await link.send('a command')
    tell(said)
    // Counts the acknowledgements so far, repeats included; the commands themselves have no TXNNO.
    await vi.waitFor(() => expect(sent.filter((frame) => frame.includes('TXNNO'))).toHaveLength([1, 2, 4, 6][at]!))
  }
  expect(heard.map(({ STATUS, TXNNO }) => `${STATUS}${TXNNO}`)).toEqual(['R91', 'R0', 'A0', 'R0'])
})

it('frees the port when it is closed, and when the cable is pulled', async () => {
  const closed = await connect()
  await closed.link.close()
  const pulled = await connect()
  pulled.pull()
  expect([await closed.link.ended, (await pulled.link.ended)?.message]).toEqual([undefined, 'gone'])
  for (const { port } of [closed, pulled]) {
    // Link has to release both locks before it closes the port, since a browser's serial port
    // can't close while its streams are locked.
    expect([port.close, port.readable.locked, port.writable.locked]).toEqual([expect.anything(), false, false])
    expect(port.close).toHaveBeenCalledOnce()
  }
})
