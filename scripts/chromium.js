import { existsSync } from 'node:fs'
import { delimiter, resolve } from 'node:path'

/** The path of the machine's Chromium: the one that CHROMIUM names, else the first on the PATH. */
export function chromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return [process.env.CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome']
    .filter(Boolean)
    .flatMap((name) => folders.map((folder) => resolve(folder, name)))
    .find((file) => existsSync(file))
}
