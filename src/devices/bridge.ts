import type { StarPortInfo } from './star/ports.ts'

/**
 * What the app offers the pages it shows, as `window.nativeBridge`; a plain browser has none of it. It is there before a
 * page's scripts run. The app also raises events on the document: `deviceready` once its plug-ins can be called, then
 * `pause`, `resume`, `offline` and `online`.
 */
export interface NativeBridge {
  /** The platform's word: "ios", "android", or that of an app that isn't known yet. */
  getPlatform(): string
  /** Those that this app has. Without one, the pages lack what it is for. */
  plugins: Partial<Plugins>
  /** Calls a method of any plug-in. Older builds of the app reach plug-ins through `plugins` alone. */
  call?<Result>(plugin: string, method: string, options: object): Promise<Result>
  /** Registers for an event of a plug-in. */
  listen?(plugin: string, event: string, callback: (detail: Record<string, unknown>) => void): void
}

export interface Plugins {
  /** Push messages on iOS. A tapped one comes as its event `notification:received`. */
  PushBots: PushPlugin
  /** Push messages on Android. A tapped one comes as its event `notification`. */
  Push: PushPlugin
  StarprntPlugin: StarPlugin
  starprnt: OlderStar
  BTPrinter: BluetoothPlugin
  // Which methods these have depends on the app's build.
  SunmiPrinter: Partial<SunmiPrinter>
  SunmiCameraScanner: Partial<SunmiCameraScanner>
  SunmiNfc: Partial<SunmiNfc>
  /** The same under its older name. */
  Nfc: Partial<SunmiNfc>
  SecondaryScreen: Partial<SecondaryScreen>
}

export interface PushPlugin {
  register(options: object): Promise<{ token: string }>
}

type OnPort = { portName: string }

/** Finds Star printers and talks to them. The reader on a printer comes as its events `barcodeData` and `barcodeStatus`. */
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

/**
 * The earlier plug-in for Star printers. It prints on the printer that it was connected to last, and tells what happens
 * there by events `starPrntData` on the window.
 */
export interface OlderStar {
  discover(interfaces: 'All'): Promise<StarPortInfo[]>
  connect(port: string, emulation: Emulation, withReader: true): Promise<unknown>
  disconnect(): Promise<unknown>
  printRawText(port: null, emulation: Emulation, paper: Paper): Promise<unknown>
  openCashDrawer(port: null, emulation: Emulation): Promise<unknown>
}

export type Emulation = 'StarPRNT' | 'StarLine'

export interface Paper {
  text: string
  fontSize: 20
  paperWidth: 384
  cutReceipt: 'true'
  openCashDrawer: 'true' | 'false'
}

type Answered = (answer: unknown) => void

/** Bluetooth printers: each call has its two callbacks first. It prints on the printer that it was connected to. */
export interface BluetoothPlugin {
  /** One flat list with three entries for each device: its name, its address and its kind. */
  list(ok: Answered, failed: Answered): void
  connect(ok: Answered, failed: Answered, name: string): void
  setEncoding(ok: Answered, failed: Answered, encoding: string): void
  /** A command as hexadecimal digits. */
  printPOSCommand(ok: Answered, failed: Answered, command: string): void
  printText(ok: Answered, failed: Answered, text: string): void
}

/** The built-in printer of a Sunmi terminal. */
export interface SunmiPrinter {
  bindService(): Promise<unknown>
  getPrinterModel(): Promise<{ model?: string }>
  getPrinterVersion(): Promise<{ version?: string }>
  getDeviceName(): Promise<{ name?: string }>
  /** The code is 1 while the printer can print; the status says in words what keeps it from it. */
  updatePrinterState(): Promise<{ code?: number; status?: string }>
  enterPrinterBuffer(options: { clean: boolean }): Promise<unknown>
  exitPrinterBuffer(options: { commit: boolean }): Promise<unknown>
  sendRAWData(options: { data: string }): Promise<unknown>
  printText(options: { text: string }): Promise<unknown>
  setFontSize(options: { size: number }): Promise<unknown>
  setBold(options: { enable: boolean }): Promise<unknown>
  setAlignment(options: { alignment: 0 | 1 | 2 }): Promise<unknown>
  setAntiWhitePrintStyle(options: { enable: boolean }): Promise<unknown>
  lineWrap(options: { lines: number }): Promise<unknown>
  cutPaper(): Promise<unknown>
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

/** A plug-in of the app, if this app has it. */
export const appPlugin = <Name extends keyof Plugins>(name: Name): Partial<Plugins>[Name] =>
  window.nativeBridge?.plugins[name]

/** In the sample shop, a page in a plain browser runs as in the app with `?platform=ios` or `?platform=android`. */
export async function enterApp(): Promise<void> {
  const platform = new URLSearchParams(location.search).get('platform')
  if (import.meta.env.MODE === 'installation' || window.nativeBridge) return
  if (platform !== 'ios' && platform !== 'android') return
  const { simulateApp } = await import('./simulated/index.ts')
  window.nativeBridge = simulateApp(platform)
}
