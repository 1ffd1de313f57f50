/*
 * Switches the till between eco mode and receipt printing. The field `sel_eco` holds '1' for eco
 * and '0' for receipts. A click reads that field, stores the opposite and applies it, while a
 * restore applies the stored choice without writing it again.
 */
import { html, icon, put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import type { Row } from '../pos.ts'

/** In eco mode a sale prints no receipt, but a Star printer still opens its drawer. */
function useEcoMode(eco: boolean): void {
  el('sel_eco').value = eco ? '1' : '0'
  put(
    el('set_eco'),
    eco
      ? html`${icon('leaf')}${both('環保模式 (現在設置)', 'Eco mode (set now)')}`
      : html`${icon('receipt')}${both('收據打印模式 (現在設置)', 'Receipt printing mode (set now)')}`,
  )
  toast.info(
    eco
      ? t('現時打印設置: 環保模式!', 'Current print setting: Eco mode!')
      : t('現時打印設置: 收據打印!', 'Current print settings: receipt printing!'),
    1000,
  )
}

function on_set_eco_click(): void {
  // Only '0' turns eco mode on; with any other value the click goes back to receipts.
  const eco = el('sel_eco').value === '0'
  store.set('sel_eco', eco ? '1' : '0')
  useEcoMode(eco)
}

export function restore_eco_mode(): void {
  // Without a stored choice the page stays as it is, and no toast appears.
  if (store.has('sel_eco')) useEcoMode(store.get('sel_eco') === '1')
}

export const ecoRows: Row[] = [['click', '#set_eco', on_set_eco_click]]
