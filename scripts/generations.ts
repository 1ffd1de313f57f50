import { readdirSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { Plugin } from 'vite'

const folder = 'src/generations'
const screens = readdirSync(folder).filter((name) => /^x?index_/.test(name))

/**
 * Gives each screen in `src/generations` its pages: `index_v11/index.ts` runs on `index_v11.html` and is signed in to on
 * `login_v11.html`, and `tolvane_v11.html` is for its lockers. They are the current pages with other scripts.
 */
export const generations = (): Plugin => {
  const pages = new Map(
    screens.flatMap((screen) => {
      const page = (name: string, script: string) => () =>
        readFileSync(`pages/${name}.html`, 'utf8')
          .replace('<html', `<html data-screen="${screen}"`)
          .replace(`../src/${name}.ts`, `../${folder}/${script}`)
      return [
        [resolve(`pages/${screen}.html`), page('index', `${screen}/index.ts`)],
        [resolve(`pages/${screen.replace('index', 'login')}.html`), page('login', 'login.ts')],
        [resolve(`pages/${screen.replace('index', 'tolvane')}.html`), page('tolvane', 'tolvane.ts')],
      ]
    }),
  )
  return {
    name: 'generations',
    config: () => ({ build: { rolldownOptions: { input: [...pages.keys()] } } }),
    resolveId: (id) => (pages.has(id) ? id : undefined),
    load: (id) => pages.get(id)?.(),
  }
}
