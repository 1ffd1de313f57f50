import type { StarPortInfo } from './ports.ts'

export interface StarPrinterStatus {
  coverOpen: boolean
  paperEmpty: boolean
  paperNearEmpty: boolean
  drawerOpen: boolean
  drawerSignal: boolean
  offline: boolean
  hasError: boolean
}

type OnPort = { portName: string }

/** The app's own part: it finds Star printers and talks to them. */
export interface StarPlugin {
  discover(options: { interface?: 'bt'; timeout?: number }): Promise<{ ports?: StarPortInfo[] } | undefined>
  printTest(options: OnPort & { text?: string; openDrawer?: true }): Promise<unknown>
  printRawStarprnt(options: OnPort & { text: string }): Promise<unknown>
  openDrawer(options: OnPort): Promise<unknown>
  getStatus(options: OnPort): Promise<StarPrinterStatus | undefined>
  showCustomerText(options: OnPort & { line1: string; line2: string }): Promise<unknown>
  startBarcodeListener(options: OnPort): Promise<unknown>
  forceClose(options: object): Promise<unknown>
  requestLanPermission?(options: object): Promise<unknown>
  /** On plug-ins that report their events themselves. For all others, the app's bridge does it. */
  listen?(event: string, callback: (event: BarcodeEvent) => void): void
}

/** A code from the reader on the printer, or news of the reader itself. */
export interface BarcodeEvent {
  text?: string
  connected?: boolean
  error?: string
}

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
  const registered = bridge.plugins[id] as StarPlugin | undefined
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
