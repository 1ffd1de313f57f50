import type { Commands } from '../command.ts'
import { cart } from './cart.ts'
import { catalogue } from './catalogue.ts'
import { checkout } from './checkout.ts'
import { choices } from './choices.ts'
import { coupons } from './coupons.ts'
import { couriers } from './couriers.ts'
import { credit } from './credit.ts'
import { display } from './display.ts'
import { gifts } from './gifts.ts'
import { labels } from './labels.ts'
import { lockers } from './lockers.ts'
import { members } from './members.ts'
import { orders } from './orders.ts'
import { paymentTerminal } from './payment-terminal.ts'
import { report } from './report.ts'
import { session } from './session.ts'
import { shift } from './shift.ts'
import { staffState } from './staff-state.ts'
import { stockTake } from './stock-take.ts'

/** Every command that the shop answers. */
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

/**
 * What each address answers: the current sales screen sends to the first, earlier ones to the others. Where an earlier
 * command has another form, its address has its own instead.
 */
export const addresses: Record<string, Commands> = {
  '/api/index10.php': commands,
  '/api/index9.php': commands,
  '/api/index7.php': commands,
  '/api/index6.php': commands,
  '/api/index5.php': commands,
  '/api/index2.php': commands,
  '/api/index.php': commands,
  '/api/get_data.php': { ...commands, ...lockers },
}
