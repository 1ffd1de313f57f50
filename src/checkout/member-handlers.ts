/*
 * Ties the controls for members and the pickup phone to their actions, as rows of event, selector
 * and handler. A handler is a function, which gets the element and then the event, or a name given
 * as text. Input is read from the page when the event comes, so no copy is kept here.
 */
import { modal } from '../lib/modal.ts'
import { el, setText } from '../lib/page.ts'
import { isEnter, pos, type Row } from '../pos.ts'
import { clear_member_search } from './member-search.ts'

/**
 * The text is trimmed first, so a field with only spaces starts no search.
 */
const search = () => {
  const text = el('member_search').value.trim()
  if (text) pos.member_search(text)
}

/** The phone to call when the goods are ready; an empty one takes it back. */
const keepPickupPhone = () => {
  setText('#setshiptel', el('shiptelval').value)
  modal.close('shiptelarea')
}

/**
 * In the rows that test `value`, an empty field ends the handler before `pos.addmyidfn` is called.
 */
export const memberHandlers: Row[] = [
  ['click', '#lv_name, #detach_member', 'on_lv_name_click'],
  ['change', '#inputmyid', ({ value }) => value && pos.addmyidfn(value)],
  ['keyup', '#inputmyids', ({ value }, event) => isEnter(event) && value && pos.addmyidfn(value)],
  ['click', '#member_search_ok', () => pos.addmyidfn(el('inputmyid').value)],
  ['change', '#member_search, #member_searchs', search],
  ['click', '#member_search_btn', search],
  ['closed', '#member_search_area', clear_member_search],
  ['click', '.select_member', 'on_select_member_click'],
  ['click', '#checkorder :is(a, button)', () => modal.close('member_menu')],
  ['click', '.pt_auto_save_add', ({ dataset }) => pos.ask_points_plan(dataset.user_id!, 1)],
  ['click', '.pt_auto_save_cancel', ({ dataset }) => pos.ask_points_plan(dataset.user_id!, 0)],
  ['click', '#conn_tel', 'conn_tel'],
  ['click', '#add_member_btn', 'add_member'],
  ['click', '#chgshiptelbtn', keepPickupPhone],
  ['keyup', '#shiptelvals', (_, event) => isEnter(event) && keepPickupPhone()],
]
