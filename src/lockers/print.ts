import { printSale } from '../devices/print.ts'
import type { Job, Road } from '../devices/printer.ts'
import type { PrinterSettings } from '../devices/receipts.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { runBatch, tellAccount } from '../lib/service/batch.ts'
import { service } from '../lib/service/service.ts'
import { pos, type Row } from '../pos.ts'
import { chosen, sureOfChosen } from './choose.ts'
import { numberOf } from './order.ts'
import { untickDone } from './show-board.ts'

const names: Partial<Record<Road, Words>> = {
  network: ['網絡打印機', 'the network printer'],
  star: ['Star 打印機', 'the Star printer'],
  bluetooth: ['藍芽打印機', 'the Bluetooth printer'],
}

/** The print jobs: each text on every connected printer. */
export function planSlips(texts: readonly string[], { platform, network, star, bluetooth }: PrinterSettings): Job[] {
  const roads: Road[] = []
  if (network && platform === 'browser') roads.push('network')
  if (star) roads.push('star')
  if (bluetooth) roads.push('bluetooth')
  // Even if no printer was chosen on this page, the app may have a Bluetooth printer, so try it.
  if (!roads.length) roads.push(platform === 'browser' ? 'none' : 'bluetooth')
  return roads.flatMap((road) => texts.map((text) => ({ road, text })))
}

/** Prints texts from the service, and tells staff the result. Failed ones can be printed again. */
export function goprnt(texts: readonly string[], [zh, en]: Words): Promise<void> {
  const tellPrinted = (printed: readonly Job[]) => {
    const roads = [...new Set(printed.map(({ road }) => road))]
    const where = roads.map((road) => t(...names[road]!)).join(t('、', ' and '))
    // Count a slip once, though two printers may have printed it.
    const count = new Set(printed.map(({ text }) => text)).size
    toast.success(t(`${where}已打印 ${count} 張${zh}`, `Printed on ${where}: ${count} × ${en}`), 3000)
  }
  // The button “Print the last receipt again” prints these slips alone, since nothing is sold on this page.
  return printSale(() => pos.print_out((settings) => planSlips(texts, settings), tellPrinted), {})
}

/** Prints a label for each ticked order, in the order of the list. */
async function printLabels(): Promise<void> {
  const orders = chosen()
  if (!orders.length || !(await sureOfChosen(orders, ['您確認要打印Label嗎？', 'Print the labels?']))) return
  const labels: string[] = []
  const account = await runBatch(
    orders,
    (at, of) => t(`正在打印中...(${at}/${of})`, `Printing... (${at}/${of})`),
    async ({ order_id }) => {
      const fields = { order_id, type: 'bt' }
      const reply = await service.post<{ bt_print: string }>('tolvane_print_label', fields, { quiet: true })
      if (reply.ok) labels.push(reply.bt_print ?? '')
      return reply
    },
  )
  if (!account) return
  if (labels.length) goprnt(labels, ['標籤', 'label'])
  if (account.failed.length) tellAccount(account, numberOf, ['標籤', 'Labels'])
  // If some labels failed, only their orders stay ticked, for another try. After success, all stay ticked for the next step.
  if (account.done.length < orders.length) untickDone(account.done, false)
}

export const printRows: Row[] = [['click', '#tolvane_print', printLabels]]
