/*
 * Maps each `Road` to the driver that serves it, so that code holding a job finds its printer by
 * the job's road.
 */
import { t } from '../lib/page/texts.ts'
import { bluetoothDriver } from './bluetooth/driver.ts'
import { networkDriver } from './network/driver.ts'
import { noPrinter, type Printer, type Road } from './printer.ts'
import { starDriver } from './star/driver.ts'
import { olderStarDriver } from './star/older-driver.ts'
import { usbDriver } from './usb/driver.ts'

/**
 * Answers each job with a reason instead of null, so a receipt sent here counts as failed.
 */
export const nowhere: Printer = {
  health: () => null,
  print: async (jobs) => jobs.map(() => t(...noPrinter)),
}

export const printers: Record<Road, Printer> = {
  usb: usbDriver,
  network: networkDriver,
  // Replaced in apps that have its plug-in: no other till loads its driver.
  sunmi: nowhere,
  star: starDriver,
  older_star: olderStarDriver,
  bluetooth: bluetoothDriver,
  none: nowhere,
}
