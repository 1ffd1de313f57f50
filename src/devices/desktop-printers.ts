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
import { keepAsking } from './printer.ts'
import { hasManager, installedPrinters, lists, managerStatus, on_jspm_status_changed, printerOf } from './usb/driver.ts'

/**
 * The printer for receipts, as in `select_printer`. If none is chosen, it is the network printer, once that has an address.
 * The page of the parcel lockers has only the network printer, and ignores what the till on the same computer has chosen.
 */
export const chosenPrinter = (): string =>
  document.querySelector('.class_localprint') ? store.get('select_printer') || (store.has('staripadd') ? '0' : '') : '0'

/** A host, with a port if need be; nothing that could lead a request elsewhere. */
const isAddress = (text: string) => /^([\w-]+(\.[\w-]+)*|\[[\da-f:]+\])(:\d{1,5})?$/i.test(text)

/** Fills a list of printers. The chosen one is in it even while it isn't connected. */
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

/** Printers of the computer need the print manager. Without it, this shows how to get it, and gives false. */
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
  // If the shop lacks the page library for the print manager, staff needn't install the manager.
  show('.localprint_err', closed && hasManager())
  show('.class_localprint', !closed)
  return !closed
}

/** Shows the chosen printer, and those that can be chosen. */
export function showDesktopPrinters(): void {
  const chosen = chosenPrinter()
  for (const radio of all<HTMLInputElement>('[name=select_printer]')) radio.checked = radio.value === chosen
  show('#web_printer_ip', chosen === '0')
  show('#installedPrinters', showManager() && chosen > '0')
  setText('#saveip', store.get('staripadd'))
  fillList('receipt')
  fillList('label')
}

function choose_printer({ value }: HTMLInputElement): void {
  store.set('select_printer', value)
  pos.show_printers()
}

function choose_installed_printer({ id, value }: HTMLInputElement): void {
  store.set(id as 'installedPrinterName', value)
  pos.show_printers()
}

/**
 * Stores the address of the network printer, and prints a first page there. An empty address removes the printer. If the
 * page doesn't print, the dialog stays open and says why.
 */
async function on_connect_star_click(): Promise<void> {
  const address = el('staripadd').value.trim()
  if (address ? !isAddress(address) : !store.has('staripadd'))
    return toast.error(t('請輸入IP地址', 'Please enter IP address'), 3000)
  if (address) store.set('staripadd', address)
  else store.remove('staripadd')
  pos.show_printers()
  const failure = address && (await onSendKanji())
  if (!failure) modal.close('printers')
}

/** Shows the printers as they were chosen last, and finds out whether the network printer works. */
export function restore_network_printer(): void {
  if (pos.getplatform() !== 'browser') return
  fillPair('staripadd', store.get('staripadd'))
  pos.show_printers()
  check_printer()
  keepAsking(check_printer)
}

function check_printer(): void {
  if (chosenPrinter() === '0' && store.has('staripadd')) checkNetworkPrinter()
}

/** Reads the list of printers again: the print manager doesn't report newly installed ones. */
function on_starprnt_click(): void {
  check_printer()
  on_jspm_status_changed()
}

export const desktopPrinterRows: Row[] = [
  ['click', '#starprnt', on_starprnt_click],
  ['change', '[name=select_printer]', choose_printer],
  ['change', '#installedPrinterName, #installedPrinterName1', choose_installed_printer],
  ['click', '#connect_star', on_connect_star_click],
  ['Enter', '#staripadd, #staripadds', on_connect_star_click],
]
