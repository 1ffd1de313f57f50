import { settings } from '../installation.ts'
import { fillPair } from '../lib/page/fields.ts'
import { html, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el, setText, show } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { checkNetworkPrinter, onSendKanji } from './network/driver.ts'
import { installedPrinters, lists, managerStatus, printerOf } from './usb/driver.ts'

/**
 * What prints receipts: without a choice, the network printer that has an address. A page that offers no other prints
 * there, whatever the till on the same computer does.
 */
export const choice = (): string =>
  document.querySelector('.class_localprint') ? store.get('select_printer') || (store.has('staripadd') ? '0' : '') : '0'

/** A host, with a port if need be; nothing that could lead a request elsewhere. */
const isAddress = (text: string) => /^([\w-]+(\.[\w-]+)*|\[[\da-f:]+\])(:\d{1,5})?$/i.test(text)

/** Of a list of printers the chosen one stays in sight even while it isn't there. */
function fillList(list: keyof typeof lists): void {
  const select = el<HTMLSelectElement>(lists[list])
  const names = [...new Set([...installedPrinters(), printerOf(list)])].filter(Boolean)
  if (
    names.join('\n') !==
    all<HTMLOptionElement>(`#${lists[list]} option`)
      .map(({ value }) => value)
      .join('\n')
  ) {
    put(select, html`${names.map((name) => html`<option value="${name}">${name}</option>`)}`)
  }
  select.value = printerOf(list)
}

/** Without a print manager there is only the way to get one. Answers whether printers of the computer can be chosen. */
function showManager(): boolean {
  const status = managerStatus()
  const hint = [
    '如需要使用本地打印(USB)，請先下載(建議選擇Ver.5)及安裝! ',
    'If you must utilize USB for local printing, please download and install version 5 first! ',
  ] as const
  const link =
    settings.print_manager_download &&
    html`<a href="${settings.print_manager_download}" target="_blank" rel="noopener">${both('下載', 'Download')}</a>`
  const texts = [html``, html`${both(...hint)}${link}`, html`JSPM has blocked this website!`]
  for (const notice of all('.localprint_err')) put(notice, texts[status] ?? html``)
  const closed = status === 1 || status === 2
  show('.localprint_err', closed)
  show('.class_localprint', !closed)
  return !closed
}

/** Brings the controls in line with what is chosen, and with the printers that can be. */
export function showDesktopPrinters(): void {
  const chosen = choice()
  for (const radio of all<HTMLInputElement>('[name=select_printer]')) radio.checked = radio.value === chosen
  show('#web_printer_ip', chosen === '0')
  show('#installedPrinters', showManager() && chosen > '0')
  setText('#saveip', store.get('staripadd'))
  fillList('receipt')
  fillList('label')
}

/** Only the staff's choice is kept: nothing that prints changes it. */
function choose_printer({ value }: HTMLInputElement): void {
  store.set('select_printer', value)
  pos.show_printers()
}

function choose_installed_printer({ id, value }: HTMLInputElement): void {
  store.set(id as 'installedPrinterName', value)
  pos.show_printers()
}

/**
 * Keeps the address of the network printer and prints a first page there; an empty one is forgotten. What goes wrong
 * stays in sight.
 */
async function on_connect_star_click(): Promise<void> {
  const address = el('staripadd').value.trim()
  if (address && !isAddress(address)) return toast.error(t('請輸入IP地址', 'Please enter IP address'), 3000)
  if (address) store.set('staripadd', address)
  else store.remove('staripadd')
  pos.show_printers()
  const failure = address && (await onSendKanji())
  if (!failure) modal.close('printers')
}

/** What prints here is as it was left, and is asked now and then how it is. */
export function restore_network_printer(): void {
  if (pos.getplatform() !== 'browser') return
  fillPair('staripadd', store.get('staripadd'))
  pos.show_printers()
  check_printer()
  setInterval(() => document.visibilityState === 'visible' && check_printer(), 10_000)
}

/** Asks the network printer how it is, if that is where receipts go; the print manager tells by itself. */
function check_printer(): void {
  if (choice() === '0' && store.has('staripadd')) checkNetworkPrinter()
}

export const desktopPrinterRows: Row[] = [
  ['click', '#starprnt', check_printer],
  ['change', '[name=select_printer]', choose_printer],
  ['change', '#installedPrinterName, #installedPrinterName1', choose_installed_printer],
  ['click', '#connect_star', on_connect_star_click],
  ['Enter', '#staripadds', on_connect_star_click],
]
