import { lastOf } from '../lists.ts'
import { all } from './page.ts'

/** Notices and the keypad lie above boxes, dialogs and menus, and can be used there. */
const above = '.toasts, #keypad'

/** The newest message box. It lies directly in the body, so the rest of the page needn't be searched. */
export const frontBox = (): Element | undefined =>
  lastOf([...document.body.children].filter((part) => part.matches('.modal-overlay')))

/** Waits until staff have closed all message boxes. */
export const boxesClosed = (): Promise<void> =>
  new Promise((done) => {
    const look = () => {
      if (frontBox()) return
      watcher.disconnect()
      done()
    }
    const watcher = new MutationObserver(look)
    watcher.observe(document.body, { childList: true })
    look()
  })

/** The box, the dialog or the menu that covers the rest of the page, if there is one. */
function front(): Element | null | undefined {
  const { body } = document
  return (
    frontBox() ??
    [...body.children].find((part) => part.matches('dialog[open]:not(.behind)')) ??
    (body.matches('.show-menu') ? body.querySelector('.rail') : null)
  )
}

export const isCovered = (): boolean => !!front()

/** Whether the whole page waits, for an answer or for an order on its way. Staff can only type, and answer boxes. */
export const isWaiting = (): boolean =>
  [...document.body.children].some((part) => part.matches('.preloader-overlay')) ||
  (document.body.matches('.submitting') && !front())

/**
 * Hides covered parts of the page from screen readers. Call this once the focus has moved to what has opened, or before it
 * goes back from what has closed. `inert` would keep keys away as well, but it makes the browser work out the styles of all
 * tiles anew: 200 ms on an old tablet. So only message boxes use it, which are rare. Under dialogs and menus,
 * `keepTabInside` keeps keys away.
 */
export function coverRest(): void {
  const cover = front()
  const isBox = !!cover?.matches('.modal-overlay')
  const isDrawerOpen = document.body.matches('.show-drawer')
  const parts = [...document.body.children, ...(document.querySelector('.stage')?.children ?? [])]
  for (const part of parts) {
    if (!part.matches('body > :not(dialog), dialog[open], .panel')) continue
    const isBeneath = part.matches('.panel') ? isDrawerOpen : !!cover && part !== cover && !part.matches(above)
    part.toggleAttribute('inert', isBeneath && isBox)
    if (isBeneath) part.setAttribute('aria-hidden', 'true')
    else part.removeAttribute('aria-hidden')
  }
}

const controls = 'input:not([type=hidden]), select, textarea, button, a[href], summary, [tabindex="0"]'

/**
 * Keeps the Tab key inside the dialog, menu or side panel (`.drawer`) that covers other parts of the page. A side panel
 * covers only the products: the cart stays in use.
 */
export function keepTabInside(event: KeyboardEvent): void {
  const cover = front() ?? document.querySelector('.drawer.active')
  const { activeElement } = document
  if (!cover || (cover.matches('.drawer') && activeElement?.closest('.cart'))) return
  const usable = all(controls, cover).filter((control) => control.offsetParent && !control.matches(':disabled'))
  const [first, last] = [usable[0], lastOf(usable)]
  const leaves = activeElement === (event.shiftKey ? first : last)
  if (!leaves && cover.contains(activeElement)) return
  event.preventDefault()
  ;(event.shiftKey ? last : first)?.focus()
}
