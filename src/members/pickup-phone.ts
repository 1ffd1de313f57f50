import { modal } from '../lib/modal.ts'
import { el, setText } from '../lib/page.ts'
import { isEnter, type Row } from '../pos.ts'

/** The phone to call when the goods are ready; an empty one takes it back. */
const keepPickupPhone = () => {
  setText('#setshiptel', el('shiptelval').value)
  modal.close('shiptelarea')
}

export const pickupPhoneRows: Row[] = [
  ['click', '#chgshiptelbtn', keepPickupPhone],
  ['keyup', '#shiptelvals', (_, event) => isEnter(event) && keepPickupPhone()],
]
