import { tidyNumber } from '../lib/money.ts'
import { dialog } from '../lib/page/dialog.ts'
import { emptyFields } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el, markChosen, setText } from '../lib/page/page.ts'
import { t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { change } from '../lib/service/change.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { drawerName, ownDrawer } from './drawer.ts'

interface Kind {
  /** The id of the button that chooses this kind. */
  button: string
  amount: string
  /** The id of the field for the reason. Cash that is only taken out or put in needs none. */
  remark?: string
  missing: Words
  saved: Words
}

/** Ways to put in or take out money without a sale, by the service's numbers. */
const kinds: Record<string, Kind> = {
  '0': {
    button: 'pay_out',
    amount: 'payout_amount',
    remark: 'payout_remark',
    missing: ['請輸入費用支出金額!', 'Please enter the expense amount!'],
    saved: ['已成功記錄支出', 'Expense saved'],
  },
  '3': {
    button: 'pay_in',
    amount: 'payin_amount',
    remark: 'payin_remark',
    missing: ['請輸入費用收入金額!', 'Please enter the fee income amount!'],
    saved: ['已成功記錄收入', 'Income saved'],
  },
  '1': {
    button: 'pay_out_cash',
    amount: 'pay_out_cash_val',
    missing: ['請輸入提走現金值!', 'Please enter the cash value to withdraw!'],
    saved: ['已成功記錄提走現金', 'Cash withdrawal saved'],
  },
  '2': {
    button: 'pay_in_cash',
    amount: 'pay_in_cash_val',
    missing: ['請輸入存入現金值!', 'Please enter the deposit cash value!'],
    saved: ['已成功記錄存入現金', 'Cash deposit saved'],
  },
}

const comingBack: Kind = {
  button: 'pay_return_btn',
  amount: 'pay_return_amount',
  remark: 'pay_return_remark',
  missing: ['請輸入費用返回金額!', 'Please enter the fee return amount!'],
  saved: ['已成功記錄費用返回', 'Fee return saved'],
}

let type = '0'

const amountIn = (field: string): string => tidyNumber(el(field).value)

/** Whether the form is complete. If not, staff are told what is missing. */
function isComplete({ amount, remark, missing }: Kind): boolean {
  const value = amountIn(amount)
  if (!/^\d*\.?\d{0,2}$/.test(value) || !(Number(value) > 0)) dialog.alert(t(...missing))
  else if (remark && !el(remark).value.trim()) dialog.alert(t('請輸入備註!', 'Please enter remarks!'))
  else return true
  return false
}

function choose(chosen: string): void {
  type = chosen
  for (const [number, { button }] of Object.entries(kinds)) {
    markChosen(el(button), number === type)
    for (const area of all(`.${button}_area`)) area.hidden = number !== type
  }
}
export const on_pay_out_click = (): void => choose('0')
export const on_pay_in_click = (): void => choose('3')
export const on_pay_out_cash_click = (): void => choose('1')
export const on_pay_in_cash_click = (): void => choose('2')

async function record(todo: string, kind: Kind, fields: Record<string, string | number>): Promise<void> {
  if (!isComplete(kind)) return
  const reply = await change(todo, { staff_mail: store.get('my_email'), shop_id: store.get('shop_id'), ...fields })
  if (!reply.ok && !reply.lost) return
  if (reply.ok) toast.success(t(...kind.saved))
  // Without an answer, the form keeps its text: staff save it again if the report doesn't have the entry.
  modal.close(el(kind.amount).closest('dialog')!.id, reply.lost ? 'unanswered' : '')
  if (kind === comingBack) pos.show_paid_back()
  else pos.repeat_report()
}

/** Saves the entry. All fields are sent for every kind, as the service expects. */
export const on_payout_btn_click = (): Promise<void> =>
  record('payout_record', kinds[type]!, {
    payout_remark: el('payout_remark').value,
    payout_way: el('payout_way').value,
    payout_amount: type === '0' ? amountIn('payout_amount') : 0,
    payin_amount: amountIn('payin_amount'),
    payin_remark: el('payin_remark').value,
    payin_way: el('payin_way').value,
    pay_out_cash_val: amountIn('pay_out_cash_val'),
    pay_in_cash_val: amountIn('pay_in_cash_val'),
    drawer_id: el('drawer_id').value,
    type,
  })

/** Records money for an expense that the shop got back. */
const on_pay_return_btn_click = (): Promise<void> =>
  record('pay_return_record', comingBack, {
    payout_remark: el('pay_return_remark').value,
    payout_way: el('pay_return_way').value,
    payout_amount: amountIn('pay_return_amount'),
  })

/** Shows for which drawer the entry will be, since the report behind the dialog may be about another drawer. */
async function showDrawer(): Promise<void> {
  await ownDrawer()
  const before = el('payout_drawer').textContent
  setText('#payout_drawer', drawerName())
  // An entry without an answer stays in the form. If the drawer has changed, empty the form.
  if (!before || before === drawerName()) return
  emptyFields('r_ol_moneyout')
  choose('0')
}

export const movementsRows: Row[] = [
  ['click', '[data-dialog=r_ol_moneyout]', showDrawer],
  ['closed', '#r_ol_moneyout', () => el<HTMLDialogElement>('r_ol_moneyout').returnValue || choose('0')],
  ['click', '#pay_out', on_pay_out_click],
  ['click', '#pay_in', on_pay_in_click],
  ['click', '#pay_out_cash', on_pay_out_cash_click],
  ['click', '#pay_in_cash', on_pay_in_cash_click],
  ['click', '#payout_btn', on_payout_btn_click],
  ['click', '#pay_return_btn', on_pay_return_btn_click],
]
