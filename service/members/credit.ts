/*
 * Moves members' stored credit: spending it, topping it up by selling packages, and giving a
 * payment back. A command is built from wrappers around an `Act`: `byCode` or `byPhone` finds the
 * member, after `fromKnownSender` has checked the staff member and the shop, and the act does the
 * work. Spending, selling and returning end in `moved`, which changes the balance and makes the
 * receipts. Refusals come before the first change to the shop's records, as nothing here is rolled
 * back.
 */
import { type Answer, type Call, type Commands, command, refusal, refuse, text } from '../command.ts'
import { creditReceipts } from '../orders/receipt.ts'
import { voucherPackages } from '../products/offers.ts'
import { profile, shops } from '../store.ts'
import { book, drawerOf } from '../takings/takings.ts'
import { sampleCoupons } from './coupons.ts'
import { codeSentTo, findByCode, findByPhone, givePoints, levels, type Member, memberOfId } from './members.ts'

type Act = (call: Call, member: Member) => Answer

const terminal = '澳門通支付平台'
const money = (amount: number) => `$${amount.toFixed(2)}`
/** Doubles don't add up exactly. */
const add = (one: number, other: number) => Math.round((one + other) * 100) / 100

/** Refuses to move money if the request has the wrong staff member or shop. */
export const fromKnownSender =
  (run: (call: Call) => Answer) =>
  (call: Call): Answer => {
    const { fields, by } = call
    const known = fields.my_id === profile(by).my_id && shops.some(({ shop_id }) => shop_id === fields.shop_id)
    return known ? run(call) : refusal('The staff member or the shop is not known.')
  }

/**
 * The finder is a parameter because top-ups spell the code differently; `toRecharge` passes its
 * own.
 */
const byCode = (act: Act, find = findByCode) =>
  fromKnownSender((call) => {
    const member = find(call.shop, call.fields.qrcode)
    return member ? act(call, member) : refuse('會員號碼不正確', 'No member has this code')
  })

/** For a top-up, a member's code is spelt `c_token128` instead of `ctoken128`. */
const toRecharge = (act: Act) =>
  byCode(act, ({ kept }, qrcode) => kept.members.find(({ code }) => code.replace('ctoken', 'c_token') === qrcode))

/** The owner of a phone agrees by telling the one-time password that was sent to it. */
const byPhone = (area: string, tel: string, act: Act, agreed = false) =>
  fromKnownSender((call) => {
    const { fields, shop } = call
    const member = findByPhone(shop, fields[area], fields[tel])
    if (!member) return refuse('找不到此電話的會員', 'No member has this phone')
    if (!agreed) {
      const told = fields.voucher_otp
      // Reads `texted` before the next line overwrites it. The password counts only if an earlier
      // request had one sent.
      const right = member.texted && told === codeSentTo(member)
      // A request without a password marks one as sent. A request with one clears the mark, right
      // or wrong, so each password gets a single try.
      member.texted = !told
      // The first request ends here too, with status 500 but no error text, since nothing wrong
      // was typed.
      if (!right) return { status: 500, msg: told && '授權驗證碼不正確\nWrong authorisation code' }
    }
    return act(call, member)
  })

const spend: Act = ({ fields, shop }, member) => {
  const amount = text(fields.amount)
  // Exactly one decimal is required: '50.0' passes, while '50', '50.05' and '0.0' are refused.
  if (!/^\d+\.\d$/.test(amount) || !Number(amount)) return refusal('That is no amount.')
  if (Number(amount) > member.credit) {
    return refuse(`購物金不足，餘額 ${money(member.credit)}`, `Not enough on the voucher: ${money(member.credit)} left`)
  }
  // The number comes from the count of payments, so with none kept the first is V1001. Entries
  // must not be deleted, or a later payment would reuse a number and overwrite its record; a
  // returned one is marked instead.
  const order_no = `V${1001 + Object.keys(shop.kept.credits).length}`
  shop.kept.credits[order_no] = { member: member.id, amount }
  return moved(fields.shop_id, order_no, member, -Number(amount))
}

/** Changes a member's credit, and answers with the receipts for it. */
function moved(shop_id: unknown, order_no: string, member: Member, by: number): Answer {
  // `by` is negative for a payment. The sum is rounded to cents, so that later comparisons with
  // the balance stay exact.
  member.credit = add(member.credit, by)
  const receipts = creditReceipts(shop_id, [
    ['單號 No.', order_no],
    ['會員 Member', member.name],
    [by > 0 ? '存入 Added' : '扣除 Taken', money(Math.abs(by))],
    ['購物金餘額 Voucher balance', money(member.credit)],
  ])
  return { status: 300, order_no, name: member.name, credit: member.credit, ...receipts }
}

/** The chosen credit package, if its payment method fits the command: sales by terminal have commands of their own. */
function offered({ fields, by }: Call, onTerminal: boolean) {
  const { payout_way, addon_payment_way_v2 } = profile(by) as Record<string, object>
  const method = text(fields.voucher_pay)
  // The methods are the keys of the two records in the staff member's profile, merged.
  const known = onTerminal ? method === terminal : method in { ...payout_way, ...addon_payment_way_v2 }
  return known ? voucherPackages.find(({ id }) => id === fields.voucher_id) : undefined
}

const notOffered = refusal('This package is not sold that way.')

const sell =
  (onTerminal: boolean): Act =>
  (call, member) => {
    const { fields, shop } = call
    const offer = offered(call, onTerminal)
    if (!offer) return notOffered
    const { topUps, coupons } = shop.kept
    // Pushed before the receipt number is made from the length below, so the first top-up in an
    // empty list becomes T1001.
    topUps.push({ member: member.id, voucher_id: offer.id, voucher_pay: text(fields.voucher_pay) })
    givePoints(member, Number(offer.get_pt))
    if (offer.member_lv === '1') {
      const { lv_name } = JSON.parse(offer.member_lv_json)
      const keys = Object.keys(levels) as Member['level'][]
      // The package names its level by the display name, so 'Gold' leads to the key `gold`. An
      // unknown name leaves the member's level as it was.
      member.level = keys.find((level) => levels[level].name === lv_name) ?? member.level
    }
    if (offer.rv_setting === '1') member.plan = true
    for (const id of JSON.parse(offer.get_coupon)) {
      // The sample serves as a template. Its id must exist, or reading its code below would throw.
      const coupon = sampleCoupons.find(({ coupon_id }) => coupon_id === id)!
      const own = { user_id: member.id, onetime: '1', coupon_time: '1', total_coupon_time: '0' }
      // Each push lengthens the list, so coupons from one package get different ids. With nine
      // kept, TEA10 becomes 909 with the code `TEA10-909`, then the next gets 910.
      const coupon_id = String(900 + coupons.length)
      coupons.push({ ...coupon, ...own, coupon_id, coupon_code: `${coupon.coupon_code}-${coupon_id}` })
    }
    const number = `T${1000 + topUps.length}`
    // The drawer gets the price that was paid, in cents, whereas the member's credit grows by
    // `voucher_val`, which is a separate field of the package.
    book(shop, {
      drawer_id: drawerOf(shop, call.by.email, fields.shop_id),
      staff: call.by.email,
      pay_name: text(fields.voucher_pay),
      cents: Number(offer.voucher_price) * 100,
      remark: `購物金充值 Top-up ${number}`,
    })
    return moved(fields.shop_id, number, member, Number(offer.voucher_val))
  }

/**
 * Tells whether a terminal sale would be accepted, without recording anything for it.
 */
const check: Act = (call) => (offered(call, true) ? { status: 300 } : notOffered)

const sale = 'txtToken qrcode voucher_id my_id voucher_pay staffmail shop_id shop_name'
const phone = `${sale} voucher_tel voucher_area_code`

export const credit: Commands = {
  search_qrcode_v2: command('txtToken qrcode amount my_id shop_id', byCode(spend)),
  use_voucher_tel: command(
    'txtToken checkout_tel use_voucher_area_code amount my_id voucher_otp shop_id',
    byPhone('use_voucher_area_code', 'checkout_tel', spend),
  ),
  return_checkout_voucher: command('txtToken voucher_id shop_id', ({ fields, shop }) => {
    const number = text(fields.voucher_id)
    const payment = shop.kept.credits[number]
    // With an unknown number, `payment` is undefined and no member is found, so the next line
    // refuses.
    const member = memberOfId(shop, payment?.member)
    if (!payment || !member) return refuse('沒有此購物金付款', 'No such payment')
    if (payment.spent) return refuse('此購物金付款已使用或已退回', 'This payment was spent or given back')
    // Marks the payment before the credit goes back, so that the check above refuses a second
    // return.
    payment.spent = 'returned'
    return moved(fields.shop_id, number, member, Number(payment.amount))
  }),

  checkout_voucher_v2: command(sale, toRecharge(sell(false))),
  search_voucher_tel: command(`${phone} voucher_otp`, byPhone('voucher_area_code', 'voucher_tel', sell(false))),

  check_voucher_user_qrcode: command(sale, toRecharge(check)),
  check_voucher_user_tel: command(`${phone} voucher_otp`, byPhone('voucher_area_code', 'voucher_tel', check)),
  add_voucher_user_qrcode: command(sale, toRecharge(sell(true))),
  add_voucher_user_tel: command(phone, byPhone('voucher_area_code', 'voucher_tel', sell(true), true)),
}
