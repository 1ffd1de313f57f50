import type { Row } from '../pos.ts'
import { creditHandlers } from './credit/handlers.ts'
import { memberHandlers } from './member-handlers.ts'
import { promotionHandlers } from './promotion-handlers.ts'

export const checkoutHandlers: Row[] = [
  ...memberHandlers,
  ...promotionHandlers,
  ...creditHandlers,
  ['click', '#gocheckout', 'gocheckoutbtn'],
  ['click', '#payamtinput', 'on_payamtinput_click'],
  ['input change', '#payamtinput', 'on_payamtinput_change'],
  ['click', '.moplist', 'on_moplist_click'],
  ['click', '.clickpaylist', 'on_clickpaylist_click'],
  ['click', '#setpayment', 'on_setpayment_click'],
  ['click', '#gogocheckoutbtn', 'on_gogocheckoutbtn_click'],
  ['keydown', 'body', 'on_checkout_keydown'],
]
