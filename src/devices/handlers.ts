import { isEnter, pos, type Row } from '../pos.ts'
import { mirrorLabelQuantity, printChosenLabel } from './labels.ts'
import { starHandlers } from './star/handlers.ts'
import { sunmiHandlers } from './sunmi/handlers.ts'

const printerHandlers: Row[] = [
  ['click', '#starprnt', 'check_printer'],
  ['change', '[name=select_printer]', 'choose_printer'],
  ['change', '#installedPrinterName, #installedPrinterName1', 'choose_installed_printer'],
  ['click', '#connect_star', 'on_connect_star_click'],
  ['keyup', '#staripadds', (_, event) => isEnter(event) && pos.on_connect_star_click()],
  ['click', '#set_eco', 'on_set_eco_click'],
  ['click', '#print_again', 'print_again'],
  ['click', '#forget_unprinted', 'forget_unprinted'],
]

const labelHandlers: Row[] = [
  ['click', '.print_label', 'on_print_label_click'],
  ['click', '#print_label_btn', (button) => printChosenLabel(button)],
  ['click', '#print_label_wholesale_btn', (button) => printChosenLabel(button, '7')],
  ['input change', '#print_label_qty, #print_label_qtys', mirrorLabelQuantity],
]

export const devicesHandlers: Row[] = [...printerHandlers, ...labelHandlers, ...starHandlers, ...sunmiHandlers]
