import { existsSync } from 'node:fs'
import { delimiter, resolve } from 'node:path'

/** The path of the first of these programs that the machine has. */
export function find(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names
    .filter(Boolean)
    .flatMap((name) => folders.map((folder) => resolve(folder, name)))
    .find((file) => existsSync(file))
}

/** The machine's Chromium: the one that CHROMIUM names, else the first on the PATH. */
export const chromium = () => find(process.env.CHROMIUM, 'chromium', 'chromium-browser', 'google-chrome')

/** Where the tests keep the engine of Android 11, which many devices have for good. */
export const chromium83 = 'node_modules/.cache/chromium-83/chromium'
