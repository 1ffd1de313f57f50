import type { Device, Fault, Faults, News } from '../../../service/devices/paper.ts'

const ask = async <Answer>(path: string, body?: unknown): Promise<Answer> => {
  const address = new URL(`stand-in/${path}`, document.baseURI)
  const answer = await fetch(address, body ? { method: 'POST', body: JSON.stringify(body) } : {})
  return answer.json()
}

/** The page `paper.html`, where everything that simulated devices put out can be seen, and where they are told to fail. */
export const paper = {
  /**
   * Prints a text with its commands, such as a cut or a kick of the drawer. Gives the fault that kept the device from
   * printing, or null. A device with the fault 'silent' never answers.
   */
  print: (device: Device, text: string) => ask<Fault | null>('paper', { device, text }),

  /** The faults that the devices are told to have. */
  faults: () => ask<Faults>('faults'),
  fail: (faults: { [device: string]: string }) => ask('faults', faults),

  /** Holds something to the payment terminal. */
  hold: (held: string) => ask('terminal/hold', held),

  /** Everything that came out so far, as soon as there is something newer than `version`. */
  since: (version: number) => ask<News>('paper/since', { version }),
}
