/*
 * Gives one function for each kind of notice, all of which go through `raise`. It builds a box,
 * takes away a shown one with the same text, and sets a timer to remove the new one.
 */
import { type Html, html, lines, put } from './html.ts'

type Kind = 'info' | 'success' | 'warning' | 'error'

const container = (): Element => {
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
  // Screen readers interrupt for an `alert`, but let a `status` wait.
  box.setAttribute('role', kind === 'error' ? 'alert' : 'status')
  box.style.setProperty('--during', `${during}ms`)
  put(box, html`<div>${lines(text)}</div><i class="progress"></i>`)
  // Said once more, it isn't shown twice.
  for (const shown of container().children) if (shown.textContent === box.textContent) shown.remove()
  // Comes after the search for equal texts, or the new box would find and remove itself.
  container().prepend(box)
  // If an equal notice has already removed this box, removing it again does nothing.
  setTimeout(() => box.remove(), during)
}

/** Short notices that leave by themselves, the newest on top. */
export const toast = Object.fromEntries(
  (['info', 'success', 'warning', 'error'] as const).map((kind) => [
    kind,
    (text: string | Html, during = 2000) => raise(kind, text, during),
  ]),
) as Record<Kind, (text: string | Html, during?: number) => void>
