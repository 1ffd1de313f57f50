import { brief, reason } from '../log.ts'

/** Prints the lines as well, while it is set. */
export const paper: { print?: ((line: string) => void) | undefined } = {}

/** What the devices do, for whoever sets them up: in the pane, in the console and, when wanted, on paper. */
export function log(message: string, detail?: unknown): void {
  const said = detail === undefined ? message : message + (reason(detail) || brief(detail))
  const line = `[${new Date().toISOString().slice(11, 19)}] ${said}\n`
  console.info('[SUNMI]', said)
  const pane = document.getElementById('log')
  pane?.append(line)
  pane?.scrollTo?.(0, pane.scrollHeight)
  try {
    paper.print?.(line)
  } catch (error) {
    console.error('A log line did not print', error)
  }
}
