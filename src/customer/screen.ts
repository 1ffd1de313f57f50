/*
 * Gathers what the customer-facing pages share. `customerPage` holds the page names, the service
 * address, the operations and the event rows, which join those of navigation, full screen, keypad
 * and popups with two of this screen's own. Two further functions adapt a page's markup: one puts
 * in the merchant's logo and name, the other takes out browser controls.
 */
import { goEasyOTP } from '../display/link.ts'
import { goeasyconnfail, mark_link } from '../display/link-state.ts'
import { keypadRowsFor } from '../input/keypad.ts'
import { settings } from '../installation.ts'
import { all, setText } from '../lib/page/page.ts'
import { store } from '../lib/store/store.ts'
import type { Row, Screen } from '../pos.ts'
import { fullScreenRows } from '../shell/full-screen.ts'
import { navigationRows } from '../shell/navigation.ts'
import { leave_main_site } from '../shell/platform.ts'
import { withoutSale } from '../staff-page.ts'
import { atSalesScreen, merchant } from './merchant.ts'
import { popupRows } from './popup.ts'
import { signOutDisplay } from './sign-in.ts'

export function showMerchant(): void {
  const { logo, shownName } = merchant()
  for (const image of all<HTMLImageElement>('img.shop-logo')) image.src = logo
  setText('.shop-name', shownName)
}

export function removeBrowserControlsInApp(): void {
  // Only the value `browser` keeps these controls; with any other they are removed from the page,
  // not just hidden.
  if (atSalesScreen(() => store.get('setdev')) === 'browser') return
  for (const control of all('.browser_only')) control.remove()
}

const rows: Row[] = [
  ...navigationRows,
  ...fullScreenRows,
  ...keypadRowsFor('input.form-control'),
  ...popupRows,
  ['click', '#logout_btn', signOutDisplay],
  // A tap beside the menu for staff closes it.
  [
    'click',
    'body',
    (_, { target }) => {
      const open = document.querySelector('.for-staff[open]')
      // `contains` is also true for the menu itself, so a tap on it or in it leaves it open here.
      if (open && !open.contains(target as Node)) open.removeAttribute('open')
    },
  ],
]

/** What all pages for customers have in common. Their mark keeps what they store apart from a sales screen's. */
export const customerPage: Screen = {
  mark: 'display:',
  pages: { index: 'index_c', login: 'login_c' },
  service: { address: () => settings.api_url_display },
  operations: { ...withoutSale, goEasyOTP, goeasyconnfail, mark_link },
  handlers: rows,
  load: [leave_main_site],
  ready: [],
  deviceReady: [],
}
