import { t } from '../lib/page/texts.ts'
import { bluetoothDriver } from './bluetooth/driver.ts'
import { networkDriver } from './network/driver.ts'
import type { Printer, Road } from './printer.ts'
import { starDriver } from './star/driver.ts'
import { olderStarDriver } from './star/older-driver.ts'
import { usbDriver } from './usb/driver.ts'

export const nowhere: Printer = {
  health: () => null,
  print: async (jobs) => jobs.map(() => t('沒有打印機可用，請選擇打印機', 'No printer selected. Please choose one.')),
}

/** The driver of each road. */
export const printers: Record<Road, Printer> = {
  usb: usbDriver,
  network: networkDriver,
  // Replaced on a Sunmi terminal: no other till loads its driver.
  sunmi: nowhere,
  star: starDriver,
  older_star: olderStarDriver,
  bluetooth: bluetoothDriver,
  none: nowhere,
}
