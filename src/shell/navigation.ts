import { lastOf } from '../lib/lists.ts'
import { coverRest, frontBox, keepTabInside } from '../lib/page/covers.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import { openTab, panels } from '../lib/page/panels.ts'
import type { Row } from '../pos.ts'

/** Escape closes what lies on top: a box, as its "Cancel" does, a dialog, or else the menu or the side panel. */
function onKey(event: KeyboardEvent): void {
  if (event.defaultPrevented) return
  if (event.key === 'Tab') keepTabInside(event)
  if (event.key !== 'Escape') return
  const box = frontBox()
  const dialog = lastOf(modal.stack())
  if (box) box.querySelector<HTMLElement>('.btn-cancel, .btn-ok')?.click()
  else if (dialog) modal.close(dialog.id)
  else if (document.body.matches('.show-menu')) {
    showMenu(false)
    document.querySelector<HTMLElement>('[data-menu]')?.focus()
  } else panels.closeSidePanel()
}

/** On a phone the rail is a menu over everything else. */
function showMenu(shown?: boolean): void {
  document.body.classList.toggle('show-menu', shown)
  coverRest()
}

/** The × button of the dialog, if a tap has begun beside that dialog. */
let beside: Element | null | undefined

/**
 * A tap beside a short dialog closes it; a long form would be lost. The tap must also begin there: a dialog may move up for the
 * keypad while staff are tapping a field in it.
 */
function tapBeside(body: HTMLElement, { target, type }: Event): void {
  const close = type === 'click' ? beside : lastOf(modal.stack())?.querySelector('[data-brief] [data-close]')
  if (target === body) close?.dispatchEvent(new Event(type, { bubbles: true }))
  beside = target === body ? close : undefined
}

/** Controls whose markup names the dialog, the panel or the tab that they open. */
export const navigationRows: Row[] = [
  ['click', '[data-navigation-target]', ({ dataset }) => panels.open(dataset.navigationTarget!)],
  ['click', '[data-dialog]', ({ dataset }) => modal.toggle(dataset.dialog!)],
  ['Enter', '.modal-box input', (field) => field.closest('.modal-box')!.querySelector<HTMLElement>('.btn-ok')!.click()],
  ['click', '[data-close]', (button) => modal.close(button.closest('dialog')!.id)],
  // The cover around a dialog is a part of the body, which gets the taps on it.
  ['pointerdown click', 'body', tapBeside],
  ['keydown', 'body', (_, event) => onKey(event as KeyboardEvent)],
  // The cover over the products beside an open side panel is a part of the stage: a tap on it closes the panel.
  ['click', '.stage', (stage, { target }) => target === stage && panels.closeSidePanel()],
  ['click', '[data-skip]', ({ dataset }) => el(dataset.skip!).focus()],
  ['click', '[data-tab]', openTab],
  ['click', '[data-menu]', () => showMenu()],
  ['click', '.rail', () => showMenu(false)],
  // The cover over the page beside an open menu is a part of the body: a tap on it closes the menu.
  ['click', 'body', (body, { target }) => target === body && showMenu(false)],
]
