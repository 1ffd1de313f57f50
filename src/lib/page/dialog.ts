import { lastOf } from '../lists.ts'
import { coverRest, frontBox } from './covers.ts'
import { append, Html, html, lines } from './html.ts'
import { page } from './leaving.ts'
import { modal } from './modal.ts'
import { noteMove, timeToNotice } from './moved.ts'
import { all } from './page.ts'
import { t } from './texts.ts'
import { notices } from './toast.ts'

type Done = () => void
type Message = string | Html

/**
 * A message for the browser's own boxes, which show text alone. Our own markup loses its tags. A text keeps every sign,
 * since "<" may belong to a product's name; only `<br>` becomes a line break.
 */
const plain = (message: Message | null): string =>
  !(message instanceof Html)
    ? String(message ?? '').replace(/<br\s*\/?>/gi, '\n')
    : (new DOMParser()
        .parseFromString(message.markup.replace(/<br\s*\/?>/gi, '\n').replace(/<\/p>/gi, '\n\n'), 'text/html')
        .body.textContent?.replace(/ +/g, ' ')
        .trim() ?? '')

export const composed = (text: Message, title?: Message) => (title ? `${plain(title)}\n\n${plain(text)}` : plain(text))

/** Callers may leave out the title, and pass their callbacks in its place. */
function untitled(
  title: Message | Done | undefined,
  done: (Done | undefined)[],
): [Message | undefined, ...(Done | undefined)[]] {
  return typeof title === 'function' ? [undefined, title, ...done] : [title, ...done]
}

const remove = (selector: string) => {
  for (const element of all(selector)) element.remove()
}

const spinner = html`<div class="preloader-spinner">${Array.from({ length: 12 }, (_, bar) => html`<i style="--bar: ${bar}"></i>`)}</div>`

/** Opens a box, under which nothing can be used. Remove it and call `coverRest`, so that the page can be used again. */
export function coverPage(text: Html, buttons: Html): HTMLElement {
  append(
    document.body,
    html`<div class="modal-overlay modal-confirm-html">
      <div class="modal-box" role="alertdialog" aria-modal="true" aria-labelledby="modal_text">
        <div id="modal_text">${text}</div>
        <div class="modal-actions">${buttons}</div>
      </div>
    </div>`,
  )
  coverRest()
  return document.body.lastElementChild as HTMLElement
}

/** What has the focus in a box: the field for an answer, or else "OK". */
const first = 'input, .btn-ok'

/** The messages that staff haven't closed yet: the same text opens no second box. */
const unread = new Set<string>()

/**
 * Opens a box of the page's own. A box of the browser would keep scanned codes from the page, and take the Enter at their
 * end for an answer.
 */
function openBox(content: Message, heading?: Message, ok?: Done, cancel?: Done): void {
  if (page.isTakenOver) {
    cancel?.()
    return
  }
  const title = heading && html`<div class="modal-title">${lines(heading)}</div>`
  const text = html`${title}<div class="modal-content">${lines(content ?? '')}</div>`
  if (!cancel && unread.has(text.markup)) return
  unread.add(text.markup)
  const opener = document.activeElement as HTMLElement | null
  const cancelButton = html`<button class="btn-cancel">${t('取消', 'Cancel')}</button>`
  const box = coverPage(text, html`${cancel && cancelButton}<button class="btn-ok primary">${t('確定', 'OK')}</button>`)
  const closeWith = (selector: string, done?: Done) =>
    box.querySelector(selector)?.addEventListener('click', () => {
      unread.delete(text.markup)
      box.remove()
      coverRest()
      // The focus goes back to where it was, unless another box or dialog has opened meanwhile.
      const dialog = lastOf(modal.stack())
      const next = dialog && !dialog.contains(opener) ? dialog : opener
      ;(frontBox()?.querySelector<HTMLElement>(first) ?? next)?.focus({ preventScroll: true })
      done?.()
    })
  closeWith('.btn-ok', ok)
  closeWith('.btn-cancel', cancel)
  box.querySelector<HTMLElement>(first)?.focus()
  // Staff need time to read a box before an answer counts. Questions need less: staff know most of them.
  noteMove('.modal-overlay', cancel ? timeToNotice / 2 : timeToNotice)
}

const preloader = (title?: Message): Html =>
  html`<div class="preloader-overlay preloader-lite" role="status"><div class="preloader-box">
    ${spinner}${title && html`<div class="preloader-lite-title">${lines(title)}</div>`}
  </div></div>`

/** Covers the page until staff can go on, also if other work hides its preloader meanwhile. Gives a function that ends it. */
export function holdPreloader(title: Message): () => void {
  append(document.body, preloader(title))
  const cover = document.body.lastElementChild!
  cover.classList.add('held')
  return () => cover.remove()
}

function confirmHtml(content: Message, title?: Message | Done, callbackOk?: Done, callbackCancel?: Done): void {
  const [heading, ok, cancel = () => {}] = untitled(title, [callbackOk, callbackCancel])
  openBox(content, heading, ok, cancel)
}

function promptHtml(question: Message, ok: (text: string) => void, cancel: Done): void {
  openBox(
    html`<label class="field"><span>${lines(question)}</span><input class="form-control" autocomplete="off" autocapitalize="none"></label>`,
    undefined,
    () => ok(field!.value),
    cancel,
  )
  const field = frontBox()?.querySelector('input')
}

/** These names are a fixed interface: keep even those that our own code doesn't call. */
export const dialog = {
  alert(text: Message = '', title?: Message | Done, callbackOk?: Done): void {
    const [heading, ok] = untitled(title, [callbackOk])
    openBox(text, heading, ok)
  },

  /** Like `prompt`, this opens a box of the browser, which a scanned code would answer. Our own code asks with `confirmHtml`. */
  confirm(text: Message, title?: Message | Done, callbackOk?: Done, callbackCancel?: Done): boolean {
    const [heading, ok, cancel] = untitled(title, [callbackOk, callbackCancel])
    const agreed = window.confirm(composed(text, heading))
    ;(agreed ? ok : cancel)?.()
    return agreed
  },

  confirm_refund(text: Message, title?: Message | Done, callbackOk?: Done, callbackCancel?: Done): boolean {
    return dialog.confirm(
      `${plain(text)}\n\n【確定】＝退款後撤銷\n【取消】＝直接撤銷`,
      title,
      callbackOk,
      callbackCancel,
    )
  },

  confirmHtml,
  promptHtml,
  htmlConfirm: confirmHtml,

  prompt(value = '', title = '訊息', callbackOk?: (text: string) => void, callbackCancel?: Done): string | null {
    const text = window.prompt(title, value)
    if (text === null) callbackCancel?.()
    else callbackOk?.(text)
    return text
  },

  /** `during` 0 keeps the toast until something removes it. */
  toast(text: Message, during: number | null | Done = 1500, closeCallBack?: Done): void {
    const close = typeof during === 'function' ? during : closeCallBack
    const time = typeof during === 'number' ? during : 1500
    append(notices(), html`<div class="simple-toast" role="status">${lines(text)}</div>`)
    const box = notices().lastElementChild as HTMLElement
    if (time <= 0) return
    setTimeout(() => {
      box.classList.add('leaving')
      setTimeout(() => {
        box.remove()
        close?.()
      }, 150)
    }, time)
  },

  showPreloader(title?: Message): void {
    dialog.hidePreloader()
    append(document.body, preloader(title))
  },
  hidePreloader: (): void => remove('.preloader-overlay:not(.held)'),

  showIndicator(): void {
    dialog.hideIndicator()
    append(document.body, html`<div class="indicator-lite"><div class="preloader-box">${spinner}</div></div>`)
  },
  hideIndicator: (): void => remove('.indicator-lite'),

  actions(groups: { text: string }[] | { text: string }[][]): void {
    const buttons = groups.flat()
    if (buttons.length) window.alert(buttons.map(({ text }) => `• ${text}`).join('\n'))
  },

  closeModal(): void {
    dialog.hidePreloader()
    dialog.hideIndicator()
    remove('.simple-toast')
  },
}
