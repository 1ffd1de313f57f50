import type { Device, Fault, Faults, News } from '../../../service/devices/paper.ts'

const ask = async <Answer>(path: string, body?: unknown): Promise<Answer> => {
  const address = new URL(`stand-in/${path}`, document.baseURI)
  const answer = await fetch(address, body ? { method: 'POST', body: JSON.stringify(body) } : {})
  return answer.json()
}

/** The page `paper.html`, where everything that simulated devices put out can be seen, and where they are told to fail. */
export const paper = {
  /**
   * Puts out what a device was sent, commands and all: a cut, or a kick of the drawer, is a command like any other.
   * Answers the fault that kept it from doing so, or null. A device that is told not to answer never does.
   */
  print: (device: Device, text: string) => ask<Fault | null>('paper', { device, text }),

  /** How the devices are told to fail, for those that report their state. */
  faults: () => ask<Faults>('faults'),
  fail: (faults: { [device: string]: string }) => ask('faults', faults),

  /** Holds something to the payment terminal. */
  hold: (held: string) => ask('terminal/hold', held),

  /** Everything that came out so far, as soon as there is something newer than `version`. */
  since: (version: number) => ask<News>('paper/since', { version }),
}
