import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'
import { changeSale, sale } from '../sale/sale.ts'

/** Saves the phone to call when the goods are ready. Older sales screens also have a field for an email address. */
const keepContact = () => {
  changeSale({ pickupPhone: el('shiptelval').value, mailTo: el('inputemail').value.trim() })
  modal.close('shiptelarea')
}

export const pickupPhoneRows: Row[] = [
  ['click', '#chgshiptelbtn', keepContact],
  ['Enter', '#shiptelval, #shiptelvals, #inputemail', keepContact],
  // Put the saved number back, in case staff typed another one without saving it.
  ['closed', '#shiptelarea', () => changeSale({ pickupPhone: sale.pickupPhone, mailTo: sale.mailTo })],
]
