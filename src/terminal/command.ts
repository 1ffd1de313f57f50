import { written } from '../charges/journal.ts'
import {
  type Charge,
  drop,
  isForService,
  keep,
  type OpenCharge,
  openCharge,
  openCharges,
  type Purpose,
} from '../charges/ledger.ts'
import { aDay } from '../lib/dates.ts'
import { dialog } from '../lib/page/dialog.ts'
import { html, lines } from '../lib/page/html.ts'
import { el, setText } from '../lib/page/page.ts'
import { t } from '../lib/page/texts.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { store } from '../lib/store/store.ts'
import { pause } from '../lib/wait.ts'
import { pos } from '../pos.ts'
import { askedFor, isPayment } from './answers.ts'
import { errorLines, isUnsure } from './error-texts.ts'
import { buildFrame, type Said } from './frame.ts'
import { line } from './line.ts'
import { invoiceOf, kindOf, paymentCode } from './replies.ts'

/** `silent`: nobody knows whether it was done. `unsent`: the terminal never got the command. */
export interface Answer {
  /** The number of the command, and of its money. If an unfinished charge was in the way, the number of that charge. */
  id: string
  outcome: 'approved' | 'refused' | 'silent' | 'unsent'
  said: Said
  /** Tells staff why the command wasn't approved. */
  reason: string
}

export interface Options {
  /** The text of the cover while staff wait. Without one, they can go on working. */
  cover?: string
  /** How many seconds to wait for the answer. */
  patience?: number
  /** What staff are told if no answer came in that time. */
  unheard?: string
  /** The money that moves. */
  charge?: Charge & Purpose
}

/** The command that the terminal is working on. */
let pending: { id: string; kind: string; end(answer: Answer): void } | undefined

export const isBusy = (): boolean => !!pending
/**
 * The unfinished charges, for the notice about them: without the one that the terminal is working on and, while there is no
 * network, those that only have to be recorded by the service.
 */
export const unsettled = (): OpenCharge[] =>
  openCharges().filter((charge) => charge.id !== pending?.id && !(isOffline() && isForService(charge)))

/**
 * Closes a charge that the terminal didn't answer, once staff have looked whether it was made (`counted`) or not. It is
 * remembered for a day, in case the answer still comes.
 */
export function closeUnanswered(charge: OpenCharge, counted?: true): void {
  const others = Object.entries(store.get('given_up_charges')).filter(([id]) => Number(id) > Date.now() - aDay)
  const ours = { ...charge, ...(counted && { counted }) }
  store.set('given_up_charges', { ...Object.fromEntries(others), [charge.id]: ours })
  drop(charge.id)
}

/**
 * Stops waiting for a settlement that was answered. Gives false if `id` is no settlement. Older ones are dropped as well: no
 * answer can come to them now, and a later summary would pass for one.
 */
function endSettlement(id = ''): boolean {
  const asked = store.get('asked_settlements')
  const at = asked.indexOf(id)
  if (at >= 0) store.set('asked_settlements', asked.slice(at + 1))
  return at >= 0
}

const silence = () =>
  t('終端機沒有回應。請查看終端機，然後再試。', 'The terminal did not answer. Check it, then try again.')

/** Shows how many seconds are left for the answer. */
async function countdown_mpecr(seconds: number, cover: string, over: Promise<unknown>): Promise<void> {
  let ended = false
  over.then(() => {
    ended = true
  })
  el('macaupass_ecr_loading').value = '1'
  if (cover)
    dialog.showPreloader(
      html`<p class="terminal-asks">${lines(cover)}</p>${t('讀取中... ', 'Reading ... ')}<b class="countdown_mpecr num"></b>`,
    )
  for (let left = seconds; left && !ended; left--) {
    setText('.countdown_mpecr', left)
    await Promise.race([over, pause(1000)])
  }
  el('macaupass_ecr_loading').value = '0'
  if (cover) dialog.hidePreloader()
}

let last = 0
/** A new number for a command: the time in milliseconds, but never the same twice. */
const nextNumber = (): string => {
  last = Math.max(Date.now(), last + 1)
  return String(last)
}

/** The numbers of all commands so far. */
const numbers = new Set<string>()

/** Sends the terminal a command and waits for its answer. It does one thing at a time. */
export async function ask(
  request: readonly string[],
  { cover = '', patience = 20, unheard = silence(), charge }: Options = {},
): Promise<Answer> {
  const id = nextNumber()
  const without = (outcome: 'silent' | 'unsent', reason: string): Answer => ({ id, outcome, said: {}, reason })
  if (pending) {
    dialog.alert(t('請完成後再試', 'Please finish what the terminal is doing first'))
    return without('unsent', '')
  }
  numbers.add(id)
  const cmd = request[0]!.replace('CMD=', '')
  // Only other scripts on the page read these.
  store.set('macaupass_cmd', cmd)
  store.set('macaupass_txnno', id)
  if (charge) keep({ ...charge, id, state: 'asked' })
  if (cmd === 'GETTOTAL') {
    const others = store.get('asked_settlements').filter((other) => Number(other) > Date.now() - aDay)
    store.set('asked_settlements', [...others, id])
  }

  let end!: (answer: Answer) => void
  const answer = new Promise<Answer>((done) => {
    end = done
  })
  pending = { id, kind: cmd, end }
  const sent = written().then(() => line.send(buildFrame(request, id)))
  sent.catch((error: Error) => {
    const [zh, en] = [
      '指令未能送到終端機，沒有進行任何交易。請檢查連接後再試。',
      'The command did not reach the terminal, and nothing was done. Check the connection and try again.',
    ]
    if (pending?.id === id) drop(id)
    store.set(
      'asked_settlements',
      store.get('asked_settlements').filter((other) => other !== id),
    )
    end(without('unsent', `${t(zh, en)}\nError writing to serial device: ${error.message}`))
  })
  await countdown_mpecr(patience, cover, answer)
  end(without('silent', unheard))
  pending = undefined
  const ended = await answer
  if (ended.outcome === 'refused' && cmd !== 'LOGON') pos.handleMacauPassError(ended.said)
  return ended
}

/** Ends the current command, because the connection has ended. The terminal may have done it all the same. */
export function breakOff(reason = silence()): void {
  if (!pending) return
  const charge = openCharge(pending.id)
  if (charge?.state === 'asked') keep({ ...charge, reason })
  pending.end({ id: pending.id, outcome: 'silent', said: {}, reason })
}

/** A payment that belongs to no known command. Staff are asked about it, once: the terminal may send its answer again. */
function unknown(said: Said): OpenCharge | undefined {
  const counted = Object.values(store.get('use_macaupass_ecr_payment_array')).flatMap(Object.keys).map(invoiceOf)
  const isOpen = openCharges().some((open) => open.said && paymentCode(open.said) === paymentCode(said))
  if (!isPayment(said) || isOpen || counted.includes(said.INVOICENO!)) return undefined
  return {
    // Not the answer's own number: some terminals give all answers the same.
    id: nextNumber(),
    state: 'asked',
    kind: kindOf(said) ?? 'macaupass',
    amount: said.TOTALAMT || said.COUPONSSUMAMT!,
    purpose: 'sale',
    sale: '',
  }
}

/**
 * Handles an answer of the terminal. A payment is written down before anything else happens. The answer may come long
 * after staff have stopped waiting, and still belongs to its own command.
 */
export function handleMacauPassData(said: Said): void {
  const approved = said.STATUS === 'A'
  if (!approved && said.STATUS !== 'R') return
  const givenUp = store.get('given_up_charges')
  const settlements = store.get('asked_settlements').filter((id) => id !== pending?.id)
  const earlier = [
    ...Object.values(givenUp),
    ...unsettled().filter(({ state }) => state === 'asked'),
    ...settlements.map((id) => ({ id, kind: 'GETTOTAL' })),
  ]
  const id = askedFor(said, numbers, earlier, pending && (openCharge(pending.id) ?? pending))?.id
  const { [id!]: decided, ...undecided } = givenUp
  // Once staff have typed the invoice number from the terminal's slip, the payment is recorded, and this answer brings no news.
  const charge = decided?.said
    ? undefined
    : (decided ?? openCharge(id!) ?? (approved && !id ? unknown(said) : undefined))
  const unsure = !approved && isUnsure(said.RETCODE)
  if (!approved) store.set('macaupass_cmd', '')

  // A charge that staff have confirmed may still be open, such as a top-up without its credit. So a late answer is kept
  // under another number.
  const number = charge?.counted ? `${charge.id}+` : charge?.id
  if (charge && approved) keep({ ...charge, id: number!, state: 'approved', said })
  else if (charge && unsure) keep({ ...charge, reason: errorLines(said.RETCODE) })
  else if (charge && !charge.counted) drop(charge.id)
  if (decided) store.set('given_up_charges', undecided)
  const settles = endSettlement(id)

  if (pending && pending.id === id) {
    const reason = approved ? '' : errorLines(said.RETCODE)
    pending.end({ id, outcome: approved ? 'approved' : unsure ? 'silent' : 'refused', said, reason })
  } else if (settles) pos.hear_late_settlement(said)
  else if (number) pos.hear_late_answer(openCharge(number))
}
