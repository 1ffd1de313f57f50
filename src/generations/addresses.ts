import { settings } from '../installation.ts'
import type { service } from '../lib/service/service.ts'

/** New barcodes come from another service. */
const earliest = (todo: string): string => (todo === 'grenewsku' ? settings.api_url : settings.api_url_old)

/** Where each earlier screen sends its commands, its sign-in's too. Those that aren't here send them where the current one does. */
export const addresses: Record<string, typeof service.address> = {
  index_v7: () => settings.api_url7,
  index_v9: () => settings.api_url9,
  index_v90: () => settings.api_url7,
  index_v91: () => settings.api_url9,
  index_v2: earliest,
  xindex_v2: earliest,
  index_v1: earliest,
}
