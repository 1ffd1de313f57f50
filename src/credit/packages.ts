import { settings } from '../installation.ts'
import { isOn, listed, parsed, present } from '../lib/lists.ts'
import { now_currency_price, plainAmount } from '../lib/money.ts'
import { html, icon, put, putList } from '../lib/page/html.ts'
import { all, el, markChosen, show } from '../lib/page/page.ts'
import { both } from '../lib/page/texts.ts'
import { store } from '../lib/store/store.ts'
import { op, pos, type Row } from '../pos.ts'
import type { Numeric } from '../sale/types.ts'

/** A package of credit, with its extras. */
export interface VoucherPackage {
  id: Numeric
  /** The credit that the member gets, and what it costs. */
  voucher_val: Numeric
  voucher_price: Numeric
  voucher_img: string
  get_pt: Numeric
  /** JSON text: ids of coupons. */
  get_coupon: string
  member_lv: Numeric
  member_lv_json: string
  rv_setting: Numeric
  pt_setting: Numeric
}

type Perk = readonly [icon: string, zh: string, en: string]
type Perks = Record<'voucher_get_pt' | 'voucher_member_lv' | 'voucher_get_coupon', Perk[]>

/** The extras of a package: points, coupons and so on. */
export function perks(offer: Omit<VoucherPackage, 'id' | 'voucher_img'>, coupons: Record<string, string>): Perks {
  const { get_pt, get_coupon, member_lv, member_lv_json, rv_setting, pt_setting } = offer
  const level = isOn(member_lv) ? parsed<{ lv_name: string }>(member_lv_json)?.lv_name : ''
  const lasting: (Perk | false)[] = [
    !!level && ['person', `升級${level}`, `Upgrade to ${level}`],
    isOn(rv_setting) && ['star', '積分計劃', 'Points plan'],
    isOn(pt_setting) && ['sync', '回贈計劃', 'Rebate plan'],
  ]
  return {
    // Some older services send packages without extras.
    voucher_get_pt: present(get_pt) ? [['plus', `獲取${get_pt} 點`, `${get_pt} points`]] : [],
    voucher_member_lv: lasting.filter((perk) => perk !== false),
    voucher_get_coupon: listed<string>(get_coupon).map((id) => {
      const name = coupons[id] ?? `#${id}`
      return ['tag', `贈送${name}`, `Free: ${name}`]
    }),
  }
}

export function show_voucher_list(list: readonly VoucherPackage[]): void {
  const tile = ({ id, voucher_val, voucher_price, voucher_img, ...offer }: VoucherPackage) =>
    html`<button class="sale_voucher_list" data-voucher_id="${id}" data-voucher_val="${voucher_val}" data-voucher_price="${voucher_price}"
      data-get_pt="${offer.get_pt}" data-get_coupon="${offer.get_coupon}" data-member_lv="${offer.member_lv}"
      data-member_lv_json="${offer.member_lv_json}" data-rv_setting="${offer.rv_setting}" data-pt_setting="${offer.pt_setting}">
      <img src="${settings.path_img}page/${voucher_img}" alt="">
      <strong class="num">${now_currency_price(voucher_val)}</strong>
      <span class="soft num">${both('售價', 'Price')} ${now_currency_price(voucher_price)}</span>
    </button>`
  // `putList` leaves unchanged tiles alone, so the chosen package stays chosen.
  putList(el('voucher_list'), list.map(tile))
  draw()
}

const chosen = (kind: string) => all(`.${kind}.selected`)[0]

/** The data of the chosen package. */
export const chosenPackage = (): DOMStringMap | undefined => chosen('sale_voucher_list')?.dataset
/** The name of the chosen payment method. */
export const chosenMethod = (): string => chosen('voucher_pay')?.getAttribute('datatext') ?? ''
const onTerminal = () => chosen('voucher_pay')?.id === 'call_macaupass_ecr_pay_macaupass_voucher'

function draw(): void {
  const offer = chosenPackage()
  put(el('voucher_price'), plainAmount(offer?.voucher_price ?? 0))
  const given = offer && perks(offer as unknown as VoucherPackage, store.get('free_coupon_name'))
  for (const id of ['voucher_get_pt', 'voucher_member_lv', 'voucher_get_coupon'] as const) {
    const labels = given?.[id].map(([name, zh, en]) => html`<span class="label">${icon(name)}${both(zh, en)}</span>`)
    put(el(id), html`${labels}`)
  }
  const lacking = !offer
    ? both('請選擇要充值的購物金', 'Choose a voucher to sell')
    : !chosenMethod() && both('請選擇支付方式', 'Please select payment method')
  put(el('voucher_lacking'), html`${lacking}`)
  show('#voucher_lacking', !!lacking)
  show('#vchg_voucher_btn', !lacking)
  show('.macaupass_ecr_voucher', onTerminal())
  show('.non_macaupass_ecr_voucher', !onTerminal())
}

export function on_sale_voucher_list_click(tapped: HTMLElement): void {
  // A new customer has come, so the last customer's change needn't be shown any more.
  pos.forget_change()
  for (const tile of all('.sale_voucher_list')) markChosen(tile, tile === tapped)
  draw()
}

export function on_voucher_pay_click(tapped: HTMLElement): void {
  for (const method of all('.voucher_pay')) markChosen(method, method === tapped)
  draw()
}

/** Clears the chosen package and method. The next recharge must not begin with them. */
export function forget_recharge(): void {
  for (const one of all('.sale_voucher_list.selected, .voucher_pay.selected')) markChosen(one, false)
  draw()
}

export const packagesRows: Row[] = [
  ['opened', '#voucher', op.forget_recharge],
  ['click', '.sale_voucher_list', on_sale_voucher_list_click],
  ['click', '.voucher_pay', on_voucher_pay_click],
]
