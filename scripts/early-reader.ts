import type { Plugin } from 'vite'

/**
 * Starts the worker that reads the catalogue in the page's head already, in place of `<!-- early reader -->`. Staff wait
 * for the catalogue longest, and once the page's own scripts run, the browser is too busy to start a worker.
 */
export function earlyReader(): Plugin {
  let file = ''
  return {
    name: 'early-reader',
    generateBundle(_, bundle) {
      const worker = Object.keys(bundle).find((name) => /catalogue\.worker-[\w-]+\.js$/.test(name))
      if (!worker) throw new Error('The build has no worker that reads the catalogue')
      const source = `var earlyReader = new Worker('${worker}', { type: 'module' })
earlyReader.onerror = () => { earlyReader = undefined }
`
      file = this.getFileName(this.emitFile({ type: 'asset', name: 'early-reader.js', source }))
    },
    transformIndexHtml: {
      order: 'post',
      handler: (markup) => markup.replace('<!-- early reader -->', `<script src="${file}"></script>`),
    },
  }
}
