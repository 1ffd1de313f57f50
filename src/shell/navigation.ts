import { keepKeysInDialog, modal } from '../lib/modal.ts'
import { openTab, panels } from '../lib/panels.ts'
import type { Row } from '../pos.ts'

/** What the markup alone says: which dialog, panel or tab a control opens. */
export const navigationRows: Row[] = [
  ['click', '[data-dialog]', ({ dataset }) => modal.toggle(dataset.dialog!)],
  ['click', '[data-close]', (button) => modal.close(button.closest('dialog')!.id)],
  ['keydown', 'body', (_, event) => keepKeysInDialog(event as KeyboardEvent)],
  ['click', '[data-navigation-target]', ({ dataset }) => panels.open(dataset.navigationTarget!)],
  ['click', '[data-tab]', openTab],
  ['click', '[data-menu]', () => document.body.classList.toggle('show-menu')],
  ['click', '.rail, .stage, .to-cart', () => document.body.classList.remove('show-menu')],
]
