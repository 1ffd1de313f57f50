import type { Plugin } from 'vite'
import { settings } from '../src/installation.ts'

/** The app may be ready before the page is. */
const app = `document.addEventListener('deviceready', () => { window.appIsReady = true })
`

/**
 * Staff wait for the catalogue longest. So the page's head starts the worker that reads it, and the worker asks for it
 * while the browser still reads the page. If the page then asks for anything else, this answer is dropped. An earlier
 * screen keeps its login elsewhere, and gets only the worker, and so does an account of the parcel lockers, which goes on
 * to a page of its own.
 */
const reader = (worker: string) => `{
  const { getToken, warehouse_id, myToken, role_id } = localStorage
  const form = new URLSearchParams({ todo: 'search_product2', txtToken: getToken, warehouse_id, myToken })
  const expected = JSON.stringify([new URL('${settings.apiurl}', document.baseURI).href, String(form)])
  const isKnown = getToken && warehouse_id && role_id !== '10' && !document.documentElement.dataset.screen
  var earlyReader = new Worker('${worker}', { type: 'module', name: isKnown ? expected : '' })
  earlyReader.onerror = () => { earlyReader = undefined }
}
`

/** Scripts that run while the browser still reads the page, in place of `<!-- early … -->`. All others wait until it has. */
export function earlyScripts(): Plugin {
  const files = new Map<string, string>()
  return {
    name: 'early-scripts',
    generateBundle(_, bundle) {
      const worker = Object.keys(bundle).find((name) => /catalogue\.worker-[\w-]+\.js$/.test(name))
      if (!worker) throw new Error('The build has no worker that reads the catalogue')
      for (const [name, source] of Object.entries({ app, reader: reader(worker) }))
        files.set(name, this.getFileName(this.emitFile({ type: 'asset', name: `early-${name}.js`, source })))
    },
    transformIndexHtml: {
      order: 'post',
      handler: (markup) =>
        markup.replace(/<!-- early (\w+) -->/g, (_, name) => `<script src="${files.get(name)}"></script>`),
    },
  }
}
