import { el } from '../lib/page/page.ts'

/** Staff sell without the service. The choice holds until the page is left. */
export const isOffline = (): boolean => el('offline_mode').value === '1'
