import { el } from '../page/page.ts'

/** Whether staff have chosen to sell without the service. The choice ends with the page. */
export const isOffline = (): boolean => el('offline_mode').value === '1'
