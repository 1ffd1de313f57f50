/*
 * Opens and ends the sign-ins of staff. `poslogin` keeps a new pair of tokens in `kept.signedIn`,
 * where `answer` looks up who sends each later command; `poslogout` removes the pair.
 */
import { randomBytes } from 'node:crypto'
import { type Answer, type Commands, command, refuse } from '../command.ts'
import { profile } from '../store.ts'
import { withPassword } from './staff.ts'

export const session: Commands = {
  poslogin: command('txtUName txtUPass devicetoken devicePlatform', ({ fields, shop }) => {
    const member = withPassword(fields)
    if (!member) return refuse('電郵或密碼不正確', 'Wrong e-mail or password')
    if (!member.role_id) return { ...refuse('此帳號未獲授權', 'This account has no right to the till'), status: 500 }
    const tokens = { getToken: randomBytes(16).toString('hex'), myToken: randomBytes(16).toString('hex') }
    // An account has one entry, so a new sign-in replaces the older tokens, and the device that
    // holds those gets status 100 at its next command.
    shop.kept.signedIn[member.email] = tokens
    return { status: 200, ...profile(member), ...tokens }
  }),

  // Any answer shows that the service is there. Only status 100 says more: the sign-in has ended.
  checktoken: command('myToken', () => ({}) as Answer),

  poslogout: command('myToken devicetoken devicePlatform', ({ fields, shop, by }) => {
    delete shop.kept.signedIn[by.email]
    return { status: fields.devicetoken ? 200 : 300 }
  }),

  setsession: command('my_id', () => ({ status: 300, test2: 'ok' })),
}
