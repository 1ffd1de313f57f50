import { randomBytes } from 'node:crypto'
import { type Commands, command, text } from '../command.ts'
import { profile } from '../store.ts'
import { staff } from './staff.ts'

export const session: Commands = {
  poslogin: command('txtUName txtUPass devicetoken devicePlatform', ({ fields, shop }) => {
    const member = staff.find(({ email }) => email === text(fields.txtUName).trim().toLowerCase())
    if (!member || member.password !== fields.txtUPass) {
      return { status: 400, message: '電郵或密碼不正確\nWrong e-mail or password' }
    }
    if (!member.role_id) return { status: 500 }
    const tokens = { getToken: randomBytes(16).toString('hex'), myToken: randomBytes(16).toString('hex') }
    shop.kept.signedIn[member.email] = tokens
    return { status: 200, ...profile(member), ...tokens }
  }),

  checktoken: command('myToken', () => ({ status: 200 })),

  poslogout: command('myToken devicetoken devicePlatform', ({ fields, shop, by }) => {
    delete shop.kept.signedIn[by.email]
    return { status: fields.devicetoken ? 200 : 300 }
  }),

  setsession: command('my_id', () => ({ status: 300, test2: 'ok' })),
}
