import { reasonFromService } from '../lib/foreign.ts'
import { type Html, html, put } from '../lib/html.ts'
import { el, setText, show } from '../lib/page.ts'
import { store } from '../lib/store.ts'
import { both } from '../lib/texts.ts'
import type { TerminalKind } from '../terminal/terminal.ts'

/** A sale of credit: package, method and member are fixed when it starts. */
export interface TopUp {
  id: string
  /** The command that gives the credit, and what it needs. */
  todo: 'checkout_voucher_v2' | 'search_voucher_tel' | 'add_voucher_user_qrcode' | 'add_voucher_user_tel'
  fields: Record<string, string>
  price: string
  credit: string
  /** How the price is taken on the terminal. Any other money is in the hands of the staff. */
  kind?: TerminalKind
}

/**
 * One that isn't over. `charging`: the terminal was asked for the price and hasn't answered. `paid`: it has the money,
 * and the member no credit. `crediting`: the service was asked for the credit and hasn't answered.
 */
export interface OpenTopUp extends TopUp {
  state: 'charging' | 'paid' | 'crediting'
  /** What the terminal said, until the service knows it. */
  said?: Record<string, string>
  /** Why the credit wasn't given. */
  reason?: string
}

export const openTopUp = (id: string): OpenTopUp | undefined => store.get('open_top_ups')[id]
/** The one that staff are asked about. */
export const firstOpen = (): OpenTopUp | undefined => Object.values(store.get('open_top_ups'))[0]

/** Writes down how far a top-up has got before anything else happens to it, so that a reload can't lose the money. */
export function keep<Kept extends OpenTopUp>(topUp: Kept): Kept {
  store.set('open_top_ups', { ...store.get('open_top_ups'), [topUp.id]: topUp })
  return topUp
}

export function drop(id: string): void {
  const { [id]: _, ...others } = store.get('open_top_ups')
  if (Object.keys(others).length) store.set('open_top_ups', others)
  else store.remove('open_top_ups')
}

/** What staff are told of a state, and the two ways out of it: go on, or let it be. */
const notices: Record<OpenTopUp['state'], (topUp: OpenTopUp, member: string) => readonly [Html, Html, Html]> = {
  charging: ({ price }, member) => [
    both(
      `終端機沒有回應。請查看終端機有否扣款 $${price}（會員 ${member}）。`,
      `The terminal did not answer. Please look there whether it took $${price} (member ${member}).`,
    ),
    both('已扣款，充值', 'It did: top up'),
    both('沒有扣款', 'It did not'),
  ],
  paid: ({ price, credit }, member) => [
    both(
      `已收款 $${price}，但會員 ${member} 未獲得 $${credit} 購物金。`,
      `$${price} was paid, but member ${member} did not get the $${credit} of credit.`,
    ),
    both('再試充值', 'Try again'),
    both('已另行處理', 'Settled otherwise'),
  ],
  crediting: ({ credit }, member) => [
    both(
      `未能確定會員 ${member} 是否已獲得 $${credit} 購物金。請先查看會員的購物金餘額。`,
      `Member ${member} may or may not have got the $${credit} of credit. Please look at the member’s credit first.`,
    ),
    both('未獲得，再試充值', 'Not there: try again'),
    both('已獲得', 'It is there'),
  ],
}

/** Money that was taken stays in sight until the member has the credit, or staff have settled it themselves. */
export function show_open_top_ups(): void {
  const first = firstOpen()
  const count = Object.keys(store.get('open_top_ups')).length
  show('#open_top_up', !!first)
  setText('#open_top_up_count', count > 1 ? `× ${count}` : '')
  if (!first) return
  const [price, credit] = [Number(first.price).toFixed(2), Number(first.credit).toFixed(2)]
  const [text, goOn, letBe] = notices[first.state]({ ...first, price, credit }, first.fields.qrcode!)
  put(el('open_top_up_text'), html`${text}${first.reason && reasonFromService(`\n${first.reason}`)}`)
  put(el('complete_top_up'), goOn)
  put(el('forget_top_up'), letBe)
}
