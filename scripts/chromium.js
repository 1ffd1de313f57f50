import { execFileSync } from 'node:child_process'

/** The path of the machine's Chromium: the one that CHROMIUM names, else the first on the PATH. */
export function chromium() {
  for (const name of [process.env.CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome']) {
    if (!name) continue
    try {
      return execFileSync('which', [name], { encoding: 'utf8' }).trim()
    } catch {
      // not this one
    }
  }
}
