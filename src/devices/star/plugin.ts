import type { BarcodeEvent, StarPlugin } from '../bridge.ts'

const methods = [
  'discover',
  'printTest',
  'printRawStarprnt',
  'openDrawer',
  'getStatus',
  'showCustomerText',
  'startBarcodeListener',
  'forceClose',
  'requestLanPermission',
] as const

const id = 'StarprntPlugin'

/** The plug-in of the app that shows this page, if it has one. */
export function bindStar(log: (line: string) => void): StarPlugin | undefined {
  const bridge = window.nativeBridge
  if (!bridge) return void log('❌ 找不到 native bridge')
  log(`platform: ${bridge.getPlatform()}`)
  if (bridge.call) {
    const forward = methods.map((method) => [method, (options = {}) => bridge.call!(id, method, options)])
    return Object.fromEntries(forward) as StarPlugin
  }
  const registered = bridge.plugins[id]
  if (!registered) log(`❌ 找不到 ${id}：${Object.keys(bridge.plugins).join(', ')}`)
  return registered
}

/** Follows the reader on the printer. */
export function hearReader(plugin: StarPlugin, heard: (kind: 'data' | 'status', event: BarcodeEvent) => void): boolean {
  const { nativeBridge: bridge } = window
  const listen = plugin.listen?.bind(plugin) ?? bridge?.listen?.bind(bridge, id)
  listen?.('barcodeData', (event) => heard('data', event))
  listen?.('barcodeStatus', (event) => heard('status', event))
  return !!listen
}
