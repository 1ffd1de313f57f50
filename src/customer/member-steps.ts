import type { Heard } from '../display/messages.ts'
import { settings } from '../installation.ts'
import { type Html, html } from '../lib/page/html.ts'
import { tell } from './link.ts'
import { merchant } from './merchant.ts'
import { closePopup, isShown, labels, popup } from './popup.ts'
import { qrCode } from './qr.ts'

/** The account that the customer typed last, or that a code was mailed to. `bind` adds a phone number to it. */
export const account = { name: '' }

export const picture = (file: string, width: number, height: number): Html =>
  html`<img src="${file}" alt="" width="${width}" height="${height}">`

const inShop = (page: string): string => `https://${merchant().shop}/#/${page}`

/** Sends the sales screen what the customer typed, and shows it until the answer comes. */
async function send(type: 'returnemail' | 'returnrandcode', field: string, text: string, retry: () => void) {
  const typed = popup({
    kind: 'success',
    title: '非常好！',
    en: 'Thank you',
    text: `你輸入了：${text}`,
    confirm: labels.ok,
  })
  if (!(await tell({ type, [field]: text }, retry))) return false
  // The sales screen's answer may already be shown by now: it must not be replaced.
  if (isShown(typed)) popup({ title: '請稍等...', en: 'One moment, please', text: `你輸入了：${text}`, during: 15_000 })
  return true
}

export const steps = {
  /** Asks customers to show their member card or, if the shop allows that, to type their account. */
  askAccount(): void {
    const { cardsOnly } = merchant()
    const title = '出示電子會員卡'
    const text = html`<b>您可以<mark>登入網店後，選取「帳號」</mark></b><br>${inShop('profile')}`
    if (cardsOnly) {
      popup({ title, text, en: 'Show your member card', picture: picture(settings.memberCardPicture, 120, 120) })
      return
    }
    popup({
      title,
      en: 'Show your member card, or type your phone number or email',
      text: html`${text}<br><br><b>或</b><br>直接在下方輸入會員帳號`,
      picture: picture(settings.memberPassPicture, 200, 80),
      field: ['請輸入會員帳號(註冊電話/電郵)', 'Phone or email'],
      confirm: labels.send,
      answered: steps.sendAccount,
    })
  },

  async sendAccount(text: string): Promise<void> {
    if (await send('returnemail', 'maildata', text, () => steps.askAccount())) account.name = text
  },

  signUp(): void {
    popup({
      title: '註冊會員!',
      en: 'Scan the code with your phone to join',
      text: html`請用手機掃描以下 QR Code 註冊<br><br>${qrCode(inShop('signup'))}<mark>${inShop('signup')}</mark>`,
      picture: picture(merchant().logo, 200, 80),
    })
  },

  joinPicture: (): Html => picture(merchant().logo, 150, 100),

  /** The first question: whether the customer is a member, or wants to become one. */
  join(): void {
    popup({
      title: `加入 ${merchant().shownName} 會員!`,
      en: 'Are you a member, or would you like to join? Members see what they bought, and get the receipt by email.',
      text: '我們將本次的購買清單記錄至您的購買履歷上, 並將收據以電郵形式發送!',
      picture: steps.joinPicture(),
      confirm: ['我是會員', 'I’m a member'],
      cancel: ['登記做會員', 'Join'],
      answered: () => steps.askAccount(),
      cancelled: () => steps.signUp(),
    })
  },

  /** The code that was mailed to the member shows that the account is theirs. */
  askCode({ email = '' }: Pick<Heard, 'email'>): void {
    account.name = email
    popup({
      title: '帳號確認',
      en: 'We have sent a code to your email. Please type it here.',
      text: html`我們已發送一組數字確認碼到您的電郵上<br>請查看電郵並輸入`,
      field: ['請輸入確認碼', 'Code'],
      digits: true,
      confirm: labels.send,
      cancel: labels.cancel,
      answered: (text) => send('returnrandcode', 'randcode', text, () => steps.askCode({ email })),
      cancelled: closePopup,
    })
  },
}
