import { settings } from '../installation.ts'
import { dialog } from '../lib/page/dialog.ts'
import { type Html, html, put } from '../lib/page/html.ts'
import { all, el } from '../lib/page/page.ts'
import { both, language, option, t } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { english, methodIcon } from './method-names.ts'
import { cash, cashWithChange, credit, giftCertificate, onDelivery, terminal } from './payment.ts'

/** A way to pay. Records name it by its Chinese label. */
export interface Method {
  label: string
  /** Surcharge. */
  cost?: string
  /** The store's own picture of it. */
  picture?: string
  /** The classes and id of the element around the button, and whether it is hidden at first. */
  box?: string
  boxId?: string
  hidden?: boolean
  /** The button's id, if it opens a dialog of its own. */
  id?: string
}

const notForTopUps = '永亨信用卡禮品換購'

const changeButton: Method = { label: cashWithChange, box: 'cashbtn', hidden: true }
const terminalButton: Method = {
  label: terminal,
  id: 'call_macaupass_ecr_pay_macaupass',
  box: 'connected_macaupass_logon call_macaupass_ecr_pay_macaupass',
  hidden: true,
}
const creditButton: Method = {
  label: credit,
  id: 'call_voucher_pay',
  box: 'call_voucher_pay call_macaupass_ecr_pay_macaupass',
}

const attribute = (name: string, value?: string) => value && html` ${name}="${value}"`

function button(method: Method, kind: string): Html {
  const { label, cost = '0', picture, box = '', boxId, hidden, id } = method
  return html`<div class="payment-method ${box}"${attribute('id', boxId)}${hidden && html` hidden`}>
    <button class="${kind}"${attribute('id', id)} datatext="${label}" data-payment_cost="${cost}">
      ${picture && html`<img src="${settings.path_img}page/${picture}" alt="">`}${methodIcon(label)}
      ${both(label, english(label))}
    </button>
  </div>`
}

/** The store's methods; undefined if the login is from an older version. The service writes "no surcharge" in several ways. */
function offered(): Method[] | undefined {
  if (!store.has('addon_payment_way_v2')) return undefined
  const added = Object.entries(store.get('addon_payment_way_v2')).map(([label, way]) => ({
    label,
    picture: way?.payment_img,
    cost: String(Number.parseFloat(way?.payment_cost ?? '') || 0),
  }))
  return [...Object.keys(store.get('payout_way')).map((label) => ({ label })), ...added]
}

/** The login names a picture for each of the store's methods. If the installation has it, it replaces the icon. */
function usePictures(): void {
  for (const [label, file] of Object.entries(store.get('payout_way'))) {
    if (!file) continue
    const picture = new Image()
    picture.alt = ''
    picture.addEventListener('load', () => {
      const icons = all('.payment-method > button > .icon:first-child')
      for (const icon of icons)
        if (icon.parentElement!.getAttribute('datatext') === label) icon.before(picture.cloneNode())
    })
    picture.src = settings.path_payment + (language() ? file.replace(/\.jpg.*/, '_en.jpg') : file)
  }
}

/** Offers the ways to pay in the checkout and for top-ups, and their `labels` where staff record a payment. */
export function show_payment_methods(
  methods = offered(),
  labels = methods && [...methods.map(({ label }) => label), giftCertificate],
  withCredit = store.get('set_ecash') === '1',
): void {
  if (!methods || !labels) {
    dialog.alert(
      t('使用此版本時，請重新登入', 'Please log in again when using this version'),
      t('即將登出', 'About to log out'),
      () => pos.gologin(),
    )
    return
  }
  const onTerminal = { ...terminalButton, hidden: !document.body.matches('.with-terminal') }
  const pick = (method: Method) => button(method, method.id ? 'paylist' : `paylist clickpaylist ${method.box ?? ''}`)
  put(
    el('cart_payment_option'),
    html`${methods.map((method) =>
      method.label === cash ? [pick({ ...method, boxId: 'payallbtn' }), pick(changeButton)] : pick(method),
    )}
    ${pick({ label: onDelivery, boxId: 'donapay' })}${pick({ label: giftCertificate })}
    ${withCredit && pick(creditButton)}
    ${pick(onTerminal)}`,
  )
  const topUp = methods
    .filter(({ label }) => label !== notForTopUps)
    .map((method) => (method.label === cash ? { ...method, boxId: 'voucher_payallbtn' } : method))
  topUp.push({ ...onTerminal, id: `${terminalButton.id}_voucher` })
  put(el('voucher_payment_option'), html`${topUp.map((method) => button(method, 'voucher_pay'))}`)
  usePictures()
  for (const select of all('.payway_select')) {
    put(select, html`${labels.map((label) => option(label, label, english(label)))}`)
  }
}
