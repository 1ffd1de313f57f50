import { dialog } from './dialog.ts'
import type { Html } from './html.ts'
import { t } from './texts.ts'

/** The usual heading over a question. */
export const notice = (): string => t('請注意', 'Notice')

/** Asks before something that can't be taken back. */
export const sure = (zh: string, en: string): boolean => dialog.confirm(t(zh, en), notice())

/** Asks where codes are scanned: about an order, the cart, money, or the end of a login. */
export const agreed = (question: string | Html, heading = notice()): Promise<boolean> =>
  new Promise((answer) => {
    dialog.confirmHtml(
      question,
      heading,
      () => answer(true),
      () => answer(false),
    )
  })

/** Tells staff what they have to do themselves. */
export const warn = (zh: string, en: string): void => dialog.alert(t(zh, en), notice())

/** Tells why something did not work. */
export const fail = (why: string | Html): void => dialog.alert(why, t('錯誤', 'Error'))
