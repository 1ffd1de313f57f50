import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { settings } from '../src/installation.ts'

/** A text, a list of texts, or a record of them. */
const kind = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)
const hasTexts = (value: unknown) => Object.values(value ?? [value]).every((part) => typeof part === 'string')

/** Puts an installation's own settings in place of the sample shop's. */
export function install(own: Record<string, unknown>, into: Record<string, unknown> = settings): void {
  for (const [name, value] of Object.entries(own)) {
    if (!Object.hasOwn(into, name)) throw new Error(`There is no setting "${name}"`)
    if (kind(value) !== kind(into[name]) || !hasTexts(value))
      throw new Error(`"${name}" has to look like ${JSON.stringify(into[name])}`)
  }
  Object.assign(into, own)
}

/** `npm run build` makes the pages of a real installation. Everything else keeps the sample shop. */
export const installation = (): Plugin => ({
  name: 'installation',
  config(_, { mode }) {
    if (mode === 'installation')
      install(JSON.parse(readFileSync(process.env.INSTALLATION ?? 'installation.json', 'utf8')))
  },
  transform: {
    filter: { id: /\/src\/installation\.ts$/ },
    handler: () => `export const settings = ${JSON.stringify(settings)}`,
  },
})
