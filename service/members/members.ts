import { amount_round } from '../../src/lib/money.ts'
import type { Shop } from '../shop.ts'

/** The levels of membership, each with its discount in percent for the sale types 0 to 3. */
export const levels = {
  gold: { name: 'Gold', off: [10, 5, 5, 3] },
  silver: { name: '銀卡', off: [5, 0, 0, 0] },
  none: { name: '', off: [0, 0, 0, 0] },
} as const

export interface Member {
  id: string
  name: string
  email: string
  /** Area code and phone; a member who signed up by e-mail has no phone. */
  area: string
  tel: string
  level: keyof typeof levels
  points: number
  /** Stored credit. */
  credit: number
  /** In the points plan. */
  plan: boolean
  /** What the QR code on the member's card or phone holds. */
  code: string
  remark?: string
  /** A confirmation code is on its way. */
  mailed?: boolean
  /** A one-time password is on its way to the phone. */
  texted?: boolean
}

const sample = (id: string, name: string, tel: string, rest: Partial<Member>): Member => ({
  id,
  name,
  email: `m${id}@member.test`,
  area: '853',
  tel,
  level: 'none',
  points: 0,
  credit: 0,
  plan: false,
  code: `ctoken${id}`,
  ...rest,
})

/** The shop's first members. */
export const sampleMembers: readonly Member[] = [
  sample('128', '陳大文', '66000128', { level: 'gold', points: 1280, credit: 300, plan: true }),
  sample('204', '張三', '66000204', { level: 'silver', points: 45, credit: 12.5 }),
  sample('305', '李四', '66000305', {}),
  sample('406', 'Ann <Example> & Co', '', { level: 'gold', points: 0, credit: 1000 }),
  sample('512', '王五', '61234567', { area: '852', points: 99999 }),
]

/** Finds a member by id, phone, e-mail or the text of the member's QR code. */
export function findMember(shop: Shop, text: unknown): Member | undefined {
  const wanted = String(text ?? '')
    .trim()
    .toLowerCase()
  if (!wanted) return undefined
  return shop.kept.members.find(({ id, tel, email, code }) => [id, tel, email.toLowerCase(), code].includes(wanted))
}

/** Finds a member by what the QR code on the member's card or phone holds. */
export const findByCode = (shop: Shop, code: unknown): Member | undefined =>
  shop.kept.members.find((member) => member.code === code)

/** Points are given in tenths. Sums of doubles would show a member 1286.8000000000002 of them. */
export const givePoints = (member: Member, points: number): void => {
  member.points = amount_round(member.points + points)
}

export const memberOfId = (shop: Shop, wanted: unknown): Member | undefined =>
  shop.kept.members.find(({ id }) => id === wanted)

export const findByPhone = (shop: Shop, area: unknown, tel: unknown): Member | undefined =>
  shop.kept.members.find((member) => member.tel && member.tel === tel && member.area === area)

/**
 * The code that the shop "sends" to a member's phone or mailbox. No message leaves this machine, so people who try the
 * shop have to know it.
 */
export const codeSentTo = (member: Member): string => member.id.padStart(4, '0')
