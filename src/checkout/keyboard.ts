import { isCovered, isWaiting } from '../lib/page/covers.ts'
import { isTypedOver } from '../lib/page/fields.ts'
import { all, el, markChosen } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { isOffline } from '../lib/service/is-offline.ts'
import { pos, type Row } from '../pos.ts'
import { missing } from './checkout.ts'
import { on_gogocheckoutbtn_click } from './submit.ts'

/** The ways to pay that can be seen now. */
const getVisiblePayOptions = (): HTMLElement[] =>
  all('#cart_payment_option .paylist').filter(({ offsetParent }) => offsetParent)

/** Chooses a way to pay. Those that open a dialog, such as the terminal, only get the focus. */
function selectPayOption(payOptions: HTMLElement[], index: number): void {
  const chosen = payOptions[index]
  if (!chosen) return
  for (const option of all('.paylist')) markChosen(option, option === chosen)
  if (chosen.matches('.clickpaylist')) chosen.click()
  else chosen.focus()
}

/** Staff are used to reaching the second way to pay with Right. So the first one counts as chosen from the start. */
function move(step: number): void {
  const options = getVisiblePayOptions()
  const current = Math.max(
    0,
    options.findIndex((option) => option.matches('.selected')),
  )
  selectPayOption(options, (current + step + options.length) % options.length)
}

const open = () => el('gocheckout').click()
const submit = (): Promise<void> => (isOffline() ? pos.on_gogocheckoutbtn_offline_click() : on_gogocheckoutbtn_click())

/** Shortcuts, by the sign that a key types or by its place on the keyboard, since keyboards differ. */
const anywhere: Record<string, () => void> = {
  '`': open,
  Backquote: open,
  '\\': submit,
  '、': submit,
  Backslash: submit,
}

const whileOpen: Record<string, () => void> = {
  ...anywhere,
  ArrowLeft: () => move(-1),
  ArrowRight: () => move(1),
  Enter: submit,
}

/** From the amount, Enter goes on to the ways to pay, or places the order if nothing is missing. */
const acceptAmount = () => (missing() ? getVisiblePayOptions()[0]?.focus() : submit())

/** The keys that work for the checkout even while a field has the focus. */
function whileTyping(field: HTMLInputElement): Record<string, () => void> {
  // The search has the focus most of the time, and nobody searches for this sign.
  if (field.id === 'search_input') return { '`': open }
  if (field.id !== 'payamtinput') return {}
  // A proposed amount is selected as a whole. In a typed one, the arrows move between its digits.
  const { ArrowLeft, ArrowRight, ...others } = whileOpen
  return { ...(isTypedOver(field) ? whileOpen : others), Enter: acceptAmount }
}

/** There are no shortcuts under a dialog, or while the page waits for the service. In a text field, most keys only type. */
function actionOf({ key, code, target }: KeyboardEvent): (() => void) | undefined {
  const focused = target as HTMLElement
  if (isCovered() || isWaiting() || (key === 'Enter' && focused.matches('button, a, summary'))) return
  const isTyping = focused.matches('input, select, textarea')
  const keys = isTyping ? whileTyping(focused as HTMLInputElement) : panels.isOpen('checkout') ? whileOpen : anywhere
  return keys[key] ?? keys[code]
}

function act(_: HTMLElement, event: Event): void {
  const action = actionOf(event as KeyboardEvent)
  if (!action) return
  event.preventDefault()
  action()
}

/** Keeps the sign of a shortcut out of the field that has the focus. */
const keepOut = (_: HTMLElement, event: Event): void =>
  void (actionOf(event as KeyboardEvent) && event.preventDefault())

export const keyboardRows: Row[] = [
  ['keydown', 'body', keepOut],
  ['press', 'body', act],
]
