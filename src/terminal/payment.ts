import { dialog } from '../lib/dialog.ts'
import { html } from '../lib/html.ts'
import { el, setText, show } from '../lib/page.ts'
import { type Reply, service } from '../lib/service.ts'
import { store } from '../lib/store.ts'
import { t } from '../lib/texts.ts'
import type { PaymentTerminal, TerminalAnswer, TerminalKind } from './terminal.ts'

let terminal: PaymentTerminal | undefined

/** With `?terminal=simulated` on its address, a page has a terminal without a cable; `paper.html` tells it what to answer. */
export async function connect_terminal(): Promise<void> {
  if (new URLSearchParams(location.search).get('terminal') !== 'simulated') return
  const { simulatedTerminal } = await import('../devices/simulated/terminal.ts')
  terminal = simulatedTerminal
  // Top-ups offer it whether they are drawn before or after this.
  document.body.classList.add('with-terminal')
  show('#voucher_payment_option .connected_macaupass_logon')
}

/** Seconds that the screen waits for the terminal. */
const patience = 20

const instructions: Record<TerminalKind, () => string> = {
  macaupass: () => t('請拍卡扣款...MOP ', 'Please tap the card ... MOP '),
  simplepay: () => t('請出示「付款二維碼/條碼」扣款...MOP ', 'Please show the payment code ... MOP '),
}

/**
 * Has the price of a top-up paid on the terminal. Nothing comes back once the terminal has been silent for too long;
 * what it says after that goes to `late`, for it may have taken the money.
 */
export async function voucher_payment(
  price: string,
  kind: TerminalKind,
  late: (answer: TerminalAnswer) => void,
): Promise<TerminalAnswer | undefined> {
  let answer: TerminalAnswer | undefined
  const unasked = (error?: Error): TerminalAnswer => ({ approved: false, said: {}, reason: error?.message })
  const answered = (terminal?.charge(price, kind).catch(unasked) ?? Promise.resolve(unasked())).then((said) => {
    answer = said
    return said
  })
  dialog.showPreloader(html`${instructions[kind]()}${price}<br>${t('讀取中... ', 'Reading ... ')}<b class="num"></b>`)
  for (let seconds = patience; seconds && !answer; seconds--) {
    setText('.preloader-lite-title b', seconds)
    await Promise.race([answered, new Promise((done) => setTimeout(done, 1000))])
  }
  dialog.hidePreloader()
  if (!answer) answered.then(late)
  return answer
}

/** Tells the service of a payment that the terminal took. */
export const show_payment_result = (said: Record<string, string>, cmd_paytype: TerminalKind): Promise<Reply> =>
  service.post(
    'use_macaupass_ecr',
    {
      return_data: JSON.stringify(said),
      my_id: store.get('my_id'),
      shop_id: store.get('shop_id'),
      drawer_id: el('drawer_id').value,
      staff_email: store.get('my_email'),
      cmd_paytype,
    },
    { busy: t('請 稍 候 ...', 'Please wait ...'), quiet: true },
  )
