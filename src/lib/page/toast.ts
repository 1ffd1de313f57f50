import { type Html, html, lines, put } from './html.ts'

type Kind = 'info' | 'success' | 'warning' | 'error'

export const notices = (): Element => {
  const present = document.querySelector('.toasts')
  if (present) return present
  const made = document.createElement('div')
  made.className = 'toasts'
  document.body.prepend(made)
  return made
}

function raise(kind: Kind, text: string | Html, during: number): void {
  const box = document.createElement('div')
  box.className = `toast scale ${kind}`
  box.setAttribute('role', kind === 'error' ? 'alert' : 'status')
  box.style.setProperty('--during', `${during}ms`)
  put(box, html`<div>${lines(text)}</div><i class="progress"></i>`)
  // The same notice again takes the place of the first.
  for (const shown of notices().children) if (shown.textContent === box.textContent) shown.remove()
  notices().prepend(box)
  setTimeout(() => box.remove(), during)
}

const raising =
  (kind: Kind) =>
  (text: string | Html, during = 2000): void =>
    raise(kind, text, during)

const errors = (): Element[] => [...notices().querySelectorAll('.error')]

/** Short notices that disappear by themselves, the newest on top. */
export const toast = {
  info: raising('info'),
  success: raising('success'),
  warning: raising('warning'),
  error: raising('error'),
  errors,
  /**
   * Call this when something has worked, since the error of an earlier try may still be in sight. After a request, pass the
   * errors that were there before it, so that newer ones stay.
   */
  clearErrors(shown = errors()): void {
    for (const error of shown) error.remove()
  },
}
