import { settings } from '../installation.ts'
import type { service } from '../lib/service/service.ts'

/** Where each earlier screen sends its commands, its sign-in's too. Those that aren't here send them where the current one does. */
export const addresses: Record<string, typeof service.address> = {
  index_v7: () => settings.api_url7,
}
