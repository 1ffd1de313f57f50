import { keepKeysInDialog, modal } from '../lib/page/modal.ts'
import { openTab, panels } from '../lib/page/panels.ts'
import type { Row } from '../pos.ts'

/** Escape closes what lies on top: a dialog, or else the drawer. */
function onKey(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.defaultPrevented && !modal.stack().length) panels.closeDrawer()
  else keepKeysInDialog(event)
}

/** Controls whose markup names the dialog, the panel or the tab that they open. */
export const navigationRows: Row[] = [
  ['click', '[data-dialog]', ({ dataset }) => modal.toggle(dataset.dialog!)],
  ['click', '[data-close]', (button) => modal.close(button.closest('dialog')!.id)],
  ['keydown', 'body', (_, event) => onKey(event as KeyboardEvent)],
  ['click', '[data-navigation-target]', ({ dataset }) => panels.open(dataset.navigationTarget!)],
  // The cover over the products beside an open drawer is a part of the stage: a tap on it closes the drawer.
  ['click', '.stage', (stage, { target }) => target === stage && panels.closeDrawer()],
  ['click', '[data-tab]', openTab],
  ['click', '[data-menu]', () => document.body.classList.toggle('show-menu')],
  ['click', '.rail', () => document.body.classList.remove('show-menu')],
  // The cover over the page beside an open menu is a part of the body: a tap on it closes the menu.
  ['click', 'body', (body, { target }) => target === body && body.classList.remove('show-menu')],
]
