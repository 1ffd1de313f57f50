import { createRequire } from 'node:module'
import type { Plugin } from 'vite'
import { settings } from '../src/installation.ts'

/** A text, a list of texts, or a record of them. */
const kind = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)
const hasTexts = (value: unknown) => Object.values(value ?? [value]).every((part) => typeof part === 'string')
/** The pages put a file's name right behind a folder's address, which has to end with a slash. */
const isFolder = (value: unknown) => String(value).endsWith('/')
/** The pages' content policy lets no request through to such an address. */
const isInsecure = (value: unknown) => /^(http|ws):\/\/(?!(localhost|127\.0\.0\.1)(:\d+)?(\/|$))/i.test(String(value))
/** A browser takes `shop.example/api/` for a folder beside the pages, and the pages' policy lists no address like `//shop.example/`. */
const lacksProtocol = (value: unknown) => /^(\/\/|[\w-]+(\.[\w-]+)*\.[a-z]{2,}(:\d+)?\/)/i.test(String(value))

/** Puts an installation's own settings in place of the sample shop's. */
export function install(own: Record<string, unknown>, into: Record<string, unknown> = settings): void {
  for (const [name, value] of Object.entries(own)) {
    if (!Object.hasOwn(into, name)) throw new Error(`There is no setting "${name}" in src/installation.ts`)
    if (kind(value) !== kind(into[name]) || !hasTexts(value) || (isFolder(into[name]) && !isFolder(value)))
      throw new Error(`"${name}" has to look like ${JSON.stringify(into[name])}`)
    if (isInsecure(value)) throw new Error(`"${name}" has to be a secure address, https or wss`)
    if (String(into[name]).includes('/') && lacksProtocol(value))
      throw new Error(`"${name}" has to begin with https://, or with ./ if it lies beside the pages`)
  }
  Object.assign(into, own)
}

/** `npm run build` makes the pages of a real installation. Everything else keeps the sample shop. */
export const installation = (): Plugin => ({
  name: 'installation',
  config(_, { mode }) {
    // `require` names the file in its error if it can't read it.
    const read = createRequire(`${process.cwd()}/`)
    if (mode === 'installation') install(read(process.env.INSTALLATION ?? './installation.json'))
  },
  transform: {
    filter: { id: /\/src\/installation\.ts$/ },
    handler: () => `export const settings = ${JSON.stringify(settings)}`,
  },
})
