import { parsed } from '../lib/lists.ts'
import { atRest } from '../lib/one-at-a-time.ts'
import { append, html } from '../lib/page/html.ts'
import { both } from '../lib/page/texts.ts'
import { screen } from '../lib/store/store.ts'
import { op, type Row, run } from '../pos.ts'
import { hasGoods } from '../sale/cart.ts'
import type { Cart } from '../sale/types.ts'

const money = ['voucher_array', 'use_macaupass_ecr_payment_array', 'open_charges']

/** Once what this tab has begun is over. What stays of the customer before is the change to give. */
async function beginAnew(): Promise<void> {
  await atRest()
  location.reload()
}

/**
 * All tabs of a browser share the cart, but its member, discounts and payment stand on each page alone. So only the
 * tab opened last sells. An order that another one has sent already is still finished there.
 */
export function sell_in_one_tab(): void {
  const tabs = new BroadcastChannel(`${screen.mark}sales screen`)
  let elsewhere = false
  tabs.onmessage = () => {
    if (elsewhere) return
    elsewhere = true
    append(
      document.body,
      html`<div class="modal-overlay modal-confirm-html"><div class="modal-box" role="alertdialog" aria-modal="true">
        <p>${both('銷售畫面已在另一個分頁打開。', 'The sales screen was opened in another tab.')}</p>
        <div class="modal-actions"><button class="primary" id="sell_here">${both('在此繼續', 'Continue here')}</button></div>
      </div></div>`,
    )
    ;(document.activeElement as HTMLElement | null)?.blur()
    run([op.leave_terminal, op.leave_mirror])
  }
  // A reader's code doesn't reach what is covered, and its Enter presses no button.
  const swallow = (event: Event) => elsewhere && event.stopImmediatePropagation()
  for (const type of ['keydown', 'keyup']) window.addEventListener(type, swallow, true)
  window.addEventListener('storage', ({ key, newValue }) => {
    if (elsewhere) return
    // Who works here has signed out beside the parcel lockers: nobody else may sell on this page.
    if (key === `${screen.mark}getToken`) return void beginAnew()
    // Money that was asked for there may arrive after this page was opened.
    if (money.some((one) => key === screen.mark + one)) run([op.show_open_charges, op.show_payment])
    if (key !== `${screen.mark}show_cart_data`) return
    const cart = parsed<Cart>(newValue)
    // The order that the other tab had sent stands.
    if (cart && !hasGoods(cart)) beginAnew()
    else run([op.cart_changed, op.update_cart])
  })
  tabs.postMessage('')
}

export const oneTabRows: Row[] = [['click', '#sell_here', () => location.reload()]]
