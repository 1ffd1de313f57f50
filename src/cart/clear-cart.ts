import { el } from '../lib/page/page.ts'
import { agreed } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { changeCart, drawAnew, replaceCart, together } from '../sale/cart.ts'
import { paidWithPoints } from '../sale/points.ts'
import { mayBecome, withoutUnpaid } from '../sale/refused.ts'
import { changeSale } from '../sale/sale.ts'
import { taps } from '../sale/taps.ts'

/** Empties the cart and ends the sale. */
export function cleancart(type: 0 | 1 = 0): void {
  taps.settleAll()
  together(() => {
    replaceCart({})
    pos.end_sale(type)
  })
  if (el('sync_stock').value === '1') pos.download_product()
}

/** Asks about paid goods first: their payments can't be refunded here while the order may exist. */
const mayClear = (): Promise<boolean> =>
  mayBecome({}, async () => {
    const question = t('是否要清空購物車的內容嗎？', 'Do you want to clear the contents of your shopping cart?')
    return !pos.warn_of_taken_money() && agreed(question)
  })

export const on_cleancart_click = (): Promise<void> =>
  pos.scan_for_next(mayClear, () => {
    pos.forget_early_scans()
    pos.cleancart()
  })

/** Ends the return of an order. With 1, lines that were paid with points are removed too. */
export function remove_return_product(type: 0 | 1 = 0): void {
  together(() => {
    changeSale({ returnOf: '0', otherFee: '0', beforeReturn: undefined })
    changeCart((cart) =>
      withoutUnpaid(cart, (line, key) => key.startsWith('B-') || (type === 1 && paidWithPoints(line))),
    )
    drawAnew()
  })
}

export const clearCartRows: Row[] = [['click', '#cleancart', on_cleancart_click]]
