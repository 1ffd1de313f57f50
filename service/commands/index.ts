import type { Commands } from '../command.ts'
import { cart } from './cart.ts'
import { catalogue } from './catalogue.ts'
import { checkout } from './checkout.ts'
import { choices } from './choices.ts'
import { coupons } from './coupons.ts'
import { credit } from './credit.ts'
import { display } from './display.ts'
import { gifts } from './gifts.ts'
import { labels } from './labels.ts'
import { members } from './members.ts'
import { session } from './session.ts'
import { terminal } from './terminal.ts'

/** Every command that the shop answers. */
export const commands: Commands = {
  ...session,
  ...terminal,
  ...catalogue,
  ...choices,
  ...cart,
  ...members,
  ...checkout,
  ...coupons,
  ...gifts,
  ...credit,
  ...display,
  ...labels,
}
