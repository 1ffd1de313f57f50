import { dialog } from './dialog.ts'
import type { Html } from './html.ts'
import { noteMove } from './moved.ts'
import { t } from './texts.ts'

/** The usual heading over a question. */
export const notice = (): string => t('請注意', 'Notice')

/** Asks in a box of the page's own: the browser's would take the Enter of a scanned code for an answer. */
export const agreed = (question: string | Html, heading = notice()): Promise<boolean> =>
  new Promise((answer) => {
    dialog.confirmHtml(
      question,
      heading,
      () => answer(true),
      () => answer(false),
    )
  })

/**
 * Asks a question that warns staff. They don't expect it, so they need time to read it before an answer counts.
 */
export function agreedAllTheSame(question: string | Html, heading = notice()): Promise<boolean> {
  const answer = agreed(question, heading)
  noteMove('.modal-overlay')
  return answer
}

/** Asks under the usual heading. */
export const sure = (zh: string, en: string): Promise<boolean> => agreed(t(zh, en))

/**
 * Asks staff to type something, and gives undefined if they cancel. A code that is scanned meanwhile isn't taken for the
 * answer.
 */
export const asked = (question: string): Promise<string | undefined> =>
  new Promise((answer) => {
    dialog.promptHtml(
      question,
      (text) => answer(text.trim()),
      () => answer(undefined),
    )
  })

/** Tells staff what they have to do themselves. */
export const warn = (zh: string, en: string): void => dialog.alert(t(zh, en), notice())

/** Tells why something did not work. */
export const fail = (why: string | Html): void => dialog.alert(why, t('錯誤', 'Error'))
