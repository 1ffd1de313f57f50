import { isEnter, pos, type Row } from '../pos.ts'
import { starHandlers } from './star/handlers.ts'
import { sunmiHandlers } from './sunmi/handlers.ts'

const printerHandlers: Row[] = [
  ['click', '#starprnt', 'check_printer'],
  ['change', '[name=select_printer]', 'choose_printer'],
  ['change', '#installedPrinterName, #installedPrinterName1', 'choose_installed_printer'],
  ['click', '#connect_star', 'on_connect_star_click'],
  ['keyup', '#staripadds', (_, event) => isEnter(event) && pos.on_connect_star_click()],
  ['click', '#print_again', 'print_again'],
  ['click', '#forget_unprinted', 'forget_unprinted'],
]

export const devicesHandlers: Row[] = [...printerHandlers, ...starHandlers, ...sunmiHandlers]
