import { isWaiting } from '../lib/page/covers.ts'
import { modal } from '../lib/page/modal.ts'
import { all, el } from '../lib/page/page.ts'
import { panels } from '../lib/page/panels.ts'
import { isOffline } from '../offline/is-offline.ts'
import { pos, type Row } from '../pos.ts'
import { missing } from './checkout.ts'
import { on_gogocheckoutbtn_click } from './submit.ts'

/** The ways to pay that are on offer now, in their order. */
const getVisiblePayOptions = (): HTMLElement[] =>
  all('#cart_payment_option .paylist').filter(({ offsetParent }) => offsetParent)

/** Marks a way to pay. One that is more than a name has a flow of its own, and waits for a press. */
function selectPayOption(payOptions: HTMLElement[], index: number): void {
  const chosen = payOptions[index]
  if (!chosen) return
  for (const option of all('.paylist')) option.classList.toggle('selected', option === chosen)
  if (chosen.matches('.clickpaylist')) chosen.click()
  else chosen.focus()
}

/** Kept: while nothing is marked the first counts as current, so that Right goes to the second. */
function move(step: number): void {
  const options = getVisiblePayOptions()
  const current = Math.max(
    0,
    options.findIndex((option) => option.matches('.selected')),
  )
  selectPayOption(options, (current + step + options.length) % options.length)
}

const open = () => el('gocheckout').click()
const submit = () => (isOffline() ? pos.on_gogocheckoutbtn_offline_click() : on_gogocheckoutbtn_click())

/** By the sign that a key types, or by its place: the same key types other signs on other keyboards. */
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

/** The amount is typed. Now it is said how it is paid, unless that is known already. */
const acceptAmount = () => (missing() ? getVisiblePayOptions()[0]?.focus() : submit())

/** What keys do for the checkout in a field. Any other text is typed. */
function whileTyping(field: HTMLInputElement): Record<string, () => void> {
  // It has the focus most of the time, and nobody looks for this sign.
  if (field.id === 'search_input') return { '`': open }
  if (field.id !== 'payamtinput') return {}
  // What is proposed is selected. In an amount that was typed the arrows move between its digits.
  const { ArrowLeft, ArrowRight, ...others } = whileOpen
  const isProposed = field.selectionEnd! - field.selectionStart! === field.value.length
  return { ...(isProposed ? whileOpen : others), Enter: acceptAmount }
}

/**
 * The checkout without a mouse. Whoever types a text, or has a dialog open, means that and not the checkout. A page that
 * is covered can't be tapped either: what is in the cart may still change.
 */
function on_checkout_keydown(_: HTMLElement, event: Event): void {
  const { key, code, target, repeat, ctrlKey, altKey, metaKey } = event as KeyboardEvent
  if (repeat || ctrlKey || altKey || metaKey || modal.stack().length) return
  const focused = target as HTMLElement
  if (key === 'Enter' && focused.matches('button, a, summary')) return
  const isTyping = focused.matches('input, select, textarea')
  const keys = isTyping ? whileTyping(focused as HTMLInputElement) : panels.isOpen('checkout') ? whileOpen : anywhere
  const action = keys[key] ?? keys[code]
  if (!action || isWaiting()) return
  event.preventDefault()
  action()
}

export const keyboardRows: Row[] = [['keydown', 'body', on_checkout_keydown]]
