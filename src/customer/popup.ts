import { type Html, html, icon, lines, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { bilingual, type Words } from '../lib/page/texts.ts'
import { pos, type Row } from '../pos.ts'

/** A message or a question to the customer. If the next one takes its place, neither of its callbacks is called. */
export interface Popup {
  title: string | Html
  /** What it says, in English. */
  en?: string
  text?: string | Html
  kind?: 'success' | 'error' | 'info'
  picture?: Html
  /** The labels of its buttons. Without any it stays until it is replaced, or for `during` milliseconds. */
  confirm?: Words
  cancel?: Words
  during?: number
  /** The hint in the field that the customer types into. An empty field can't be sent. */
  field?: Words
  /** It takes digits alone. */
  digits?: true
  answered?: (text: string) => void
  cancelled?: () => void
}

const icons = { success: 'check', error: 'close', info: 'screen' } as const

let shown: Popup | undefined
let closing: ReturnType<typeof setTimeout> | undefined

export const isShown = (popup?: Popup): boolean => !!popup && shown === popup

export const shownPopup = (): Popup | undefined => shown

export function closePopup(): void {
  clearTimeout(closing)
  shown = undefined
  modal.close('popup')
}

const input = ({ field, digits }: Popup): Html =>
  html`<input class="form-control ${digits && 'digits'}" id="popup_field" autocomplete="off" autocapitalize="none" placeholder="${field?.join(' ')}">`

const buttons = ({ confirm, cancel }: Popup): Html => html`<footer>
  ${cancel && html`<button id="popup_cancel">${bilingual(cancel)}</button>`}
  ${confirm && html`<button class="primary" id="popup_confirm">${bilingual(confirm)}</button>`}
</footer>`

export const labels = {
  ok: ['確定', 'OK'],
  cancel: ['取消', 'Cancel'],
  send: ['提交', 'Send'],
  again: ['請再試一次', 'Try again'],
} satisfies Record<string, Words>

export function popup(next: Popup): Popup {
  const { title, en, text, kind, picture, confirm, cancel, during, field, digits } = next
  pos.close_keypad()
  clearTimeout(closing)
  shown = next
  const box = el<HTMLDialogElement>('popup')
  // The popup before may have been lifted above the keypad, which is closed now.
  box.classList.remove('lifted')
  box.style.maxHeight = ''
  box.classList.toggle('told', !confirm && !cancel)
  put(
    box,
    html`${kind && html`<div class="kind ${kind}">${icon(icons[kind])}</div>`}
      ${picture}
      <h2>${title}</h2>
      ${en && html`<p class="en" lang="en">${en}</p>`}
      ${text && html`<p>${lines(text)}</p>`}
      ${field && input(next)}
      ${(confirm || cancel) && buttons(next)}`,
  )
  modal.open('popup')
  // For a code or a phone number, the keypad opens without a tap.
  if (digits) el('popup_field').focus()
  if (during) closing = setTimeout(closePopup, during)
  return next
}

function answer(): void {
  const { field, answered } = shown ?? {}
  const text = el('popup_field').value.trim()
  const button = el('popup_confirm')
  // The button stays disabled after one answer: a second tap or Enter must not send another.
  if (button.disabled) return
  if (field && !text) el('popup_field').focus()
  else if (answered) {
    button.disabled = true
    answered(text)
  } else closePopup()
}

export const popupRows: Row[] = [
  ['click', '#popup_confirm', answer],
  ['click', '#popup_cancel', () => (shown?.cancelled ?? closePopup)()],
  ['Enter', '#popup_field', answer],
]
