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

/** What staff type to pair this display. Reloading the page keeps it. */
let number = rand(10000, 99999)

export const ownChannel = (): string => merchant().name + number

/** How the display connects, and what it does with each message. `speakOlder` changes this for older sales screens. */
export const link = {
  key: settings.realtimeKey,
  password: (): Promise<string | undefined> => pos.goEasyOTP(),
  reactions: {} as Partial<Record<Kind, (message: Heard) => void>>,
}

/** Whether a sales screen has paired with this display. Until then, only the message that pairs them counts. */
const isPaired = (): boolean => session.has('mainchannelcode')

/** Sends a message to the paired sales screen. If that fails, the customer is told, and can `retry`. */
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
  const isNew = channelcode !== session.get('mainchannelcode')
  session.set('mainchannelcode', channelcode)
  if (isNew) tillAnswers = false
  // Only a new till is announced: the same one may pair again in the middle of a sale.
  if ((await tell(here())) && isNew)
    popup({ kind: 'success', title: '已成功連接主機！', en: 'Connected', during: 1000 })
}

/** After how long without a message the sales screen is asked whether it is there, and how long it has to answer. */
const quiet = 20_000
const patience = 10_000
let silence: ReturnType<typeof setTimeout> | undefined
/** The last `cartupdate`, as it came. */
let lastUpdate = ''
let asked = false
/** Whether the sales screen answers when it is asked. Earlier versions may not, so their silence means nothing. */
let tillAnswers = false

/**
 * Empties the display if its sales screen is silent. Staff may be selling on without a network: the next customer must not
 * see this sale.
 */
function checkTill(): void {
  if (!document.querySelector('.selling, #popup[open]')) return
  asked = true
  let isAlone = false
  realtime.publish(session.get('mainchannelcode'), JSON.stringify(here())).catch(() => (isAlone = true))
  silence = setTimeout(() => {
    if (!tillAnswers && !isAlone) return
    for (const type of ['cartupdate', 'cleanmsg'] as const)
      link.reactions[type]?.(readMessage(JSON.stringify({ type }))!)
  }, patience)
}

/** The popup with the number that staff have to type. */
let invitation: Popup | undefined

/** Any message shows that the sales screen is there. */
function noteMessage(content: string, type: Kind): void {
  // If nothing comes after a reload, this page asks to be paired. A message shows that it is still paired.
  if (isShown(invitation)) closePopup()
  clearTimeout(silence)
  silence = setTimeout(checkTill, quiet)
  // Sales screens answer by sending the last `cartupdate` again. All those that send `cartlines` can answer.
  if (type === 'cartlines' || (asked && content === lastUpdate)) tillAnswers = true
  asked = false
  if (type === 'cartupdate') lastUpdate = content
}

export function hear(content: string): void {
  const message = readMessage(content)
  if (message?.type === 'connention') pair(message)
  else if (message && isPaired()) {
    noteMessage(content, message.type)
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
  if (!isPaired()) {
    showNumber()
    return
  }
  // After a lost link or a reload, ask the sales screen for its sale. If it stays silent after a reload, it may use another
  // display now: staff need the number to pair this one again.
  tell(here())
  clearTimeout(silence)
  silence = lastUpdate ? setTimeout(checkTill, quiet) : setTimeout(showNumber, patience)
}

export function startLink(): void {
  if (!merchant().name) return
  // The sales screen sends only to the number that it was paired with, also after a reload here.
  number = Number(session.get('display_number')) || number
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
