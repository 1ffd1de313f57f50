/*
 * Feeds checkMember rows of form values and compares both the field it marks wrong and whether the
 * form may still be sent.
 */
import { expect, it } from 'vitest'
import { checkMember } from './new-member.ts'

it.each([
  ['1', '853', '66001234', '', undefined, true],
  ['1', '853', '28001234', '', 'tel_no_mem', true],
  ['1', '852', '6600123', '', 'tel_no_mem', false],
  ['1', '86', '13800001234', '', undefined, true],
  ['1', '853', '', 'a@b.test', undefined, true],
  ['1', '853', '', '', 'user_mail', false],
  ['0', '853', '66001234', '', 'user_mail', false],
  ['0', '853', '1', 'a@b.test', undefined, true],
])(
  'sign-up by phone %s, +%s %s, e-mail "%s": wrong %s, goes on %s',
  (sms, tel_area, tel_no, user_mail, wrong, goesOn) => {
    // Spreading an undefined `wrong` adds no key, so those rows expect `goesOn` alone.
    expect(checkMember({ tel_area, tel_no, user_mail }, sms === '1')).toEqual({ ...(wrong && { wrong }), goesOn })
  },
)
