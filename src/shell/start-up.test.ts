import { expect, it } from 'vitest'
import { html, put } from '../lib/page/html.ts'
import { show_version } from './start-up.ts'

it('shows when the page was built', () => {
  Object.defineProperty(document, 'lastModified', { value: '03/07/2026 09:05:01' })
  put(document.body, html`<p id="app_version"></p>`)
  show_version()
  expect(document.body.textContent).toBe('Ver:10-2026.0307 09:05:01')
})
