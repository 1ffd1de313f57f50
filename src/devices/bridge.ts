import type { StarPortInfo } from './star/ports.ts'

/**
 * What the app offers the pages it shows, as `window.nativeBridge`; a plain browser has none of it. It is there before a
 * page's scripts run. The app also raises events on the document: `deviceready` once its plug-ins can be called, then
 * `pause`, `resume`, `offline` and `online`. A plug-in's methods need the plug-in as their `this`.
 */
export interface NativeBridge {
  /** "ios" or "android"; future apps may give another name. */
  getPlatform(): string
  /** The plug-ins of this app, some of them only from `deviceready` on. The pages work without any of them. */
  plugins: Partial<Plugins>
  /** Calls a method of any plug-in. Older builds of the app reach plug-ins through `plugins` alone. */
  call?<Result>(plugin: string, method: string, options: object): Promise<Result>
  /** Registers for an event of a plug-in. In some apps, each plug-in has its own `listen` instead. */
  listen?(plugin: string, event: string, callback: Told): void
}

type Told = (detail: Record<string, unknown>) => void
interface Telling {
  listen?(event: string, callback: Told): void
}

export interface Plugins {
  PushBots: PushBots
  Push: Push
  StarprntPlugin: StarPlugin & Telling
  starprnt: OlderStar
  BTPrinter: BluetoothPlugin
  // From here on, the app's build decides which methods a plug-in has.
  SunmiPrinter: Partial<SunmiPrinter>
  SunmiCameraScanner: Partial<SunmiCameraScanner>
  SunmiNfc: Partial<SunmiNfc>
  /** `SunmiNfc` under its older name. */
  Nfc: Partial<SunmiNfc>
  SecondaryScreen: Partial<SecondaryScreen>
}

/**
 * Push messages on iOS. The event `user:ids` brings the device's `token`. `notification:received` brings a message, when it
 * arrives or when it is tapped.
 */
export interface PushBots extends Telling {
  initialize(appId: string, options: { android: { sender_id: string } }): void
}

/**
 * Push messages on Android. The event `registration` brings the device's `registrationId`, or `error` comes instead.
 * `notification` brings a message, when it arrives or when it is tapped.
 */
export interface Push extends Telling {
  init(options: {
    ios: Record<'alert' | 'badge' | 'sound', 'true'>
    android: { senderID: string }
    windows: object
  }): void
}

type OnPort = { portName: string }

/** Finds Star printers and talks to them. A printer's barcode reader reports by the events `barcodeData` and `barcodeStatus`. */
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
}

export interface StarPrinterStatus {
  coverOpen: boolean
  paperEmpty: boolean
  paperNearEmpty: boolean
  drawerOpen: boolean
  drawerSignal: boolean
  offline: boolean
  hasError: boolean
}

/** A code from the reader on the printer, or news of the reader itself. */
export interface BarcodeEvent {
  text?: string
  connected?: boolean
  error?: string
}

type Answered = (answer: unknown) => void

/**
 * The earlier plug-in for Star printers. It prints on the printer that it was connected to last. None of its calls returns
 * anything: whether `connect` worked shows in `OlderStarEvent`s alone.
 */
export interface OlderStar {
  /** Calls `ok` with an empty list if there is no printer. */
  portDiscovery(interfaces: 'All', ok: (found: StarPortInfo[]) => void, failed: Answered): void
  /** `done` doesn't mean that it worked, and may never be called. */
  connect(port: string, emulation: Emulation, withReader: true, done: () => void): void
  disconnect(): void
  printRawText(port: null, emulation: Emulation, paper: Paper, ok: Answered, failed: Answered): void
  openCashDrawer(port: null, emulation: 'StarPRNT'): void
}

/** An event `starPrntData` on the window. Any but `printerOffline` after `connect` means that the printer was reached. */
export interface OlderStarEvent extends Event {
  dataType: string
  /** The code that the reader on the printer has read. */
  data?: string
}

export type Emulation = 'StarPRNT' | 'StarLine'

export interface Paper {
  text: string
  fontSize: 20
  paperWidth: 384
  cutReceipt: 'true'
  openCashDrawer: 'true' | false
}

/**
 * Bluetooth printers: each call has its two callbacks first. Some printers call neither when they are set up, but still print.
 * The plug-in prints on the printer that it was connected to last, even after staff sign out.
 */
export interface BluetoothPlugin {
  /** One flat list with three entries for each device: its name, its address and its kind. */
  list(ok: Answered, failed: Answered): void
  connect(ok: Answered, failed: Answered, name: string): void
  setEncoding(ok: Answered, failed: Answered, encoding: string): void
  /** A command as hexadecimal digits. */
  printPOSCommand(ok: Answered, failed: Answered, command: string): void
  printText(ok: Answered, failed: Answered, text: string): void
}

/** The built-in printer of a Sunmi terminal. Some builds of the app answer only the first five calls. */
export interface SunmiPrinter {
  bindService(): Promise<unknown>
  getPrinterModel(): Promise<{ model?: string }>
  getPrinterVersion(): Promise<{ version?: string }>
  getDeviceName(): Promise<{ name?: string }>
  /** `status` says in words what keeps the printer from printing. Codes differ between printers, and are only shown. */
  updatePrinterState(): Promise<{ code?: number | string; status?: string }>
  enterPrinterBuffer(options: { clean: boolean }): unknown
  exitPrinterBuffer(options: { commit: boolean }): unknown
  sendRAWData(options: { data: string }): unknown
  printText(options: { text: string }): unknown
  setFontSize(options: { size: number }): unknown
  setBold(options: { enable: boolean }): unknown
  setAlignment(options: { alignment: 0 | 1 | 2 }): unknown
  setAntiWhitePrintStyle(options: { enable: boolean }): unknown
  lineWrap(options: { lines: number }): unknown
  cutPaper(): unknown
}

export interface Scan {
  type?: string
  value?: string
}

interface SunmiCameraScanner {
  scan(options: object): Promise<(Scan & { scans?: Scan[] }) | undefined>
}

interface SunmiNfc {
  echo(options: { value: string }): Promise<unknown>
  discoverNfcCard(): Promise<Record<'decId' | 'hexId' | 'reversedDecId' | 'reversedHexId', string>>
}

export interface SecondaryScreen {
  listDisplays(): Promise<{
    count?: number
    displays?: { index: number; displayId: number; name: string; flags: number; isValid: boolean }[]
  }>
  show(options: { url: string }): Promise<{ status?: string; message?: string } | undefined>
  close(): Promise<unknown>
}

declare global {
  interface Window {
    nativeBridge?: NativeBridge
  }
}

export const appPlugin = <Name extends keyof Plugins>(name: Name): Partial<Plugins>[Name] =>
  window.nativeBridge?.plugins[name]

export const pluginsReady = (): Promise<unknown> =>
  new Promise((done) => {
    if (globalThis.appIsReady) done(true)
    else document.addEventListener('deviceready', done, { once: true })
  })

/** Listens to an event of a plug-in. Gives false if this app can't pass on events. */
export function hearPlugin(name: 'StarprntPlugin' | 'PushBots' | 'Push', event: string, told: Told): boolean {
  const { nativeBridge: bridge } = window
  const plugin = appPlugin(name)
  if (bridge?.listen) bridge.listen(name, event, told)
  else if (plugin?.listen) plugin.listen(event, told)
  else return false
  return true
}

/** Simulates the app in a plain browser, if the address of a sample shop's page ends with `?platform=ios` or `android`. */
export async function enterApp(): Promise<void> {
  const platform = new URLSearchParams(location.search).get('platform')
  if (import.meta.env.MODE === 'installation' || window.nativeBridge) return
  if (platform !== 'ios' && platform !== 'android') return
  const { simulateApp } = await import('./simulated/index.ts')
  window.nativeBridge = simulateApp(platform)
}
