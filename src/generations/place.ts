import { service } from '../lib/service/service.ts'
import { addresses } from './addresses.ts'

const screen = document.documentElement.dataset.screen ?? ''

/** What an older sales screen has apart from the current one: its pages, what it keeps on a device, and its service. */
export const place = {
  mark: `${screen}:`,
  pages: {
    index: screen,
    login: screen.replace('index', 'login'),
    tolvane: screen.replace('index', 'tolvane'),
  },
  service: { address: addresses[screen] ?? service.address },
}
