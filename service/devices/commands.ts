/*
 * Answers the sales screen when it passes on what the payment terminal said in `return_data`.
 * Payments and reloads are noted among the shop's charges and settlements only get a slip, while
 * coupons are looked up without a record. The first two go through `fromKnownSender` before their
 * own code runs.
 */
import { type Answer, type Call, type Commands, command, refusal, text } from '../command.ts'
import { fromKnownSender } from '../members/credit.ts'
import { parsed, record } from '../orders/orders.ts'
import { terminalSlips } from '../orders/receipt.ts'
import { book } from '../takings/takings.ts'

const names: Record<string, string> = {
  macaupass: '澳門通卡付款 Card payment',
  simplepay: '掃碼付款 Wallet payment',
  simplepay_coupon: '優惠券 Coupon',
  macaupass_reload: '澳門通卡充值 Card reload',
  mpay_reload: 'MPay 充值 Wallet reload',
  VOID: '撤銷付款 Void',
}

/** Records what the terminal did. The same payment counts once, though it may be reported twice. */
function note({ fields, shop, by }: Call): Answer {
  const { STATUS, INVOICENO = '', TOTALAMT = '', ...said } = parsed(fields.return_data)
  const what = text(fields.cmd_paytype)
  const reloads = what.endsWith('_reload')
  // The reload type is checked here because `needs` doesn't list it: only names that end in
  // `_reload` have to send it.
  if (!(what in names) || (reloads && !['0', '1'].includes(text(fields.macaupass_ecr_reload_type)))) {
    return refusal('The terminal does nothing of that name.')
  }
  // The comparison is negated so that an amount that is no number fails too, as `NaN > 0` is
  // false.
  if (STATUS !== 'A' || !INVOICENO || !(Number(TOTALAMT) > 0)) return refusal('That is no payment.')
  // A terminal may begin its invoice numbers again.
  const number = [what, said.TXNDATE, said.TXNTIME, INVOICENO].join(' ')
  // Has to be asked before the charge is stored below, or the first report would pass for a repeat
  // and no cash would be booked. Only type `1` books cash in the drawer: an amount of 50 becomes
  // 5000 cents.
  if (fields.macaupass_ecr_reload_type === '1' && !(number in shop.kept.charges)) {
    const [drawer_id, staff] = [text(fields.drawer_id), by.email]
    book(shop, {
      drawer_id,
      staff,
      pay_name: '現金支付',
      cents: Number(TOTALAMT) * 100,
      remark: `充值 Reload ${INVOICENO}`,
    })
  }
  shop.kept.charges[number] = TOTALAMT
  const slips = terminalSlips(fields.shop_id, [
    [names[what]!, `MOP ${TOTALAMT}`],
    ['發票號 Invoice', INVOICENO],
  ])
  return { status: 300, ...slips }
}

const who = 'txtToken return_data my_id shop_id drawer_id staff_email'

export const paymentTerminal: Commands = {
  use_macaupass_ecr: command(`${who} cmd_paytype`, fromKnownSender(note)),

  use_macaupass_ecr_gettotal: command(
    who,
    fromKnownSender(({ fields }) => {
      const { STATUS, BATCHNO = '' } = parsed(fields.return_data) as Record<string, string>
      if (STATUS !== 'A') return refusal('That is no settlement.')
      // A settlement has no use for the second slip, so `print_mpos2` is left out of the answer.
      const { print_mpos2: _, ...slips } = terminalSlips(fields.shop_id, [['終端機結算 Settlement', `#${BATCHNO}`]])
      return { status: 300, ...slips }
    }),
  ),

  update_COUPONSNAME: command('txtToken dataArray', ({ fields }) => {
    const said = record(fields.dataArray)
    if (!(Number(said.COUPONSSUMAMT) > 0)) return { status: 400, msg: '沒有此優惠券\nThere is no such coupon' }
    // The Swedish locale writes `YYYY-MM-DD HH:MM:SS`, which becomes eight digits for the date and
    // six for the time.
    const [TXNDATE, TXNTIME] = new Date().toLocaleString('sv').replace(/[-:]/g, '').split(' ')
    const coupon = { TXNDATE, TXNTIME, INVOICENO: `C${said.TXNNO}`, COUPONSCODE: 'C88012', COUPONSNAME: '茶禮現金券' }
    // The coupon's fields are spread last and replace any of the same name that were sent.
    return { status: 300, dataArray: { ...said, ...coupon } }
  }),
}
