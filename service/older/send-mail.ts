import { refusal, text } from '../command.ts'
import { exactly } from './older.ts'

/** Sends a mail for an older sales screen, without asking who is signed in. */
export const sendMail = exactly('to subject msg from', ({ fields, shop }) => {
  const [to, subject, msg, from] = [fields.to, fields.subject, fields.msg, fields.from].map(text)
  if (!/^\S+@\S+$/.test(to!)) return refusal(`Nobody has the address "${to}".`)
  shop.mail(`${from} → ${to}\n${subject}\n${msg!.replace(/<[^>]*>/g, '')}\n`)
  return { status: 300 }
})
