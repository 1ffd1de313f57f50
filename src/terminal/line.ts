/*
 * Holds the one connection state that the terminal's modules share and change in place.
 */
import type { Link } from './link.ts'

/** The connection to the terminal. */
export const line = {
  link: undefined as Link | undefined,
  loggedOn: false,

  async send(frame: string): Promise<void> {
    if (!line.link) throw new Error('No device')
    await line.link.send(frame)
  },
}
