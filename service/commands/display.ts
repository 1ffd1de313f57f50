/*
 * Answers a display's request for a one-time password with the realtime service's current one.
 */
import { type Commands, command } from '../command.ts'

export const display: Commands = {
  goEasyOTP: command('now_domain', ({ shop }) => ({ status: 200, opt: shop.realtime.password() })),
}
