import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { pause, within } from '../../lib/wait.ts'
import { appPlugin, type SunmiPrinter } from '../bridge.ts'
import { reason } from '../log.ts'
import type { Outcome } from '../printer.ts'
import { begin, chinese, sunmiFrame } from './frame.ts'
import { log } from './log.ts'

const printer = (): Partial<SunmiPrinter> => appPlugin('SunmiPrinter') ?? {}

/** Waits for an answer of the printer, but not for ever. `answer` is undefined where the plug-in lacks the method. */
export const answered = <Answer>(answer: Promise<Answer> | undefined): Promise<Answer | undefined> =>
  within(5000, Promise.resolve(answer), t('打印機沒有回應', 'The printer does not answer'))

/** Wakes the printer's service, which every print needs. */
export async function wake(what = ''): Promise<void> {
  const to = printer()
  if (to.bindService) log(`${what}已 bindService: `, await answered(to.bindService()))
}

/**
 * A state in these words keeps the printer from printing. Codes aren't used, since they differ between printers. A printer
 * that is busy or getting ready still prints.
 */
const troubles =
  /(no|out of|lack of) paper|paper (is )?(out|empty|end)|open(ed)? cover|cover (is )?open|overheat|too hot|[缺沒没無无][紙纸]|[開开][蓋盖]|[蓋盖](已|打)?[開开]|[過过][熱热]/i

/** Why the printer can't print: null if nothing is known against it, and undefined where the plug-in can't tell. */
export async function sunmiTrouble(): Promise<Outcome | undefined> {
  const state = await answered(printer().updatePrinterState?.())
  return state && (troubles.test(`${state.status}`) ? state.status! : null)
}

/**
 * Waits until the printer has accepted what was sent, and fails if it refuses. Some builds of the plug-in never answer,
 * so two seconds of silence count as accepted.
 */
export const accepted = (...sent: unknown[]): Promise<unknown> => Promise.race([Promise.all(sent), pause(2000)])

async function send(data: string): Promise<void> {
  const to = printer()
  if (!to.sendRAWData) throw new Error('此插件沒有 sendRAWData()')
  await accepted(
    to.enterPrinterBuffer?.({ clean: true }),
    to.sendRAWData({ data }),
    to.exitPrinterBuffer?.({ commit: true }),
  )
}

/** How long a receipt takes to come out. */
const printing = 1500

/**
 * Prints a receipt. Without paper, the printer accepts the receipt but loses it. So it is asked for its state before, and
 * once more when the receipt should have come out.
 */
export async function sunmiEscPosPrint(receipt: string, handOver: () => void): Promise<Outcome> {
  log('開始 ESC/POS RAW 打印…')
  try {
    await wake('(escpos) ')
    let trouble = await sunmiTrouble().catch(() => undefined)
    if (!trouble) {
      handOver()
      await send(sunmiFrame(receipt))
      if (trouble === null) {
        await pause(printing)
        trouble = await sunmiTrouble().catch(() => null)
      }
    }
    log(trouble ? `❌ ESC/POS 打印錯誤：${trouble}` : '✅ ESC/POS RAW 打印完成')
    return trouble ?? null
  } catch (error) {
    log('❌ ESC/POS 打印錯誤：', error)
    return reason(error) || t('打印機沒有接受收據', 'The printer did not take the receipt')
  }
}

/** What the printer tells about itself. Some can't tell all of it. */
async function information(): Promise<string> {
  const from = printer()
  const lines: [string, string | undefined][] = []
  try {
    lines.push(['Model   ', (await answered(from.getPrinterModel?.()))?.model])
    lines.push(['Firmware', (await answered(from.getPrinterVersion?.()))?.version])
    lines.push(['Device  ', (await answered(from.getDeviceName?.()))?.name])
    const { code, status } = (await answered(from.updatePrinterState?.())) ?? {}
    if (code || status) lines.push(['State   ', `${code ?? ''} ${status ?? ''}`])
  } catch (error) {
    log('讀取打印機資訊時出錯：', error)
  }
  const told = lines.filter(([, value]) => value).map(([name, value]) => `${name}: ${value}\n`)
  return `=== DEVICE INFO ===\n${told.join('')}${'='.repeat(19)}\n`
}

export async function sunmiTestPrint(): Promise<void> {
  log('開始 ESC/POS 測試打印…')
  try {
    await wake('(test) ')
    const told = await information()
    await send(`${begin}${chinese}Sunmi ESC/POS 繁體測試打印成功\n\n${told}\nEND OF TEST\n\n`)
    log('✅ ESC/POS 測試打印完成')
  } catch (error) {
    log('❌ ESC/POS 測試打印錯誤：', error)
    toast.error(t('測試打印失敗', 'The test page did not print'), 3000)
  }
}

export async function sunmiCutPaper(): Promise<void> {
  log('送出切紙指令…')
  try {
    await wake('（切紙）')
    const to = printer()
    await accepted(to.cutPaper ? to.cutPaper() : to.lineWrap?.({ lines: 4 }))
    log(to.cutPaper ? '✅ 已呼叫 cutPaper()' : '⚠️ 沒有 cutPaper()，以多幾行 lineWrap 代替')
  } catch (error) {
    log('❌ 切紙錯誤：', error)
    toast.error(t('切紙失敗', 'The paper was not cut'), 3000)
  }
}

export async function sunmiReadPrinter(): Promise<void> {
  log('讀取打印機資訊中…')
  try {
    const from = printer() as SunmiPrinter
    const { model } = (await answered(from.getPrinterModel())) ?? {}
    const { version } = (await answered(from.getPrinterVersion())) ?? {}
    const { name } = (await answered(from.getDeviceName())) ?? {}
    const { code, status } = (await answered(from.updatePrinterState())) ?? {}
    log(`機種: ${model}`)
    log(`Firmware: ${version}`)
    log(`裝置名稱: ${name}`)
    log(`狀態 code: ${code}（${status}）`)
  } catch (error) {
    log('讀取錯誤：', error)
  }
}
