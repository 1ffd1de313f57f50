import type { Heard, Kind } from '../display/messages.ts'
import { changeAndPayment } from './paid-by.ts'
import { closePopup, isShown, type Popup, popup } from './popup.ts'

/** The English for messages that sales screens send in Chinese. */
const english: Record<string, string> = {
  '歡迎您的光臨！': 'Welcome',
  '清空成功！': 'Cleared',
  找不到該會員資料: 'We have no member with this account',
  期限已過: 'This code is wrong or too old',
  '感謝您購買!': 'Thank you, and see you soon',
}

let thanks: Popup | undefined

const tell = (kind: 'success' | 'error', title = '', during: number, text?: Popup['text']) =>
  popup({ kind, title, en: english[title], during, text })

/** After a sale the till clears its cart, and tells the display so. That mustn't close the thanks while they are read. */
const unlessThanking = (react: (message: Heard) => void) => (message: Heard) => {
  if (!isShown(thanks)) react(message)
}

/** Closes the thanks once the next sale has begun: they were for the customer before. */
export function endThanks({ qtytotal, subtotal, mem_tel, mem_email }: Heard): void {
  // Returned goods aren't counted among the pieces, only in the subtotal. A member may be found before the first product.
  const hasBegun = Number(qtytotal) !== 0 || Number(subtotal) < 0 || mem_tel || mem_email
  if (isShown(thanks) && hasBegun) closePopup()
}

export const notices: Partial<Record<Kind, (message: Heard) => void>> = {
  success_msg: unlessThanking(({ msgtext }) => tell('success', msgtext, 1000)),
  error: ({ msgtext }) => tell('error', msgtext, 1500),
  cleanmsg: unlessThanking(closePopup),
  finish({ msgtext, msgtext2 }) {
    const { text, hasChange } = changeAndPayment((msgtext2 ?? '').replace('支付方式：', ''))
    // With change it stays longer: the customer counts the coins by it.
    thanks = tell('success', msgtext, hasChange ? 20_000 : 3000, msgtext2 && text)
  },
}
