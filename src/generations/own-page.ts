import { page } from '../lib/page/leaving.ts'
import { store } from '../lib/store/store.ts'

/** Some stores sell on a page of their own. `pages` names them by the stores' ids. */
export const leaveForOwnPage = (pages: Record<string, string>) => (): void => {
  const own = pages[store.get('store_id')]
  if (!own) return
  page.leaving = true
  location.replace(own)
}
