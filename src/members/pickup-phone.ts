import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'
import { changeSale, sale } from '../sale/sale.ts'

/** Saves the phone to call when the goods are ready, and on older sales screens an address. An empty field removes it. */
const keepContact = () => {
  changeSale({ pickupPhone: el('shiptelval').value, mailTo: el('inputemail').value.trim() })
  modal.close('shiptelarea')
}

export const pickupPhoneRows: Row[] = [
  ['click', '#chgshiptelbtn', keepContact],
  ['Enter', '#shiptelval, #shiptelvals, #inputemail', keepContact],
  // A number that wasn't saved mustn't stand there the next time.
  ['closed', '#shiptelarea', () => changeSale({ pickupPhone: sale.pickupPhone, mailTo: sale.mailTo })],
]
