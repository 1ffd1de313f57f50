import { ask, tell } from '../devices/bluetooth/driver.ts'
import { appPlugin } from '../devices/bridge.ts'
import { reason } from '../devices/log.ts'
import { dialog } from '../lib/page/dialog.ts'
import { toast } from '../lib/page/toast.ts'
import { explain } from '../lib/service/explain.ts'
import { service } from '../lib/service/service.ts'
import { shownOrder } from '../orders/detail/shown-order.ts'
import { pos, type Row } from '../pos.ts'

/** Prints on the app's Bluetooth printer, and shows each of its messages long enough to read. */
async function onBluetooth(text: string): Promise<void> {
  const show = (name: string) => (answer: unknown) => dialog.toast(`${name}: ${reason(answer)}`, 3500)
  tell('setEncoding', 'GBK').then(show('setEncoding'), show('setEncoding'))
  await ask('printText', text).then(show('BT printer'), show('printText'))
}

const onLabelPrinter = async (text: string, type: 1 | 4) => {
  const failure = await pos.jspm_print(text, type, 'label')
  if (failure) toast.error(failure, 3000)
}

/** Prints the label of a parcel. */
export async function print_kavo_label(order_id: string): Promise<void> {
  const reply = await service.post<{ bt_print: string }>('print_kavo_label', { order_id }, { busy: true })
  if (!reply.ok) return explain(reply)
  const label = reply.bt_print ?? ''
  await (appPlugin('BTPrinter') ? onBluetooth(label) : onLabelPrinter(label, 1))
}

/** Prints the label of the courier's waybill. In the app, staff are only told to use a computer with a label printer. */
async function on_prnt_label_kavo_click(): Promise<void> {
  const order = shownOrder()
  if (!order) return
  const reply = await service.post<{ bt_print: string }>('prnt_label_kavo', { order_id: order.id }, { busy: true })
  if (reply.ok) await onLabelPrinter(reply.bt_print ?? '', 4)
  else explain(reply)
}

export const labelsRows: Row[] = [
  ['click', '#prnt_label', () => shownOrder() && print_kavo_label(shownOrder()!.id)],
  ['click', '#prnt_label_kavo', on_prnt_label_kavo_click],
]
