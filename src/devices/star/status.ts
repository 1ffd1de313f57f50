import type { Health } from '../printer.ts'
import type { StarPrinterStatus } from './plugin.ts'

type Line = readonly [zh: string, en: string]

/** The lines of the printer's section, by the element that shows each. */
export function statusLines(status: StarPrinterStatus, reader: boolean | undefined): Record<string, Line> {
  const cover: Line = status.coverOpen ? ['❌ 機蓋打開', '❌ Cover open'] : ['✅ 機蓋正常', '✅ Cover closed']
  const paused: Line = status.offline
    ? ['（打印機暫停列印 / 請檢查錯誤燈號）', ' (printing paused: check the error light)']
    : ['', '']
  return {
    printerCover: [cover[0] + paused[0], cover[1] + paused[1]],
    printerPaper: status.paperEmpty
      ? ['❌ 沒紙', '❌ Out of paper']
      : status.paperNearEmpty
        ? ['⚠️ 紙張即將用盡', '⚠️ Paper nearly used up']
        : ['✅ 紙正常', '✅ Paper in place'],
    cashDrawer:
      status.drawerOpen || status.drawerSignal
        ? ['❌ 抽屜打開', '❌ Drawer open']
        : ['✅ 抽屜關閉', '✅ Drawer closed'],
    barcodeReader:
      reader === undefined
        ? ['', '']
        : reader
          ? ['✅ Barcode 已連接', '✅ Barcode reader connected']
          : ['❌ Barcode 已斷開', '❌ Barcode reader disconnected'],
  }
}

/** Whether the printer will print, and if not, what to do about it. */
export function starHealth(status: StarPrinterStatus): Health {
  const trouble: Line | undefined = status.coverOpen
    ? ['Star 打印機機蓋打開', 'The Star printer is open']
    : status.paperEmpty
      ? ['Star 打印機沒紙', 'The Star printer is out of paper']
      : status.offline
        ? ['Star 打印機暫停列印，請檢查錯誤燈號', 'The Star printer is paused: check its error light']
        : undefined
  return { ready: !trouble, text: trouble ?? ['Star 打印機已就緒', 'The Star printer is ready'] }
}
