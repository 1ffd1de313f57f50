import { moneyKeys } from '../charges/ledger.ts'
import { parsed } from '../lib/lists.ts'
import { atRest } from '../lib/one-at-a-time.ts'
import { coverPage, dialog } from '../lib/page/dialog.ts'
import { html } from '../lib/page/html.ts'
import { all } from '../lib/page/page.ts'
import { typed } from '../lib/page/presses.ts'
import { both } from '../lib/page/texts.ts'
import { screen, session } from '../lib/store/store.ts'
import { op, type Row, run } from '../pos.ts'
import { hasGoods } from '../sale/cart.ts'
import type { Cart } from '../sale/types.ts'

/** Each tab says here that it sells now. The others are covered then. */
const openChannel = () => new BroadcastChannel(`${screen.mark}sales screen`)

/** Waits for the work of this tab, which would be lost. After the reload, the change of the last sale is still shown. */
async function reloadAtRest(): Promise<void> {
  await atRest()
  location.reload()
}

/**
 * All tabs of a browser share the stored cart, but each page has its own payment under way. So only the tab that was
 * opened last sells. If another tab has sent an order already, it still finishes that.
 */
export function sell_in_one_tab(): void {
  const tabs = openChannel()
  let elsewhere = false
  tabs.onmessage = ({ data }) => {
    if (elsewhere) return
    if (data === 'does another tab sell?') return tabs.postMessage('')
    elsewhere = true
    // Nobody can answer a question under the cover, and an order would wait for it.
    for (const cancel of all('.modal-overlay .btn-cancel')) cancel.click()
    coverPage(
      both('銷售畫面已在另一個分頁打開。', 'The sales screen was opened in another tab.'),
      html`<button class="primary" id="sell_here">${both('在此繼續', 'Continue here')}</button>`,
    )
    ;(document.activeElement as HTMLElement | null)?.blur()
    // A code must go nowhere here.
    Object.assign(typed, { code: () => {}, text: undefined })
    run([op.leave_terminal, op.leave_mirror])
  }
  window.addEventListener('storage', ({ key, newValue }) => {
    if (elsewhere) return
    // Staff have signed out in another tab, on the page of the parcel lockers: nobody may sell here under their name.
    if (key === `${screen.mark}getToken`) return void reloadAtRest()
    // A payment that began in the other tab may end only now.
    if (moneyKeys.some((one) => key === screen.mark + one)) run([op.show_open_charges, op.show_payment])
    if (key !== `${screen.mark}show_cart_data`) return
    const cart = parsed<Cart>(newValue)
    // The other tab has emptied the cart, since the service took its order: nobody may sell the same goods here again.
    if (cart && !hasGoods(cart)) {
      session.set('loads_itself', 1)
      reloadAtRest()
    } else run([op.cart_changed, op.update_cart])
  })
  // Staff may have chosen another tab while this one loaded itself anew.
  tabs.postMessage(session.has('loads_itself') ? 'does another tab sell?' : '')
  session.remove('loads_itself')
}

/**
 * Goes on in a covered tab. It may still have an order on its way. The other tab is covered before that ends: it would
 * load itself anew then, and take over again.
 */
async function sellHere(button: HTMLElement): Promise<void> {
  button.closest('.modal-overlay')!.remove()
  openChannel().postMessage('')
  dialog.showPreloader()
  await atRest('order')
  location.reload()
}

export const oneTabRows: Row[] = [['click', '#sell_here', sellHere]]
