/*
 * Joins the event rows of the member features into one list, in the order in which they are spread
 * here.
 */
import type { Row } from '../pos.ts'
import { memberRows } from './member.ts'
import { memberSearchRows } from './member-search.ts'
import { newMemberRows } from './new-member.ts'
import { pickupPhoneRows } from './pickup-phone.ts'
import { pointsPlanRows } from './points-plan.ts'
import { verificationRows } from './verification.ts'

export const membersHandlers: Row[] = [
  ...memberRows,
  ...memberSearchRows,
  ...pointsPlanRows,
  ...verificationRows,
  ...newMemberRows,
  ...pickupPhoneRows,
]
