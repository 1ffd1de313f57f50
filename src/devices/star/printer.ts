import { t } from '../../lib/page/texts.ts'
import { pause, Silence, within } from '../../lib/wait.ts'
import { type BarcodeEvent, pluginsReady, type StarPlugin, type StarPrinterStatus } from '../bridge.ts'
import { brief, reason } from '../log.ts'
import { productLines } from './display.ts'
import { bindStar, type StarLink } from './plugin.ts'
import { choosePort, type StarPortInfo } from './ports.ts'
import { PrintQueue } from './queue.ts'

interface StarPrintJob {
  /** Ready printer commands. With an empty text nothing prints. */
  rawText?: string
  /** Without `rawText` it is a test print, of this text. */
  text?: string
  /** Kicks the drawer afterwards. */
  openDrawer?: boolean
}

/** `barcodeConnected` is missing until the reader has reported. */
export interface StarExtra {
  barcodeConnected: boolean | undefined
}

export interface StarCallbacks {
  onLog?(line: string): void
  onBarcode?(event: BarcodeEvent): void
  onBarcodeStatus?(event: BarcodeEvent): void
  onStatus?(status: StarPrinterStatus | undefined, extra: StarExtra): void
}

const isText = (text: unknown): text is string => typeof text === 'string' && text.trim() !== ''
const noPort = '未設定 printer portName'

/** How long the plug-in may take to answer, and for slow work: a long receipt, or a search that staff have to allow first. */
const patience = 10_000
const longPatience = 30_000

/** A Star printer with its drawer, its customer display and the reader in its USB port, behind the app's plug-in. */
export class StarPrinter {
  /** How the app's plug-in is found. Some screens set another function here. */
  bind = bindStar
  private plugin: StarLink | undefined
  private port = ''
  private scanner: boolean | undefined
  /** The port of the printer whose reader is listened to. */
  private readerPort = ''
  private callbacks: StarCallbacks | undefined
  private readonly queue = new PrintQueue()

  init(callbacks: StarCallbacks = {}): void {
    this.callbacks = callbacks
    this.log(this.find() ? '✅ VelaStarprnt 初始化完成' : '❌ 初始化 StarprntPlugin 失敗')
  }

  get printing(): boolean {
    return this.queue.busy
  }

  getCurrentPort(): string {
    return this.port
  }

  setCurrentPort(port?: string): void {
    this.port = port || ''
    this.log(`手動設定 printer portName：${this.port}`)
  }

  /** Looks for printers without choosing one. */
  async discover(among: { interface?: 'bt'; timeout?: number } = {}): Promise<StarPortInfo[]> {
    const found = (await this.ask('discover', among, longPatience)) as { ports?: StarPortInfo[] } | undefined
    return found?.ports ?? []
  }

  async discoverAndSelect(): Promise<{ ports: StarPortInfo[]; selectedPort?: string }> {
    this.log('▶ discoverAndSelect() 搜尋打印機')
    const ports = await this.discover()
    const chosen = choosePort(ports)
    if (!chosen) {
      this.log('⚠️ 沒有找到任何 printer')
      return { ports: [] }
    }
    this.port = chosen.portName
    this.log(`✅ 使用 printer：${this.port}`)
    await this.enableBarcode().catch(() => {})
    return { ports, selectedPort: chosen.portName }
  }

  /** Completes when the job is printed. */
  async printOnce(job: StarPrintJob = {}): Promise<void> {
    if (!this.port) {
      this.log('❌ 尚未選擇 printer，請先搜尋')
      throw new Error('No printer selected')
    }
    await this.queue.add(() => this.print(job))
  }

  async openDrawer(): Promise<unknown> {
    return this.use('openDrawer', this.onPort())
  }

  async getStatus(): Promise<{ status: StarPrinterStatus | undefined; extra: StarExtra }> {
    const { portName } = this.onPort()
    const answer = this.ask('getStatus', { portName }).finally(() => {
      // Staff chose another printer meanwhile, so this answer is about the wrong one.
      if (portName !== this.port) throw new Error('已轉用其他 printer')
    })
    const status = (await answer) as StarPrinterStatus | undefined
    const extra = { barcodeConnected: this.scanner }
    this.tell('onStatus', status, extra)
    return { status, extra }
  }

  async showCustomerText(line1 = '', line2 = ''): Promise<unknown> {
    return this.ask('showCustomerText', { ...this.onPort(), line1, line2 })
  }

  /** Never waits and never fails: without a display nothing is shown. */
  showProductOnDisplay(name: unknown, price: unknown, currency?: string): void {
    this.showCustomerText(...productLines(name, price, currency)).catch(() => {})
  }

  async enableBarcode(port?: string): Promise<void> {
    const portName = port || this.port
    if (!portName) throw new Error(`${noPort}，無法啟動條碼監聽`)
    if (portName === this.readerPort) return
    this.readerPort = portName
    try {
      await this.ask('startBarcodeListener', { portName })
    } catch (error) {
      // Without an answer, the plug-in may still be listening. Asked again, it would listen twice and report each scan twice.
      if (!(error instanceof Silence) && this.readerPort === portName) this.readerPort = ''
      throw error
    }
  }

  async requestLanPermission(): Promise<unknown> {
    if (this.find() && !this.plugin?.requestLanPermission)
      throw new Error('requestLanPermission() 未在 native plugin 中實作')
    return this.ask('requestLanPermission', {}, longPatience)
  }

  /**
   * Gives up the printer, even if the plug-in refuses. Jobs that wait are dropped, and their callers get an error. The
   * plug-in is asked last: when its answer comes, the next printer may be chosen already.
   */
  async forceClose(): Promise<unknown> {
    this.log('🔌 forceClose(): 清除內部連線狀態…')
    this.port = ''
    this.scanner = undefined
    this.readerPort = ''
    this.queue.clear()
    return this.plugin ? this.ask('forceClose', {}) : { skipped: true }
  }

  /** Lets other tills use the printer until it is needed here again, but not in the middle of a receipt. */
  lend(): void {
    if (this.printing) return
    this.readerPort = ''
    this.plugin?.forceClose({}).catch(() => {})
  }

  private async print({ rawText, text, openDrawer }: StarPrintJob): Promise<void> {
    const { portName } = this.onPort()
    if (rawText === undefined) {
      const options = { portName, ...(isText(text) && { text }), ...(openDrawer && { openDrawer: true }) }
      await this.use('printTest', options, longPatience)
      return
    }
    if (isText(rawText)) {
      const opens = openDrawer && this.find()?.opensWithReceipt
      await this.use('printRawStarprnt', { portName, text: rawText, ...(opens && { openDrawer }) }, longPatience)
      if (opens) return
    }
    // The receipt is out: a drawer that stays shut is no reason to print it again.
    if (openDrawer) await this.use('openDrawer', { portName }).catch(() => {})
  }

  /** Has the printer do something. While another till uses it, it does nothing, and is asked again a few times. */
  private async use(
    method: keyof StarPlugin,
    options: { portName: string; text?: string },
    time?: number,
  ): Promise<unknown> {
    for (let tries = 0; ; tries++) {
      try {
        return await this.ask(method, options, time)
      } catch (error) {
        if (tries === 5 || !/busy|in use/i.test(reason(error))) throw error
        await pause(2000)
        // Meanwhile staff have disconnected this printer or chosen another.
        if (options.portName !== this.port) throw error
      }
    }
  }

  /** Calls the plug-in, which has to answer in time, and keeps a log of it. */
  private async ask(method: keyof StarPlugin, options: object, time = patience): Promise<unknown> {
    // The status is asked for every few seconds: only its failures are worth a line.
    const log = method === 'getStatus' ? () => {} : this.log
    log(`⚡️ 呼叫 ${method}：${brief(options)}`)
    try {
      const result = await within(time, this.call(method, options), t('打印機沒有回應', 'The printer does not answer'))
      log(`${method}() ${method.startsWith('print') ? '完成' : '返回'}：${brief(result)}`)
      return result
    } catch (error) {
      this.log(`❌ ${method}() 出錯：${reason(error)}`)
      throw error
    }
  }

  private find(): StarLink | undefined {
    if (this.plugin || !this.callbacks) return this.plugin
    this.plugin = this.bind(this.log)
    const hears = this.plugin?.hear('barcodeData', (event) => this.scanned(event))
    this.plugin?.hear('barcodeStatus', (event) => this.reader(event))
    if (hears === false) this.log('⚠️ 收不到條碼事件')
    return this.plugin
  }

  /** Calls the app's plug-in as soon as that is there: it may come later than the page. */
  private call(method: keyof StarPlugin, options: object): Promise<unknown> {
    const plugin = this.find()
    if (plugin) return plugin[method]!(options as never)
    if (globalThis.appIsReady || !window.nativeBridge) throw new Error('StarprntPlugin 尚未初始化')
    return pluginsReady().then(() => this.call(method, options))
  }

  private onPort(): { portName: string } {
    if (!this.port) throw new Error(noPort)
    return { portName: this.port }
  }

  private scanned(event: BarcodeEvent): void {
    this.log(`📦 條碼掃描（USB Host）：${brief(event)}`)
    this.tell('onBarcode', event)
  }

  private reader(event: BarcodeEvent): void {
    if (typeof event.connected === 'boolean') {
      this.scanner = event.connected
      this.log(`ℹ️ 條碼裝置連線狀態：${event.connected ? '已連接' : '未連接'}`)
    }
    if (event.error) this.log(`❌ 條碼裝置錯誤：${event.error}`)
    this.tell('onBarcodeStatus', event)
  }

  private log = (line: string): void => {
    console.info('[STAR]', line)
    this.tell('onLog', line)
  }

  /** Calls a callback. If that fails, the printer's own work goes on. */
  private tell<Name extends keyof StarCallbacks>(
    name: Name,
    ...args: Parameters<NonNullable<StarCallbacks[Name]>>
  ): void {
    try {
      ;(this.callbacks?.[name] as ((...args: unknown[]) => void) | undefined)?.(...args)
    } catch (error) {
      console.error(`${name} failed`, error)
    }
  }
}

export const VelaStarprnt = new StarPrinter()
