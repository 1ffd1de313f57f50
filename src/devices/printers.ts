import { t } from '../lib/texts.ts'
import { bluetoothPrinter } from './bluetooth/printer.ts'
import { networkPrinter } from './network/printer.ts'
import type { Printer, Road } from './printer.ts'
import { starDriver } from './star/driver.ts'
import { olderStarDriver } from './star/older.ts'
import { sunmiDriver } from './sunmi/driver.ts'
import { usbPrinter } from './usb/printer.ts'

const nowhere: Printer = {
  health: () => null,
  print: async (jobs) => jobs.map(() => t('沒有打印機可用，請選擇打印機', 'There is no printer for it: choose one')),
}

/** The driver of each road. */
export const printers: Record<Road, Printer> = {
  usb: usbPrinter,
  network: networkPrinter,
  sunmi: sunmiDriver,
  star: starDriver,
  older_star: olderStarDriver,
  bluetooth: bluetoothPrinter,
  none: nowhere,
}
