import { settings } from '../installation.ts'
import { goTo } from '../lib/page/leaving.ts'
import { screen, store } from '../lib/store/store.ts'

/** The older sales screen that has opened this display. Empty: the current one. */
const beside = new URLSearchParams(location.search).get('beside') ?? ''

/** Reads what the sales screen on the same device has stored, if there is one. A display changes nothing of that. */
export function atSalesScreen<Value>(read: () => Value): Value {
  const { mark } = screen
  screen.mark = beside
  try {
    return read()
  } finally {
    screen.mark = mark
  }
}

const read = () => ({
  id: store.get('store_id'),
  /** The names of its realtime channels begin with this. */
  name: store.get('store_name'),
  shownName: store.get('store_showname'),
  logo: `${settings.path_img}store_logo/${store.get('storelogo')}`,
  /** The host of its online shop. */
  shop: store.get('store_url'),
  /** Its members show a card, and type nothing. */
  cardsOnly: store.get('pos_qronly') === '1',
  banners: store.get('banner_list').map(({ photo_link }) => `${settings.path_img}banner/${photo_link}`),
  categories: store.get('store_category'),
  /** Only a sales screen on the same device has them. */
  englishCategories: store.get('store_category_en'),
})

/** The shop whose display this is: the one that it was signed in to, or else that of the sales screen on this device. */
export function merchant() {
  const own = read()
  return own.id ? own : atSalesScreen(read)
}

/** A display that belongs to no shop yet has to be signed in. */
export function checkStore(): void {
  if (!merchant().id) goTo('login')
}
