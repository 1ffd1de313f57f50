import { html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { pos } from '../pos.ts'
import { chosenPrinter, showDesktopPrinters } from './desktop-printers.ts'
import type { Health, Road } from './printer.ts'
import { printers } from './printers.ts'

const none: Health = { ready: false, text: ['尚未選擇收據打印機', 'No receipt printer selected'] }

/** The kinds of printers that receipts go to in the app, as far as they are attached. */
export const receipt_roads = (): Road[] => ['star', 'sunmi']

/** The state of the printers that get receipts: in a browser USB or network, in the app all that are attached. */
function inUse(): Health[] {
  const { usb, network } = printers
  const desktop = pos.getplatform() === 'browser'
  const healths = desktop
    ? [(chosenPrinter() > '0' ? usb : network).health()]
    : pos.receipt_roads().map((road) => printers[road].health())
  const known = healths.filter((health) => !!health)
  return known.length ? known : [none]
}

/**
 * Shows whether receipts will print, in the dialog of the printers and on the button that opens it. Each driver calls this
 * when something about its printer has changed.
 */
export function show_printers(): void {
  const healths = inUse()
  put(
    el('printer_health'),
    html`${healths.map(({ ready, text }) => html`<p class="${ready && 'ready'}">${both(...text)}</p>`)}`,
  )
  const ready = healths.every((health) => health.ready)
  for (const entry of all('#starprnt, #mpop')) {
    entry.classList.toggle('success_badge', ready)
    entry.classList.toggle('warning_badge', !ready)
  }
  if (pos.getplatform() === 'browser') showDesktopPrinters()
}
