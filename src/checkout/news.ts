import { t } from '../lib/page/texts.ts'
import { productNames } from '../products/names.ts'
import { currentCart, isGift } from '../sale/cart.ts'
import { sale } from '../sale/sale.ts'
import { saleWork } from '../sale/sale-work.ts'
import { unplacedOrder } from '../sale/unplaced.ts'

const total = (): string => Number(sale.totals?.grand).toFixed(2)

const gifts = (): string =>
  Object.values(currentCart())
    .filter(isGift)
    .map((line) => `${t(...productNames(line))} × ${line.item_qty}`)
    .join(t('、', ', '))

/**
 * Notes what staff see when they place the order. The function that comes back tells what has changed since: the total,
 * the gifts, or prices that the service hasn't confirmed.
 */
export function newsOfSale(): () => string {
  const [before, given] = [total(), gifts()]
  return () => {
    // An unplaced order is sent again as it was paid, so new totals don't matter.
    if (unplacedOrder()) return ''
    const now = gifts()
    return [
      total() !== before &&
        t(`總額現為 $${total()}（之前為 $${before}）。`, `The total is now $${total()} (it was $${before}).`),
      now !== given &&
        (now
          ? t(`贈品現為：${now}。`, `The gifts are now: ${now}.`)
          : t('現在沒有贈品。', 'There are no gifts any more.')),
      saleWork.isPostponed('prices') &&
        t(
          `未能向服務確認價格，總額 $${total()} 和贈品可能不正確。`,
          `The service did not confirm the prices. The total of $${total()} and the gifts may be wrong.`,
        ),
    ]
      .filter(Boolean)
      .join('\n')
  }
}
