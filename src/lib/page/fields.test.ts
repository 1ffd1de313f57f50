/*
 * Fills the fields of each dialog on the sales screen, closes it and records which fields still
 * differ from before. The dialogs share one record, compared at the end with the full list of
 * exceptions. A field that newly keeps its value, or no longer does, therefore fails the test.
 */
import { expect, it } from 'vitest'
import { showFragments } from '../../page-fixture.ts'
import { append, html } from './html.ts'
import { modal } from './modal.ts'
import { all } from './page.ts'

const fieldsOf = (dialog: Element) => all<HTMLInputElement>(':is(input, select, textarea):not([type=hidden])', dialog)
const held = ({ type, checked, value }: HTMLInputElement) => (/check|radio/.test(type) ? checked : value)

/** Types and chooses something else in a field. */
function fill(field: HTMLInputElement): void {
  if (field.matches('select')) {
    // A select takes only the value of an option it has; without this one, the next line would
    // leave nothing selected.
    append(field, html`<option>other</option>`)
    field.value = 'other'
  } else if (/check|radio/.test(field.type)) field.checked = !field.checked
  else field.value = field.type === 'date' ? '2024-03-05' : '1'.repeat(5)
}

it('empties a closed dialog for the next customer, but for what staff have chosen for themselves', async () => {
  showFragments('shell/sales-screen')
  // Without a first option, the one that `fill` adds would stand at index 0, and a select put back
  // to index 0 would still count as changed.
  for (const list of all('dialog select:empty')) append(list, html`<option>first</option>`)
  const kept: Record<string, string> = {}
  for (const dialog of all('dialog')) {
    // With the whole page in the document, this test would be slow.
    document.body.replaceChildren(dialog)
    const before = new Map(fieldsOf(dialog).map((field) => [field, held(field)]))
    const changed = () => [...before.keys()].filter((field) => held(field) !== before.get(field))
    modal.open(dialog.id)
    fieldsOf(dialog).forEach(fill)
    const filled = changed().length
    modal.close(dialog.id)
    await Promise.resolve()
    const stay = changed()
    // Says "all" if as many fields differ after closing as after filling, or else names their ids.
    if (stay.length) kept[dialog.id] = stay.length === filled ? 'all' : stay.map(({ id }) => id).join(' ')
  }
  expect(kept).toEqual({
    settingModal: 'all',
    printers: 'all',
    'print_label-modal': 'all',
    r_ol_setting: 'all',
    m_ol_setting: 'list_order_type date_range setdate setdate_end',
    edit_offlinepaymtn_date: 'offlinepaymtn_date_checkbox offlinepaymtn_comp_date_checkbox',
    // The three dialogs below are emptied when the sale, the drawer's shift or the parcel ends.
    shiptelarea: 'all',
    hand_over_modal: 'all',
    kavo_order: 'all',
  })
})
