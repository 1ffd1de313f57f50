import { beforeEach, vi } from 'vitest'
import { html, put } from './src/lib/page/html.ts'

/** Freezes a record, with all that is in it. */
function frozen<Value>(value: Value): Value {
  if (!value || typeof value !== 'object' || Object.isFrozen(value)) return value
  Object.values(value).forEach(frozen)
  return Object.freeze(value)
}

/** Tests replace `fetch` to answer for the service. So what the page asks for with XMLHttpRequest goes there, too. */
class Collected {
  status = 0
  response: Blob | null = null
  onprogress = () => {}
  onloadend = () => {}
  #address = ''
  #late = new AbortController()
  open = (_: string, address: string) => (this.#address = address)
  abort = () => this.#late.abort()
  async send(body: URLSearchParams): Promise<void> {
    try {
      const { status, body: answer } = await fetch(this.#address, { method: 'POST', body, signal: this.#late.signal })
      const pieces: BlobPart[] = []
      for (const reader = answer?.getReader(); reader; this.onprogress()) {
        const { done, value } = await reader.read()
        if (done) break
        pieces.push(value)
      }
      Object.assign(this, { status, response: new Blob(pieces) })
    } catch {}
    this.onloadend()
  }
}
Object.assign(globalThis, { XMLHttpRequest: Collected })

/** Every test begins on an empty page of a device that was never used. */
beforeEach(async () => {
  if (typeof window === 'undefined') return
  // The page's own state would outlive the test.
  const { page } = await import('./src/lib/page/leaving.ts')
  Object.assign(page, {
    leaving: false,
    isTakenOver: false,
    storesNothing: false,
    signingOut: false,
    mayBeSignedOut: false,
  })
  const { newSale } = await import('./src/sale/sale.ts')
  const { store } = await import('./src/lib/store/store.ts')
  put(document.body, html``)
  localStorage.clear()
  sessionStorage.clear()
  newSale()
  // The store gives all callers the same record, so none may change it. Only the stock-take sheet changes its counts in place.
  const { get } = store
  const guarded = (key: string) => (key === 'stocktake_counts' ? get(key) : frozen(get(key as 'order_data')))
  vi.spyOn(store, 'get').mockImplementation(guarded as typeof get)
  window.alert = vi.fn()
  window.confirm = vi.fn(() => true)
  window.prompt = vi.fn(() => null)
  // Nobody is there to tap: the page's own boxes are answered like the browser's.
  const { composed, dialog } = await import('./src/lib/page/dialog.ts')
  vi.spyOn(dialog, 'alert').mockImplementation((text = '', title, done) => {
    const isTitled = typeof title !== 'function'
    window.alert(composed(text, isTitled ? title : undefined))
    ;(isTitled ? done : title)?.()
  })
  vi.spyOn(dialog, 'confirmHtml').mockImplementation((text, title, ok, cancel) =>
    (window.confirm(composed(text, title as string)) ? ok : cancel)?.(),
  )
  vi.spyOn(dialog, 'promptHtml').mockImplementation((question, ok, cancel) => {
    const text = window.prompt(composed(question))
    if (text === null) cancel()
    else ok(text)
  })
})
