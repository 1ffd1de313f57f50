import { fillPair } from '../lib/page/fields.ts'
import { modal } from '../lib/page/modal.ts'
import { el } from '../lib/page/page.ts'
import type { Row } from '../pos.ts'
import { changeSale, sale } from '../sale/sale.ts'

/** Saves the phone to call when the goods are ready. An empty field removes it. */
const keepPickupPhone = () => {
  changeSale({ pickupPhone: el('shiptelval').value })
  modal.close('shiptelarea')
}

export const pickupPhoneRows: Row[] = [
  ['click', '#chgshiptelbtn', keepPickupPhone],
  ['Enter', '#shiptelval, #shiptelvals', keepPickupPhone],
  // One that wasn't saved mustn't stand there the next time.
  ['closed', '#shiptelarea', () => fillPair('shiptelval', sale.pickupPhone)],
]
