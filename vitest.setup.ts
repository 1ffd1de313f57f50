import { beforeEach, vi } from 'vitest'
import { html, put } from './src/lib/page/html.ts'

/** Every test begins on an empty page of a device that was never used. */
beforeEach(async () => {
  if (typeof window === 'undefined') return
  // Only a page has what this one keeps.
  const { newSale } = await import('./src/sale/sale.ts')
  put(document.body, html``)
  localStorage.clear()
  sessionStorage.clear()
  newSale()
  window.alert = vi.fn()
  window.confirm = vi.fn(() => true)
  window.prompt = vi.fn(() => null)
})
