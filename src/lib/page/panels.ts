import { coverRest } from './covers.ts'
import { byKeys } from './keys.ts'
import { afterFrame, all, el, nameByHeading } from './page.ts'

/** The control from which a side panel, or a panel with details, was opened. */
let opener: HTMLElement | null = null

/**
 * Moves the focus into the panel that opens: to a field only if staff work with keys. When a side panel or a panel with
 * details closes, the focus goes back to the control that opened it.
 */
function moveFocus(to: HTMLElement): void {
  const focused = document.activeElement as HTMLElement
  const isDetail = to.matches('.drawer, [data-entry]')
  const isLost = focused === document.body || !!focused.closest('.panel:not(.active), .drawer:not(.active)')
  if (to.contains(focused) || document.body.matches('.covered')) return
  if (!isLost && !isDetail && !focused.matches('[data-navigation-target]')) return
  const before = isLost && !isDetail && opener?.offsetParent ? opener : undefined
  const field = all('[data-first]', to).find(({ offsetParent }) => offsetParent)
  opener = isDetail ? focused : null
  to.tabIndex = -1
  ;(before ?? ((byKeys() && field) || to)).focus({ preventScroll: true })
}

/** The panel opened last. The cart doesn't count on a wide screen, where another panel stays in sight beside it. */
function inSight(): string {
  const last = document.body.dataset.panel ?? 'chat'
  const beside = last === 'pos' && all('.panel.active').find(({ offsetParent }) => offsetParent)
  return beside ? beside.id : last
}

/**
 * The screen shows one panel of the stage at a time (`chat` is the catalogue); a side panel (`.drawer`) lies over the
 * catalogue without replacing it; the cart `pos` is always there, except on a phone, where it is one more panel.
 */
export const panels = {
  open(id: string): void {
    const panel = document.getElementById(id)
    if (!panel) return
    const from = inSight()
    const back = panel.querySelector<HTMLElement>('[data-back]')
    if (back && from !== id) {
      back.dataset.navigationTarget = from
      panel.dataset.entry = from
    }
    document.body.classList.toggle('show-cart', id === 'pos')
    document.body.classList.toggle('show-drawer', panel.matches('.drawer'))
    document.body.dataset.panel = id
    for (const other of all('.panel, .drawer')) {
      const stays = id === 'pos' && other.matches('.panel')
      if (!stays) other.classList.toggle('active', other === panel || (panel.matches('.drawer') && other.id === 'chat'))
    }
    const entries = all('.entry[data-navigation-target]')
    // In the menu, a panel with a back button counts as a part of the panel that it was opened from.
    const place = panel.dataset.entry ?? id
    const current = entries.find(({ dataset }) => dataset.navigationTarget === place) ?? entries[0]
    for (const entry of entries) entry.classList.toggle('active', entry === current)
    nameByHeading(panel)
    // `opened` comes after the other handlers of the same tap: they may load the panel's list themselves.
    queueMicrotask(() => panel.dispatchEvent(new CustomEvent('opened', { bubbles: true, detail: from })))
    const settle = () => {
      if (document.body.dataset.panel !== id) return
      moveFocus(panel)
      coverRest()
    }
    // Moving the focus is slow, so after a tap it waits for the next frame. With keys, the next one may follow at once.
    if (byKeys()) settle()
    else afterFrame().then(settle)
  },

  /** Back to the catalogue. */
  close: (): void => panels.open('chat'),

  /** Shows the cart, and on a wide screen the products beside it. */
  toCart(): void {
    panels.close()
    panels.open('pos')
  },

  /** Closes the open side panel, as its × does. */
  closeSidePanel: (): void => document.querySelector<HTMLElement>('.drawer.active [data-navigation-target]')?.click(),

  isOpen: (id: string): boolean => !!document.getElementById(id)?.classList.contains('active'),
}

/** Shows the part of the page that a tab names with `data-tab`, and hides the parts of the tabs beside it. */
export function openTab(tab: HTMLElement): void {
  for (const other of all('[data-tab]')) {
    if (other.parentElement !== tab.parentElement) continue
    other.setAttribute('aria-selected', String(other === tab))
    el(other.dataset.tab!).hidden = other !== tab
  }
  // On a phone the last tabs are partly out of sight.
  tab.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}
