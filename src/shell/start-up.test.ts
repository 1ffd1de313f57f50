import { expect, it, vi } from 'vitest'
import { html, put } from '../lib/html.ts'
import { store } from '../lib/store.ts'
import { pos } from '../pos.ts'
import { show_version, watch_printer } from './start-up.ts'

it('asks for the printer every ten seconds, while one is remembered', () => {
  vi.useFakeTimers()
  const poll = vi.fn(async () => true)
  Object.assign(pos, { poll_star_printer: poll })
  watch_printer()
  for (const [last, port, asked] of [
    ['', '', 0],
    ['', 'BT:mPOP', 1],
    ['TCP:10.0.0.7', '', 2],
  ] as const) {
    store.set('vela_star_last_port', last)
    store.set('btport', port)
    vi.advanceTimersByTime(10_000)
    expect(poll).toHaveBeenCalledTimes(asked)
  }
  vi.useRealTimers()
})

it('shows when the page was built', () => {
  Object.defineProperty(document, 'lastModified', { value: '03/07/2026 09:05:01' })
  put(document.body, html`<p id="app_version"></p>`)
  show_version()
  expect(document.body.textContent).toBe('Ver:10-2026.03.07 09:05:01')
})
