/** The built-in printer of a Sunmi terminal. Which methods there are depends on the app's build. */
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

export interface SunmiCameraScanner {
  scan(options: object): Promise<(Scan & { scans?: Scan[] }) | undefined>
}

export interface SunmiNfc {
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

interface Plugins {
  SunmiPrinter: SunmiPrinter
  SunmiCameraScanner: SunmiCameraScanner
  SunmiNfc: SunmiNfc
  Nfc: SunmiNfc
  SecondaryScreen: SecondaryScreen
}

/** A plug-in of the app, if this app has it. */
export const plugin = <Name extends keyof Plugins>(name: Name): Partial<Plugins[Name]> | undefined =>
  window.nativeBridge?.plugins[name]
