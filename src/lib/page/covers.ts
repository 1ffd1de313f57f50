import { afterFrame, all } from './page.ts'

/** Notices and the keypad lie above everything, and can always be used. */
const above = '.toasts, #keypad'

/** The box, the dialog or the menu that covers the rest of the page, if there is one. */
function front(): Element | null | undefined {
  const { body } = document
  const parts = [...body.children]
  return (
    parts.findLast((part) => part.matches('.modal-overlay')) ??
    parts.find((part) => part.matches('dialog[open]:not(.behind)')) ??
    (body.matches('.show-menu') ? body.querySelector('.rail') : null)
  )
}

/** Whether the whole page waits, for an answer or for an order on its way. Nothing on it can be used meanwhile. */
export const isWaiting = (): boolean =>
  [...document.body.children].some((part) => part.matches('.preloader-overlay')) ||
  (document.body.matches('.submitting') && !front())

/** Frees a part of the page at once, because it gets the focus next. */
export function uncover(part: Element): void {
  for (let covered = part.closest('[inert]'); covered; covered = part.closest('[inert]'))
    covered.removeAttribute('inert')
}

function updateInert(): void {
  const cover = front()
  const isDrawerOpen = document.body.matches('.show-drawer')
  for (const part of all('[inert], body > :not(dialog), dialog[open], .stage > .panel')) {
    const isBeneath = part.matches('.panel') ? isDrawerOpen : !!cover && part !== cover && !part.matches(above)
    part.toggleAttribute('inert', isBeneath)
  }
}

/**
 * Makes covered parts of the page `inert`, so that keys and screen readers don't reach them either. Call this after each
 * change of what covers the page. The parts change after the next frame: with all the tiles, that takes an old tablet
 * 50 ms, and nobody has to wait for it.
 */
export const coverRest = (): Promise<void> => afterFrame().then(updateInert)
