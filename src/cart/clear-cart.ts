import { english } from '../checkout/method-names.ts'
import { cashWithChange, changeOf, confirmed, givenByHand, hasGivenByHand } from '../checkout/payment.ts'
import { el } from '../lib/page/page.ts'
import { agreed, agreedAllTheSame } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'
import { changeCart, drawAnew, replaceCart, together } from '../sale/cart.ts'
import { paidWithPoints } from '../sale/points.ts'
import { changeSale, sale } from '../sale/sale.ts'
import { taps } from '../sale/taps.ts'
import { mayBecome, withoutUnpaid } from '../sale/unplaced.ts'

/** Empties the cart and ends the sale. */
export function cleancart(type: 0 | 1 = 0): void {
  taps.settleAll()
  together(() => {
    replaceCart({})
    pos.end_sale(type)
  })
  if (el('sync_stock').value === '1') pos.download_product()
}

/** What staff have to refund. The till can't know whether the customer has paid the rest already, or got change. */
function refund(): string {
  const { payment } = sale
  if (!hasGivenByHand(payment)) return ''
  const ways = Object.entries(givenByHand(confirmed(payment)))
  const paid = ways.map(([way, amount]) => `${t(way, english(way))} $${Number(amount).toFixed(2)}`).join(' + ')
  const isSure = !payment.whole && !(cashWithChange in payment.given) && !changeOf(payment)
  const but = isSure ? '' : t('（只退實收的金額，並減去已找續的）', ' (only what was really paid, less any change)')
  return t(`請先退回顧客已付的款項：${paid}${but}。\n`, `First refund what the customer has paid: ${paid}${but}.\n`)
}

/** Staff first refund what credit or the terminal has paid. If the order was sent before, `mayBecome` asks about that instead. */
const mayClear = (): Promise<boolean> =>
  mayBecome({}, async () => {
    if (pos.warn_of_taken_money(false)) return false
    const back = refund()
    const question = t('是否要清空購物車的內容嗎？', 'Do you want to clear the contents of your shopping cart?')
    if (!(await (back ? agreedAllTheSame : agreed)(back + question))) return false
    if (back) pos.reset_payment()
    return true
  })

export const on_cleancart_click = (): Promise<void> =>
  pos.scan_for_next(mayClear, () => {
    pos.forget_early_scans()
    pos.cleancart()
  })

/** Removes the returned goods, and with `type` 1 also what the member pays for with points. */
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
