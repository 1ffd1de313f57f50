import { settings } from '../installation.ts'
import type { service } from '../lib/service/service.ts'

type Address = typeof service.address

/** `commands` names the commands of each newer service. Mails go to the main site, and all the rest to the earliest service. */
const several =
  (commands: Partial<Record<keyof typeof settings, string>>): Address =>
  (todo, own) => {
    // When ticked orders change their status, those that need a supervisor's code come with `updatepayway`. They go to the
    // earliest service.
    const isOfMany = todo === 'order_order_status_pos' && 'updatepayway' in own
    const found = Object.entries({ mailUrl: 'velasendmail', ...commands }).find(
      ([, taken]) => !isOfMany && taken.split(' ').includes(todo),
    )
    return String(settings[(found?.[0] ?? 'api_url_old') as 'api_url_old'])
  }

const ofFourth =
  'upload_tmp download_tmp search_product2 grenewsku update_item_sku update_item_qty get_wholesale_price update_cart nqrc_myid get_coupon check_stock checkout_voucher_v2 reprint_receipt order_order_status_pos getreport2 pay_return_record'
const fourth = several({ api_url: `${ofFourth} order_order_status_pos2`, api_url2: 'checkout_pos_v4' })

const newToFifth = several({
  api_url5:
    'upload_tmp download_tmp checkout_pos_v4 getshoporder chgpayway2 order_order_status_pos order_order_status_pos2',
  api_url: ofFourth,
})
/** The fifth generation sends some requests as the fourth does: for orders of the older layout, and with a supervisor's code. */
const fifth: Address = (todo, own) => {
  const isOlder = 'vcode' in own || (todo === 'getshoporder' && !('store_id' in own))
  return (isOlder ? fourth : newToFifth)(todo, own)
}

/** Where each older sales screen and its sign-in send their commands. Screens that aren't here use the current one's address. */
export const addresses: Record<string, Address> = {
  index_v5: fifth,
  index_v6: () => settings.api_url6,
  index_v7: () => settings.api_url7,
  index_v9: () => settings.api_url9,
  index_v90: () => settings.api_url7,
  index_v91: () => settings.api_url9,
  index_v4: fourth,
  index_v401: fourth,
  index_v402: fourth,
  xindex_v4_ios: several({ api_url: ofFourth, api_url2: 'checkout_pos_v4' }),
  index_v2: several({ api_url: 'grenewsku' }),
  xindex_v2: several({}),
  index_v1: several({}),
}
