import { type BarcodeEvent, hearPlugin, type StarPlugin } from '../bridge.ts'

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

/** A Star printer's plug-in, and how it tells of the reader on the printer. */
export interface StarLink extends StarPlugin {
  /** Gives false if the app passes on no events. */
  hear(event: 'barcodeData' | 'barcodeStatus', told: (event: BarcodeEvent) => void): boolean
  /** The earlier plug-in opens the drawer in the same call that prints the receipt. */
  opensWithReceipt?: true
  printRawStarprnt(options: { portName: string; text: string; openDrawer?: true }): Promise<unknown>
}

/** The plug-in of the app that shows this page, if it has one. */
export function bindStar(log: (line: string) => void): StarLink | undefined {
  const bridge = window.nativeBridge
  if (!bridge) return void log('❌ 找不到 native bridge')
  log(`platform: ${bridge.getPlatform()}`)
  const own = bridge.plugins[id]
  if (!bridge.call && !own) return void log(`❌ 找不到 ${id}：${Object.keys(bridge.plugins).join(', ')}`)
  const forward = methods
    .filter((method) => bridge.call || own![method])
    .map((method) => [
      method,
      (options = {}) => (bridge.call ? bridge.call(id, method, options) : own![method]!(options as never)),
    ])
  return { ...Object.fromEntries(forward), hear: (event, told) => hearPlugin(id, event, told) }
}
