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

/**
 * Makes covered parts of the page `inert`, so that keys and screen readers don't reach them either. Call this after each
 * change of what covers the page. Parts that are free again change at once, since one may get the focus next. The others
 * change after the next frame: with all the tiles, that takes an old tablet 50 ms.
 */
export function coverRest(): void {
  const updateInert = (parts: string) => {
    const cover = front()
    const isDrawerOpen = document.body.matches('.show-drawer')
    for (const part of all(parts)) {
      const isBeneath = part.matches('.panel') ? isDrawerOpen : !!cover && part !== cover && !part.matches(above)
      part.toggleAttribute('inert', isBeneath)
    }
  }
  updateInert('[inert]')
  afterFrame().then(() => updateInert('body > :not(dialog), dialog[open], .stage > .panel'))
}
