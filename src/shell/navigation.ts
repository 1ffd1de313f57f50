import { keepKeysInDialog, modal } from '../lib/page/modal.ts'
import { openTab, panels } from '../lib/page/panels.ts'
import type { Row } from '../pos.ts'

/** Escape leaves what lies on top: a dialog, or else the drawer. */
function onKey(event: KeyboardEvent): void {
  if (event.key === 'Escape' && !event.defaultPrevented && !modal.stack().length) panels.closeDrawer()
  else keepKeysInDialog(event)
}

/** What the markup alone says: which dialog, panel or tab a control opens. */
export const navigationRows: Row[] = [
  ['click', '[data-dialog]', ({ dataset }) => modal.toggle(dataset.dialog!)],
  ['click', '[data-close]', (button) => modal.close(button.closest('dialog')!.id)],
  ['keydown', 'body', (_, event) => onKey(event as KeyboardEvent)],
  ['click', '[data-navigation-target]', ({ dataset }) => panels.open(dataset.navigationTarget!)],
  // What is drawn over the rest of the stage belongs to the stage itself.
  ['click', '.stage', (stage, { target }) => target === stage && panels.closeDrawer()],
  ['click', '[data-tab]', openTab],
  ['click', '[data-menu]', () => document.body.classList.toggle('show-menu')],
  ['click', '.rail', () => document.body.classList.remove('show-menu')],
  // What is drawn over all that lies beside the menu belongs to the body itself.
  ['click', 'body', (body, { target }) => target === body && body.classList.remove('show-menu')],
]
