/*
 * Lets staff pick a paired Bluetooth printer and connect to it. Opening the printers dialog asks
 * the plug-in for its list and fills the select; the connect button then sends the chosen name.
 * The outcome lands in the session's `btprinter`, which the driver reads for the printer's state,
 * and `pos.show_printers` runs after that.
 */
import { html, put } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { t } from '../../lib/page/texts.ts'
import { toast } from '../../lib/page/toast.ts'
import { session } from '../../lib/store/store.ts'
import { pos, type Row } from '../../pos.ts'
import { appPlugin } from '../bridge.ts'
import { reason } from '../log.ts'
import { ask, noteConnected } from './driver.ts'

/** Every third entry of the plug-in's list is a device's name; its address follows. */
export function devices(list: unknown): { name: string; address: string }[] {
  const entries = Array.isArray(list) ? list.map(String) : []
  // For `['P1', 'A1', 'K1', 'P2', 'A2', 'K2']`, entries 0 and 3 are names, giving P1 with A1 and
  // P2 with A2.
  return entries.flatMap((name, at) => (at % 3 === 0 ? { name, address: entries[at + 1] ?? '' } : []))
}

export function offer_bluetooth(): void {
  el('c_btprnt').hidden = !appPlugin('BTPrinter')
}

/** Lists the printers that this device was paired with. */
async function on_btprnt_click(): Promise<void> {
  if (el('c_btprnt').hidden) return
  const choice = el<HTMLSelectElement>('btpPrinter')
  // A failed call counts as an empty list, so the old options go and both controls are disabled.
  const found = await ask('list').then(devices, (error) => {
    toast.error(t(`藍芽: ${reason(error)}`, `Bluetooth: ${reason(error)}`), 4000)
    return []
  })
  put(choice, html`${found.map(({ name, address }) => html`<option value="${name}">${name} (${address})</option>`)}`)
  if (found.some(({ name }) => name === session.get('btprinter'))) choice.value = session.get('btprinter')
  choice.disabled = el<HTMLButtonElement>('connect_bt').disabled = !found.length
}

async function on_connect_bt_click(button: { disabled: boolean }): Promise<void> {
  const name = el<HTMLSelectElement>('btpPrinter').value
  if (!name || button.disabled) return
  // `ask` may wait up to ten seconds, and a second tap in that time must not start another
  // attempt.
  button.disabled = true
  try {
    await ask('connect', name)
    noteConnected(name)
    toast.success(t(`已連接藍芽打印機: ${name}`, `Connected to the Bluetooth printer ${name}`))
  } catch (error) {
    session.remove('btprinter')
    toast.error(
      t(`未能連接藍芽打印機: ${reason(error)}`, `No connection to the Bluetooth printer: ${reason(error)}`),
      4000,
    )
  }
  button.disabled = false
  pos.show_printers()
}

export const bluetoothConnectionRows: Row[] = [
  ['click', '[data-dialog=printers], #btprnt', on_btprnt_click],
  ['click', '#connect_bt', on_connect_bt_click],
]
