import { beforeEach, vi } from 'vitest'
import { html, put } from './src/lib/html.ts'
import { newSale } from './src/sale/sale.ts'

/** Every test begins on an empty page of a device that was never used. */
beforeEach(() => {
  if (typeof window === 'undefined') return
  put(document.body, html``)
  localStorage.clear()
  sessionStorage.clear()
  newSale()
  window.alert = vi.fn()
  window.confirm = vi.fn(() => true)
  window.prompt = vi.fn(() => null)
})
