import { afterFrame, all } from './page.ts'

/** Whatever covers the page, notices are read and the keypad is typed on. */
const above = '.toasts, #keypad'

/** What lies on top, of all that can be worked with. */
function front(): Element | null | undefined {
  const { body } = document
  const parts = [...body.children]
  return (
    parts.findLast((part) => part.matches('.modal-overlay')) ??
    parts.find((part) => part.matches('dialog[open]:not(.behind)')) ??
    (body.matches('.show-menu') ? body.querySelector('.rail') : null)
  )
}

/** While everybody waits, for an answer or for an order on its way, nothing can be worked with. */
export const isWaiting = (): boolean =>
  [...document.body.children].some((part) => part.matches('.preloader-overlay')) ||
  (document.body.matches('.submitting') && !front())

/**
 * What fingers can't reach is out of reach for keys and reading aids too. Whoever lays or lifts a cover calls this. What
 * comes into reach does so at once, for it may get the focus. The rest follows the frame: an old tablet takes 50 ms to
 * tell all the tiles.
 */
export function coverRest(): void {
  const settle = (parts: string) => {
    const cover = front()
    const isDrawerOpen = document.body.matches('.show-drawer')
    for (const part of all(parts)) {
      const isBeneath = part.matches('.panel') ? isDrawerOpen : !!cover && part !== cover && !part.matches(above)
      part.toggleAttribute('inert', isBeneath)
    }
  }
  settle('[inert]')
  afterFrame().then(() => settle('body > :not(dialog), dialog[open], .stage > .panel'))
}
