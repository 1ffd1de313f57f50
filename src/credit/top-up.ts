import type { CreditBefore } from '../charges/ledger.ts'
import { now_currency_price } from '../lib/money.ts'
import { alone } from '../lib/one-at-a-time.ts'
import { put } from '../lib/page/html.ts'
import { el } from '../lib/page/page.ts'
import { agreed } from '../lib/page/sure.ts'
import { t } from '../lib/page/texts.ts'
import { waiting } from '../lib/service/change.ts'
import { service } from '../lib/service/service.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { shopNames } from '../settings/shops.ts'
import type { TerminalKind } from '../terminal/requests.ts'
import { ask, type Credited, passes } from './dialogs.ts'
import { charge, conclude, sellAtOnce } from './give.ts'
import { chosenMethod, chosenPackage } from './packages.ts'
import { authorised, creditBefore } from './requests.ts'

const thisDialog = 'voucher_buy_Modal'

/** A recharge. Its package, method and member no longer change once it has started. */
export interface TopUp {
  /** The command that gives the credit, and what it needs. */
  todo: 'checkout_voucher_v2' | 'search_voucher_tel' | 'add_voucher_user_qrcode' | 'add_voucher_user_tel'
  fields: Record<string, string>
  price: string
  credit: string
  before?: CreditBefore | undefined
}

/** Asks for the member who gets the chosen package. */
export function on_vchg_voucher_btn_click(): void {
  const { voucher_val, voucher_price } = chosenPackage() ?? {}
  put(el('vchg_val'), now_currency_price(voucher_val))
  el('voucher_chg_amount').value = Number(voucher_price).toFixed(1)
  ask(thisDialog)
  pos.set_scan_target('voucher_add_qrcode')
}

/** A scanned member's code as the service reads it for a recharge. */
export const code_to_recharge = (scanned: string): string => scanned.replace('ctoken', 'c_token')

/** The member's fields, by card code or by phone. */
function named(byPhone: boolean): Record<string, string> {
  if (!byPhone) return { qrcode: pos.code_to_recharge(el('voucher_add_qrcode').value) }
  const voucher_tel = el('voucher_add_tel').value
  return { qrcode: voucher_tel, voucher_tel, voucher_area_code: el('voucher_add_area_code').value }
}

/** The recharge as it is chosen now; undefined if something is missing. */
function takeDown(todo: TopUp['todo'], byPhone: boolean): TopUp | undefined {
  const { qrcode = '', ...phone } = named(byPhone)
  const voucher_pay = chosenMethod()
  const offer = chosenPackage()
  const sound = passes(thisDialog, [
    [
      !qrcode,
      byPhone ? t('請輸入電話', 'Please enter the phone') : t('請掃描會員號碼', 'Please scan the member’s code'),
    ],
    [!voucher_pay, t('請選擇支付方式', 'Please select payment method')],
    [!offer, t('請選擇要充值的購物金', 'Choose a voucher to sell')],
  ])
  if (!sound || !offer) return undefined
  return {
    todo,
    fields: {
      qrcode,
      voucher_id: offer.voucher_id!,
      my_id: store.get('my_id'),
      voucher_pay,
      staffmail: store.get('my_email'),
      shop_id: store.get('shop_id'),
      shop_name: shopNames()?.[0] ?? '',
      ...phone,
    },
    price: Number(offer.voucher_price).toFixed(1),
    credit: Number(offer.voucher_val).toFixed(1),
    before: creditBefore(),
  }
}

/** Staff are asked about what the member gets. */
export const agree_to_recharge = ({ credit }: TopUp): Promise<boolean> =>
  agreed(t(`你是否確認充值金額為$${credit}的購物金嗎？`, `Recharge the voucher with $${credit}?`))

/** Sells a member credit that isn't paid on the terminal. */
const sell = (todo: TopUp['todo'], byPhone: boolean): Promise<void> =>
  alone(async () => {
    const topUp = takeDown(todo, byPhone)
    if (!topUp) return
    let isAgreed = false
    await sellAtOnce(topUp, async () => {
      isAgreed = await pos.agree_to_recharge(topUp)
      return isAgreed
    })
    // Removes the member's code, which can be used only once, and any code that was scanned meanwhile.
    if (isAgreed) el('voucher_add_qrcode').value = ''
  })

export const search_voucher = (): Promise<void> => sell('checkout_voucher_v2', false)
export const search_voucher_tel = (): Promise<void> => sell('search_voucher_tel', true)

/** Sells a package that is paid on the terminal. First the service checks whether the sale is possible. */
const sellOnTerminal = (byPhone: boolean): Promise<void> =>
  alone(async () => {
    const [check, todo] = byPhone
      ? (['check_voucher_user_tel', 'add_voucher_user_tel'] as const)
      : (['check_voucher_user_qrcode', 'add_voucher_user_qrcode'] as const)
    const kind = document.querySelector<HTMLInputElement>('[name=terminal_kind]:checked')!.value as TerminalKind
    const topUp = takeDown(todo, byPhone)
    if (!topUp) return
    const code = el('voucher_add_qrcode').value
    const reply = await authorised<Credited>(byPhone, async (voucher_otp) => {
      const fields = { ...topUp.fields, ...(byPhone && { voucher_otp }) }
      return (await pos.agree_to_recharge(topUp)) ? service.post(check, fields, waiting()) : undefined
    })
    if (reply?.ok) await charge(topUp, kind)
    else conclude(topUp.todo, reply)
    // While the package is still chosen, staff may try again for the same member, whatever was scanned meanwhile.
    if (chosenPackage()) el('voucher_add_qrcode').value = code
  })

export const check_voucher_user_qrcode = (): Promise<void> => sellOnTerminal(false)
export const check_voucher_user_tel = (): Promise<void> => sellOnTerminal(true)

export const topUpRows: Row[] = [
  ['click', '#vchg_voucher_btn', on_vchg_voucher_btn_click],
  ['click', '#vchg_voucher_qrcode', search_voucher],
  ['click', '#vchg_voucher_tel', search_voucher_tel],
  ['click', '#vchg_voucher_qrcode_mpecr', check_voucher_user_qrcode],
  ['click', '#vchg_voucher_tel_mpecr', check_voucher_user_tel],
]
