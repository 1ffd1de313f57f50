import purifier from 'dompurify'
import { settings } from '../../installation.ts'
import { Html, put } from './html.ts'

/** The tags that markup from outside may have, and the attributes besides `data-` and `aria-`: no scripts and no styles. */
const allowed = {
  ALLOWED_TAGS: [
    ...['b', 'br', 'button', 'c', 'div', 'em', 'font', 'h3', 'h4', 'hr', 'i', 'img', 'li', 'ol', 'p', 's'],
    ...['option', 'select', 'small', 'span', 'strong', 'table', 'tbody', 'td', 'th', 'thead', 'tr', 'u', 'ul'],
  ],
  ALLOWED_ATTR: ['alt', 'class', 'colspan', 'hidden', 'id', 'rowspan', 'selected', 'src', 'title', 'value'],
}

/** Markup that the sales screen has drawn and sent to the customer display. */
export const fromOtherPage = (markup: string): Html => new Html(purifier.sanitize(markup, allowed))

/** The controls that the service may write: those that the sales screen has handlers for. */
const controls = [
  ...['updatepayway', 'chgpayment', 'chgpayment2', 'refundpayment', 'refund_voucher_modal', 'conn_tel'],
  ...['viewmemhistory', 'get_transfer_order', 'clang_text', 'use_lv_off'],
]

/** Pictures from elsewhere would tell their host who looks at which order. */
const isOwnPicture = (address: string): boolean =>
  [document.baseURI, new URL(settings.path_img, document.baseURI).href].some(
    (own) => new URL(own).origin === new URL(address, document.baseURI).origin,
  )

/**
 * A link must not end the sale, so it opens a new tab. A link to the sales screen itself does nothing, since a second one
 * would take over from this tab.
 */
function keepSale(link: HTMLAnchorElement): void {
  const [page, target] = [document.URL, link.href].map((address) => address.split('#')[0])
  Object.assign(link, page === target ? { href: '#' } : { target: '_blank', rel: 'noopener' })
}

/**
 * Removes all ids and classes but those of `controls`. Our code finds its elements by their ids: if the service sent
 * `<b id="cartarea">`, the cart would be drawn there.
 */
function keepControls(element: Element): void {
  const isEntry = element.matches('.viewmemhistory')
  if (!controls.includes(element.id) && !isEntry) element.removeAttribute('id')
  for (const name of [...element.classList]) if (!controls.includes(name)) element.classList.remove(name)
  if (element instanceof HTMLAnchorElement && element.href) keepSale(element)
  if (element instanceof HTMLImageElement && !isOwnPicture(element.src)) element.remove()
}

/** Turns fields that are buttons into `<button>`, whose look and language change with the page's, and removes all others. */
function asButton(input: HTMLInputElement): void {
  const button = document.createElement('button')
  for (const { name, value } of input.attributes) button.setAttribute(name, value)
  button.textContent = input.value
  if (['button', 'submit'].includes(input.type)) input.replaceWith(button)
  else input.remove()
}

const allowedToService = {
  ALLOWED_TAGS: [...allowed.ALLOWED_TAGS, 'a', 'input'],
  ALLOWED_ATTR: [...allowed.ALLOWED_ATTR, 'disabled', 'href', 'type'],
  RETURN_DOM_FRAGMENT: true as const,
}

/** Markup that the service composed. */
export function fromService(markup: unknown): Html {
  const part = document.createElement('div')
  part.append(purifier.sanitize(String(markup ?? ''), allowedToService) ?? '')
  part.querySelectorAll('input').forEach(asButton)
  part.querySelectorAll('*').forEach(keepControls)
  return new Html(part.innerHTML)
}

/** The text of markup that the service composed, with its line breaks. */
export function textFromService(markup: unknown): string {
  const part = document.createElement('div')
  put(part, fromService(markup))
  for (const end of part.querySelectorAll('br')) end.replaceWith('\n')
  return part.textContent
}

const emphasis = ['b', 'br', 'em', 'font', 'i', 'p', 'small', 'span', 'strong', 'u']

/**
 * Why the service refused something: a text, in which it marks some words and breaks lines. (It stands in an element
 * because happy-dom loses a text that comes first.)
 */
export const reasonFromService = (text = ''): Html =>
  new Html(
    purifier.sanitize(`<span>${text.replace(/\r\n|\n/g, '<br>')}</span>`, {
      ALLOWED_TAGS: emphasis,
      ALLOWED_ATTR: [],
      ALLOW_DATA_ATTR: false,
    }),
  )
