import type { Commands } from './command.ts'
import { paymentTerminal } from './devices/commands.ts'
import { display } from './devices/display.ts'
import { members } from './members/commands.ts'
import { coupons } from './members/coupon-commands.ts'
import { credit } from './members/credit.ts'
import { checkout } from './orders/checkout.ts'
import { orders } from './orders/commands.ts'
import { couriers } from './orders/couriers.ts'
import { cart } from './products/cart.ts'
import { choices } from './products/choices.ts'
import { catalogue } from './products/commands.ts'
import { gifts } from './products/gifts.ts'
import { labels } from './products/labels.ts'
import { session } from './staff/session.ts'
import { staffState } from './staff/staff-state.ts'
import { stockTake } from './stock-take/commands.ts'
import { report } from './takings/report.ts'
import { shift } from './takings/shift.ts'

/** The commands that the shop answers for the current sales screen. */
export const commands: Commands = {
  ...session,
  ...staffState,
  ...catalogue,
  ...choices,
  ...cart,
  ...members,
  ...checkout,
  ...coupons,
  ...gifts,
  ...credit,
  ...paymentTerminal,
  ...display,
  ...labels,
  ...shift,
  ...report,
  ...stockTake,
  ...orders,
  ...couriers,
}
