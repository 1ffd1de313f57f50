import type { Reply } from '../service/service.ts'
import { reasonFromService } from './foreign.ts'
import { type Html, html } from './html.ts'
import { both } from './texts.ts'

/**
 * Takes the place of a list that couldn't be loaded: the old one may be outdated, or about another customer. Each feature that
 * shows this handles its button, such as `#order_list_none .again`.
 */
export const notLoaded = ({ reason = '' }: Reply): Html => html`<div class="unread" role="alert">
  <p>${both('未能讀取。', 'This could not be loaded.')}</p>
  <p>${reasonFromService(reason)}</p>
  <button class="primary again">${both('再試一次', 'Try again')}</button>
</div>`
