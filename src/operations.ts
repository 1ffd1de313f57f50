import * as backoffice from './backoffice/index.ts'
import * as cart from './cart/index.ts'
import * as charges from './charges/index.ts'
import * as checkout from './checkout/index.ts'
import * as choices from './choices/index.ts'
import * as credit from './credit/index.ts'
import * as devices from './devices/index.ts'
import * as display from './display/index.ts'
import * as members from './members/index.ts'
import * as offline from './offline/index.ts'
import * as orders from './orders/index.ts'
import * as products from './products/index.ts'
import * as promotions from './promotions/index.ts'
import * as returns from './returns/index.ts'
import * as sale from './sale/index.ts'
import { staffOperations } from './staff-page.ts'
import * as stocktake from './stocktake/index.ts'
import * as terminal from './terminal/index.ts'

/** What one feature sets in motion in another, or an older sales screen replaces, by name. */
export const operations = {
  ...backoffice,
  ...cart,
  ...charges,
  ...checkout,
  ...choices,
  ...credit,
  ...devices,
  ...display,
  ...members,
  ...offline,
  ...orders,
  ...products,
  ...promotions,
  ...returns,
  ...sale,
  ...staffOperations,
  ...stocktake,
  ...terminal,
}
