import type { Plugin } from 'vite'
import { settings } from '../src/installation.ts'

const tooOld = `
  <body style="max-width: 30em; margin: 15vh auto; padding: 0 1em; font: 20px/1.5 sans-serif">
  <p>此瀏覽器太舊，無法開啟本頁。請更新瀏覽器，或將裝置的系統更新至 Android 10、iPadOS 15.4 或以上。若不能更新，請改用其他裝置。
  <p lang="en">This browser is too old for this page. Please update it, or the device’s system to at least Android 10 or iPadOS 15.4.
  If neither is possible, please use another device.`

/**
 * Browsers that can't run the pages say so: those without dialogs, and Chromium before 74. Even the oldest has to understand this.
 * All that follows a `<plaintext>` is text, also the page's other scripts. Besides, the app may say that it is ready before the
 * page listens.
 */
const start = `if (!window.HTMLDialogElement || !window.Intl || !Intl.Locale)
  document.write(${JSON.stringify(`${tooOld}<plaintext hidden>`)})
document.addEventListener('deviceready', function () { window.appIsReady = true })
`

/**
 * Staff wait longest for the catalogue. So a worker asks for it while the browser still reads the page. If the page then
 * wants another catalogue, the worker drops the answer. For older sales screens, which keep their login elsewhere, and for
 * staff of the parcel lockers, the worker starts without asking.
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

/** Replaces `<!-- early … -->` by scripts that run while the browser still reads the page. Other scripts wait for its end. */
export function earlyScripts(): Plugin {
  const files = new Map<string, string>()
  return {
    name: 'early-scripts',
    generateBundle(_, bundle) {
      const worker = Object.keys(bundle).find((name) => /catalogue\.worker-[\w-]+\.js$/.test(name))
      if (!worker) throw new Error('The build has no worker that reads the catalogue')
      for (const [name, source] of Object.entries({ start, reader: reader(worker) }))
        files.set(name, this.getFileName(this.emitFile({ type: 'asset', name: `early-${name}.js`, source })))
    },
    transformIndexHtml: {
      order: 'post',
      handler: (markup) =>
        markup.replace(/<!-- early (\w+) -->/g, (_, name) => `<script src="${files.get(name)}"></script>`),
    },
  }
}
