import type { Plugin } from 'vite'

/**
 * The catalogue is what a start waits for longest. Whoever reads it is called in the page's head, at the place marked
 * `<!-- early reader -->`: once the page's own scripts run, nobody else gets a turn for a while.
 */
export function earlyReader(): Plugin {
  let file = ''
  return {
    name: 'early-reader',
    generateBundle(_, bundle) {
      const worker = Object.keys(bundle).find((name) => /catalogue\.worker-[\w-]+\.js$/.test(name))
      if (!worker) throw new Error('The page has nobody to read its catalogue')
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
