import type { Words } from '../../lib/page/texts.ts'
import type { StarPrinterStatus } from '../bridge.ts'
import type { Health } from '../printer.ts'

type Line = readonly [mark: '✅' | '⚠️' | '❌' | '', zh: string, en: string, more?: Words | undefined]

/** The lines of the printer's section, by the element that shows each. */
export function statusLines(status: StarPrinterStatus, reader: boolean | undefined): Record<string, Line> {
  const { coverOpen, paperEmpty, paperNearEmpty, drawerOpen, drawerSignal, offline } = status
  const paused: Words | undefined = offline
    ? ['（打印機暫停列印 / 請檢查錯誤燈號）', ' (printing paused: check the error light)']
    : undefined
  return {
    printerCover: coverOpen ? ['❌', '機蓋打開', 'Cover open', paused] : ['✅', '機蓋正常', 'Cover closed', paused],
    printerPaper: paperEmpty
      ? ['❌', '沒紙', 'Out of paper']
      : paperNearEmpty
        ? ['⚠️', '紙張即將用盡', 'Paper nearly used up']
        : ['✅', '紙正常', 'Paper in place'],
    cashDrawer: drawerOpen || drawerSignal ? ['❌', '抽屜打開', 'Drawer open'] : ['✅', '抽屜關閉', 'Drawer closed'],
    barcodeReader:
      reader === undefined
        ? ['', '', '']
        : reader
          ? ['✅', 'Barcode 已連接', 'Barcode reader connected']
          : ['❌', 'Barcode 已斷開', 'Barcode reader disconnected'],
  }
}

/** Whether the printer will print, and if not, what to do about it. */
export function starHealth(status: StarPrinterStatus): Health {
  const trouble: Health['text'] | undefined = status.coverOpen
    ? ['Star 打印機機蓋打開', 'The Star printer is open']
    : status.paperEmpty
      ? ['Star 打印機沒紙', 'The Star printer is out of paper']
      : status.offline
        ? ['Star 打印機暫停列印，請檢查錯誤燈號', 'The Star printer is paused: check its error light']
        : undefined
  return { ready: !trouble, text: trouble ?? ['Star 打印機已就緒', 'The Star printer is ready'] }
}

/** The whole status in one line, for the people who set a printer up. */
export const statusLine = (status: StarPrinterStatus, reader: boolean | undefined): string =>
  [
    status.offline ? '❌ 離線' : '✅ 在線',
    `蓋：${status.coverOpen ? '開啟' : '關閉'}`,
    `紙：${status.paperEmpty ? '❌ 用完' : status.paperNearEmpty ? '⚠️ 將近用完' : '✅ 正常'}`,
    `櫃桶：${status.drawerOpen ? '開' : '關'}`,
    status.hasError ? '⚠️ 有錯誤' : '正常',
    `Scanner：${reader === undefined ? '未知' : reader ? '已連接' : '未連接'}`,
  ].join('\u3000')
