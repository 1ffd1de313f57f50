import type { Heard } from '../display/messages.ts'
import { settings } from '../installation.ts'
import { html, put } from '../lib/page/html.ts'
import { el, setText, show } from '../lib/page/page.ts'
import { drawLines, fetchCart, makeRoom, showBuyer } from './cart.ts'
import { link } from './link.ts'
import { picture, steps } from './member-steps.ts'
import { merchant } from './merchant.ts'
import { endThanks } from './notices.ts'
import { closePopup, labels, popup } from './popup.ts'
import { reactions } from './reactions.ts'
import { parts } from './view.ts'

const sums = html`
  <div class="sum" id="odiscount_area"></div>
  <div class="sum off" id="discount_area" hidden></div>
  <div class="sum" id="gpt_area" hidden><span>獲取積分 <small lang="en">Points earned</small></span><span class="num">+<span class="agpt_val"></span>pt</span></div>
  <div class="sum" id="upt_area" hidden><span>使用積分 <small lang="en">Points used</small></span><span class="num">-<span class="aupt_val"></span>pt</span></div>`

/** The display of older sales screens has fewer amounts, and a link to the catalogue. */
export function drawOlderPage(): void {
  put(el('price_option_area'), sums)
  show('#to_catalogue')
}

/** The totals come with the message and are shown at once; the lines, the discount and the saving are fetched. */
async function showOlderSale(message: Heard): Promise<void> {
  endThanks(message)
  showBuyer(message, 5)
  setText('#nowpt', message.now_pt)
  setText('#grandtotal', `$ ${message.grand_total}`)
  setText('.agpt_val', message.agpt)
  setText('.aupt_val', message.aupt)
  // Tills send “0.0” for no points. If they send nothing, the row is shown.
  show('#gpt_area', message.agpt === '' || Number(message.agpt) !== 0)
  show('#upt_area', message.aupt !== '0.0')
  show('#discount_area', Number(message.discount) > 0)
  makeRoom(message)
  const view = await fetchCart(message)
  if (!view) return
  drawLines(parts(view.carthtml))
  put(el('discount_area'), html`${parts(view.discount_area_html)}`)
  put(el('odiscount_area'), html`${parts(view.odiscount_area_html)}`)
  show('#odiscount_area', !!el('odiscount_text').textContent)
  makeRoom(message)
}

/** The merchant's own address on the main site. */
const ownSite = (): string => `${merchant().name}.${settings.mainDomain || location.hostname}`

const olderSteps: Partial<typeof steps> = {
  joinPicture: () =>
    settings.mainDomain
      ? picture(`https://${ownSite()}/images/logo_l.png`, 150, 30)
      : picture(merchant().logo, 150, 100),
  askAccount() {
    popup({
      title: '出示會員卡',
      en: 'Show your member card, or type your email',
      text: html`您可以打開<mark>手機上的電子會員卡</mark><br>或直接在下方輸入會員ID/電郵地址`,
      field: ['請輸入會員ID 或 電郵地址', 'Member ID or email'],
      confirm: labels.send,
      cancel: labels.cancel,
      answered: steps.sendAccount,
      cancelled: closePopup,
    })
  },
  signUp() {
    popup({
      title: `註冊 ${merchant().shownName} 會員!`,
      en: 'Join with your phone',
      text: html`請用手機掃描以下 QR Code 註冊<br><mark>https://${ownSite()}/signup</mark><br>只需填寫Email及設置一個新的登入密碼即可!<br>或者使用facebook帳號直接登入就可!`,
      picture: picture(merchant().logo, 200, 80),
    })
  },
}

/** The display of the older sales screens: their key, their messages, their sums. */
export function speakOlder(): void {
  Object.assign(steps, olderSteps)
  link.key = settings.realtimeKeyOld
  link.password = async () => ''
  link.reactions = {
    ...reactions,
    success_msg: undefined,
    cartlines: undefined,
    cartupdate: showOlderSale,
  }
}
