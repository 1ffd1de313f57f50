import { type Heard, type Kind, type Message, readMessage } from '../display/messages.ts'
import { settings } from '../installation.ts'
import { setText } from '../lib/page/page.ts'
import { realtime } from '../lib/service/realtime.ts'
import type { RealtimeError } from '../lib/service/realtime-client.ts'
import { session } from '../lib/store/store.ts'
import { pos } from '../pos.ts'
import { merchant } from './merchant.ts'
import { closePopup, isShown, labels, type Popup, popup } from './popup.ts'

/** A whole number from `min` to one below `max`. */
const rand = (min: number, max: number): number => Math.floor(Math.random() * (max - min)) + min

/** What staff type to pair this display, new at each start. */
let number = rand(10000, 99999)

/** The channel that this display listens on. */
export const ownChannel = (): string => merchant().name + number

/** How the display gets its link, and what it does with each message; an earlier one has its own. */
export const link = {
  key: settings.realtimeKey,
  password: (): Promise<string | undefined> => pos.goEasyOTP(),
  reactions: {} as Partial<Record<Kind, (message: Heard) => void>>,
}

/** Until a sales screen has paired with this display, nobody else has anything to say to it. */
let paired = false

/** Tells the paired sales screen something. What can't be sent is told to the customer, with a way to go on. */
export async function tell(message: Message, retry?: () => void): Promise<boolean> {
  try {
    await realtime.publish(session.get('mainchannelcode'), JSON.stringify(message))
    return true
  } catch (error) {
    const { code, message } = error as RealtimeError
    popup({
      kind: 'error',
      title: '消息發送失敗!',
      en: 'That could not be sent. Please try again.',
      text: `錯誤編碼:${code} 錯誤信息：${message}`,
      confirm: retry ? labels.again : labels.ok,
      ...(retry && { answered: retry }),
    })
    return false
  }
}

const here = (): Message => ({ type: 'connentionok', codeno: number })

async function pair({ channelcode = '' }: Heard): Promise<void> {
  const isNew = !paired || channelcode !== session.get('mainchannelcode')
  session.set('mainchannelcode', channelcode)
  paired = true
  if (isNew) answers = false
  // A till that calls again interrupts no customer.
  if ((await tell(here())) && isNew)
    popup({ kind: 'success', title: '已成功連接主機！', en: 'Connected', during: 1000 })
}

/** How long a sale stands there without a word from its sales screen, and how long that has to answer then. */
const quiet = 20_000
const patience = 10_000
let silence: ReturnType<typeof setTimeout> | undefined
let sale = ''
let asked = false
/** Whether the sales screen answers at all. Earlier ones don't, and then their silence means nothing. */
let answers = false

/** Where a network is down, the sales screen sells offline, and to somebody else by now. */
function ask(): void {
  if (!document.querySelector('.selling, #popup[open]')) return
  asked = true
  let isAlone = false
  realtime.publish(session.get('mainchannelcode'), JSON.stringify(here())).catch(() => (isAlone = true))
  silence = setTimeout(() => {
    if (!answers && !isAlone) return
    for (const type of ['cartupdate', 'cleanmsg'] as const)
      link.reactions[type]?.(readMessage(JSON.stringify({ type }))!)
  }, patience)
}

/** Shows staff what to type. */
let invitation: Popup | undefined

function spoken(content: string, type: Kind): void {
  // An earlier till says nothing to a display that was loaded anew, until it sells something.
  if (isShown(invitation)) closePopup()
  clearTimeout(silence)
  silence = setTimeout(ask, quiet)
  // What it says once more, it says because it was asked. Those that send changed lines ahead all answer.
  if (type === 'cartlines' || (asked && content === sale)) answers = true
  asked = false
  if (type === 'cartupdate') sale = content
}

export function hear(content: string): void {
  const message = readMessage(content)
  if (message?.type === 'connention') pair(message)
  else if (message && paired) {
    spoken(content, message.type)
    link.reactions[message.type]?.(message)
  }
}

function showNumber(): void {
  invitation = popup({
    kind: 'info',
    title: `本機編號:${number}`,
    text: '請將本機編號輸入至連接裝置以進行連接',
    en: 'Type this number on the sales screen to connect this display',
    confirm: labels.ok,
  })
}

function connected(): void {
  pos.mark_link('success_badge')
  setText('.mycodos', number)
  if (!paired) {
    showNumber()
    return
  }
  // It was away, or was loaded anew: its sales screen sends what it missed, unless that has another display by now.
  tell(here())
  clearTimeout(silence)
  if (!sale) silence = setTimeout(showNumber, patience)
}

export function startLink(): void {
  if (!merchant().name) return
  // Its sales screen goes on sending to the number that it had, and doesn't learn of a reload.
  number = Number(session.get('display_number')) || number
  paired = session.has('display_number') && session.has('mainchannelcode')
  session.set('display_number', String(number))
  realtime.subscribe(ownChannel(), hear)
  realtime.connect({
    host: settings.realtimeHost,
    key: link.key,
    password: link.password,
    onConnecting: () => pos.mark_link('warning_badge'),
    onConnected: connected,
    onFailed: (error) => pos.goeasyconnfail(error),
  })
}
