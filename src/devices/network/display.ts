import { printable } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import { pos } from '../../pos.ts'
import { encode } from '../code-page.ts'
import { post } from './driver.ts'
import { element, spelled } from './request.ts'

/** Shows a name on the customer display of the network printer. The sale doesn't wait for it, nor fail without a display. */
export function star_display(title: string): void {
  if (pos.getplatform() !== 'browser' || !store.has('staripadd')) return
  const bytes = [...encode(printable(title), 950)].map(spelled).join('')
  post(
    'SendDisplayExtMessage',
    element('clearscreen', { type: 'all' }) +
      element('cursor', { position: 'home' }) +
      element('text', { codepage: 'big5', binary: 'true' }, bytes),
    4000,
  ).catch(() => {})
}
