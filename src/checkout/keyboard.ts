import { modal } from '../lib/modal.ts'
import { all, el } from '../lib/page.ts'
import { panels } from '../lib/panels.ts'
import { pos } from '../pos.ts'
import { missing } from './checkout.ts'

/** The ways to pay that are on offer now, in their order. */
export const getVisiblePayOptions = (): HTMLElement[] =>
  all('#cart_payment_option .paylist').filter(({ offsetParent }) => offsetParent)

/** Marks a way to pay. One that is more than a name has a flow of its own, and waits for a press. */
export function selectPayOption(payOptions: HTMLElement[], index: number): void {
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
  pos.selectPayOption(options, (current + step + options.length) % options.length)
}

const actions: Record<string, () => void> = {
  '`': () => el('gocheckout').click(),
  '\\': () => pos.on_gogocheckoutbtn_click(),
  '、': () => pos.on_gogocheckoutbtn_click(),
}

const whileOpen: Record<string, () => void> = {
  ArrowLeft: () => move(-1),
  ArrowRight: () => move(1),
  Enter: () => pos.on_gogocheckoutbtn_click(),
}

/** The checkout without a mouse. Whoever types a text, or has a dialog open, means that and not the checkout. */
export function on_checkout_keydown(_: HTMLElement, event: Event): void {
  const { key, target, repeat, ctrlKey, altKey, metaKey } = event as KeyboardEvent
  if (repeat || ctrlKey || altKey || metaKey || modal.stack().length) return
  const focused = target as HTMLElement
  const inAmount = focused.id === 'payamtinput' && key === 'Enter'
  if (inAmount ? missing() : focused.matches('input, select, textarea')) return
  if (key === 'Enter' && focused.matches('button, a, summary')) return
  const action = actions[key] ?? (panels.isOpen('checkout') ? whileOpen[key] : undefined)
  if (!action) return
  event.preventDefault()
  action()
}
