/*
 * Adds a phone number to a member's account in two steps: the service is asked to text a code to
 * the number, then the typed code goes to the main site together with the account and the number.
 * Each popup's confirm button starts the next step, and an error's button goes back to an earlier
 * one. Both requests note which popup is open and drop their answer if another has replaced it.
 * `account.name` has to be filled before the code is sent.
 */
import { settings } from '../installation.ts'
import { html } from '../lib/page/html.ts'
import { setText } from '../lib/page/page.ts'
import type { Words } from '../lib/page/texts.ts'
import { readPhone } from '../lib/plain-code.ts'
import { encode, service } from '../lib/service/service.ts'
import { still } from '../lib/still.ts'
import { session } from '../lib/store/store.ts'
import { ownChannel } from './link.ts'
import { account } from './member-steps.ts'
import { merchant } from './merchant.ts'
import { closePopup, labels, popup, shownPopup } from './popup.ts'

/**
 * Keyed by the exact text in `getresult`. A failed reply with any other text gets `notChecked`.
 */
const refusals: Record<string, Words> = {
  'Status - Fail (send error - 11)': ['很抱歉，您所輸入的電話號碼無效！', 'This phone number is not valid'],
  '0001': ['請輸入數字！', 'Digits only, please'],
}
const notChecked: Words = ['很抱歉，電話驗證時發生錯誤！', 'The phone number could not be checked']
const unreachable: Words = ['未能連接服務，請檢查網絡。', 'No connection. Please ask the staff.']

/**
 * `answered` decides which step the customer returns to.
 */
const failed = ([text, en]: Words, answered: () => void) =>
  popup({ kind: 'error', title: '錯誤', en, text, confirm: labels.again, answered })

/** Members whose account is confirmed can add a phone number, to sign in with from then on. */
export function askPhone(): void {
  popup({
    title: '綁定電話號碼',
    en: 'Your phone number, to log in with next time',
    text: '綁定成功後，可以電話號碼作為登入帳號用途!',
    field: ['請輸入電話號碼', 'Phone number'],
    digits: true,
    confirm: ['發送驗證碼', 'Send me a code'],
    cancel: labels.cancel,
    answered: textCode,
  })
}

async function textCode(typed: string): Promise<void> {
  // Has to be taken before the first `await`, while the popup that started this request is still
  // the one shown.
  const isAwaited = still(shownPopup)
  const { phone, area = '853' } = readPhone(typed)
  const { ok, lost, getresult } = await service.post<{ getresult: string }>(
    'smsctm3',
    {
      hostname: session.get('mainchannelcode'),
      connentcode: ownChannel(),
      phone,
      country_code: area,
      store_id: merchant().id,
    },
    { busy: true, quiet: true, latest: true },
  )
  // Comes before the error handling too, so a late failure can't cover the next customer's popup.
  if (!isAwaited()) return
  if (lost) return void failed(unreachable, askPhone)
  const result = getresult ?? ''
  // A reply can be `ok` and still carry a refusal. With "0001" the customer reads "請輸入數字！(0001)";
  // with no result the brackets are left out.
  if (!ok || result in refusals) {
    const [zh, en] = refusals[result] ?? notChecked
    failed([result ? `${zh}(${result})` : zh, en], askPhone)
  } else askTextedCode(phone)
}

function askTextedCode(phone: string): void {
  popup({
    title: '已發送認證碼',
    en: 'We have sent a code to your phone. Please type it here.',
    text: html`我們會以「${settings.smsSender}」發送認證碼給您<br>請輸入您收到的短信代碼！`,
    field: ['輸入短信代碼', 'Code'],
    digits: true,
    confirm: ['驗證', 'Check'],
    cancel: labels.cancel,
    // The number travels along with the code, so the one saved is the one that the code was texted
    // to.
    answered: (code) => bind(phone, code),
  })
}

/** Adds a phone number to a member's account. The system's main site does that, not the service, and answers in plain text. */
async function bind(phone: string, code: string): Promise<void> {
  const isAwaited = still(shownPopup)
  const body = encode({ code, mem_email: account.name, phone, store_id: merchant().id })
  // An error status and a lost connection both become `undefined`. An empty body stays an empty
  // string, and so counts below as an answer other than OK.
  const answer = await fetch(settings.reservedUrl, { method: 'POST', body })
    .then((reply) => (reply.ok ? reply.text() : undefined))
    .catch(() => undefined)
  if (!isAwaited()) return
  // The code may be used up already, so the next try begins with a new one.
  if (answer === undefined) return void failed(unreachable, askPhone)
  // Here the site did answer, so the customer may type the code again for the same number, and
  // sees the site's own words.
  if (answer.trim() !== 'OK')
    return void failed([`錯誤! ${answer}`, 'The phone number was not saved'], () => askTextedCode(phone))
  setText('#mem_tel', phone)
  popup({
    kind: 'success',
    title: '驗證成功!',
    en: 'Your phone number is your account now',
    text: '您可使用電話號碼作為登入的帳號!',
    confirm: labels.ok,
    answered: closePopup,
  })
}
