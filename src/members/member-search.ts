/*
 * Searches members by name or phone and lists them in a dialog. `member_search` asks the service
 * and draws the rows; a tap on one closes the dialog and hands the id to `pos.addmyidfn`, which
 * looks the member up for the sale.
 */
import { listed } from '../lib/lists.ts'
import { html, icon, put } from '../lib/page/html.ts'
import { modal } from '../lib/page/modal.ts'
import { renewing } from '../lib/page/moved.ts'
import { notLoaded } from '../lib/page/not-loaded.ts'
import { el } from '../lib/page/page.ts'
import { both, t } from '../lib/page/texts.ts'
import { service } from '../lib/service/service.ts'
import { pos, type Row } from '../pos.ts'
import { askByText, leaveMemberField } from './member.ts'

interface Found {
  id: string
  show_text: string
  tel: string
}

/** Lists the members that match a name or a phone. */
export async function member_search(text: string): Promise<void> {
  // An empty list counts as not found, so `askByText` goes on to the next way of writing the text.
  const answer = askByText(
    text,
    (search) => service.post<{ result: Found[] }>('member_search', { search }, { latest: true, quiet: true }),
    ({ result }) => listed(result).length > 0,
  )
  const reply = await renewing('member_search_result', answer)
  // Once the dialog is closed, its list has been emptied, and a late answer mustn't fill it again.
  if (reply.over || !modal.isOpen('member_search_area')) return
  // If no answer came, the member field keeps its number.
  if (!reply.lost) leaveMemberField()
  if (!reply.ok) return put(el('member_search_result'), html`<li>${notLoaded(reply)}</li>`)
  const rows = listed(reply.result).map(
    ({ id, show_text, tel }) =>
      html`<li class="row"><button class="select_member" data-id="${id}">${show_text}</button>
        ${tel && html`<button class="search_member" data-id="${tel}" title="${t('訂單履歷', 'Order history')}">${icon('receipt')}</button>`}</li>`,
  )
  put(
    el('member_search_result'),
    rows.length ? html`${rows}` : html`<li class="soft">${both('找不到會員', 'No member found')}</li>`,
  )
}

function on_select_member_click({ dataset }: HTMLElement): void {
  modal.close('member_search_area')
  pos.addmyidfn(dataset.id!)
}

/**
 * Reads the field itself, so typing, the search button and the button to try again all search for
 * the same text.
 */
const search = () => {
  const text = el('member_search').value.trim()
  if (text) member_search(text)
}

export const memberSearchRows: Row[] = [
  ['click', '.select_member', on_select_member_click],
  ['change', '#member_search, #member_searchs', search],
  ['click', '#member_search_btn, #member_search_result .again', search],
  // The next customer mustn't see these members.
  ['closed', '#member_search_area', () => put(el('member_search_result'), html``)],
]
