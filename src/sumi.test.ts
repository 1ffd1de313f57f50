/*
 * Runs the printer test page against a plug-in whose calls never settle, apart from the one that
 * binds the service, and checks that both buttons still log an ending.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { html, put } from './lib/page/html.ts'
import { el } from './lib/page/page.ts'

afterEach(() => void vi.useRealTimers())

it('says how a test print and a look at the printer ended, although the plug-in never answers', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.useFakeTimers()
  put(
    document.body,
    html`<p id="platform"></p><button id="btnTestPrint"></button><button id="btnStatus"></button><pre id="log"></pre>`,
  )
  const silent = new Proxy(
    {},
    { get: (_, method) => (method === 'bindService' ? async () => ({}) : () => new Promise(() => {})) },
  )
  globalThis.appIsReady = true
  window.nativeBridge = { getPlatform: () => 'android', plugins: { SunmiPrinter: silent } }
  // The module starts itself on import, so the page's elements and the bridge have to exist
  // before.
  await import('./sumi.ts')
  for (const [button, told] of [
    ['btnTestPrint', '測試指令已全部呼叫完'],
    ['btnStatus', '讀取錯誤：打印機沒有回應'],
  ]) {
    el(button!).click()
    await vi.runAllTimersAsync()
    expect(el('log').textContent).toContain(told)
  }
})
