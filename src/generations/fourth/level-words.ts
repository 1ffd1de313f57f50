import { levelWords } from '../../members/member-panel.ts'

/** Before the sixth generation the discount of a member's level had other names. */
export const nameDiscounts = (): void =>
  void Object.assign(levelWords, {
    ending: [' 優惠', ' discount'],
    discounts: [
      ['預售折扣', 'Pre-sale discount'],
      ['團購折扣', 'Group purchase discount'],
      ['代購折扣', 'Purchasing discount'],
    ],
  } satisfies typeof levelWords)
