import type { Commands } from './command.ts'
import { commands } from './commands.ts'
import { display } from './devices/display.ts'
import { lockers } from './lockers/commands.ts'
import { getData } from './older/get-data.ts'
import { index, index2, index5 } from './older/index4.ts'
import { index6 } from './older/index6.ts'
import { index7, index9 } from './older/index9.ts'
import { sendMail } from './older/send-mail.ts'

const mails: Commands = { velasendmail: sendMail }

/** What each address answers. `src/installation.ts` tells who sends there. */
export const addresses: Record<string, Commands> = {
  '/api/index10.php': commands,
  '/api/index9.php': { ...index9, ...mails },
  '/api/index7.php': { ...display, ...index7, ...mails },
  '/api/index6.php': { ...index6, ...mails },
  '/api/index5.php': index5,
  '/api/index2.php': index2,
  '/api/index.php': index,
  /** Up to the fifth generation, sales screens send mails through the main site. */
  '/api/mails.php': mails,
  '/api/get_data.php': { ...display, ...lockers, ...getData },
}
