import { t } from '../../lib/page/texts.ts'
import { store } from '../../lib/store/store.ts'
import { pause } from '../../lib/wait.ts'
import { pos } from '../../pos.ts'
import type { Health, Outcome, Printer } from '../printer.ts'
import { type Answer, envelope, initialization, jobsRequest, readAnswer, testRequest } from './request.ts'

type Trouble = Health['text']

const unreachable: Trouble = ['未能連接網絡打印機', 'The network printer cannot be reached']
const silent: Trouble = [
  '網絡打印機沒有回應，請看看有沒有打印',
  'The network printer does not answer: check whether it printed',
]
const offline: Trouble = [
  '網絡打印機離線，請檢查電源、機蓋和紙張',
  'The network printer is offline: check its power, cover and paper',
]
const busy: Trouble = ['網絡打印機正忙', 'The network printer is busy']
const troubles: Record<string, Trouble> = { '1100': offline, '2001': busy }

/** What the printer at the stored address last answered. */
let last: { address: string; trouble: Trouble | null } | undefined

/** A printer has a secure address of its own, unless the page's own host simulates it. */
const origin = (address: string) => (address === location.host ? location.origin : `https://${address}`)

/** What staff can do about a printer that can't be reached. The browser doesn't tell the reason. */
function howToReach(): Trouble {
  const own = origin(store.get('staripadd'))
  return [
    `${unreachable[0]}。請檢查其電源和網絡。每部收銀機首次使用前，須在瀏覽器打開 ${own} 並信任其證書。如瀏覽器詢問可否存取本地網絡的裝置，請允許。`,
    `${unreachable[1]}. Check its power and network. Before the first use, each till has to open ${own} in the browser and trust its certificate. If the browser asks for access to devices on the local network, allow it.`,
  ]
}

/** Posts a request to the printer at the stored address. Without an answer it is cancelled: it must not print later on. */
export async function post(path: string, request: string, patience = 20_000): Promise<Answer | undefined> {
  const control = new AbortController()
  const timer = setTimeout(() => control.abort(), patience)
  try {
    const answer = await fetch(`${origin(store.get('staripadd'))}/StarWebPRNT/${path}`, {
      method: 'POST',
      headers: { 'content-type': 'text/xml; charset=UTF-8' },
      body: envelope(request),
      signal: control.signal,
    })
    return readAnswer(await answer.text())
  } finally {
    clearTimeout(timer)
  }
}

async function ask(request: string, patience?: number): Promise<Trouble | null> {
  try {
    const answer = await post('SendMessage', request, patience)
    if (!answer) return unreachable
    if (answer.success) return null
    return troubles[answer.code] ?? [`網絡打印機出錯（${answer.code}）`, `The network printer failed (${answer.code})`]
  } catch (error) {
    return (error as Error).name === 'AbortError' && request !== initialization ? silent : unreachable
  }
}

/** Sends a request to the network printer. If another till is printing there, it tries again a few times. */
export async function sendMessage(request: string, patience?: number): Promise<Outcome> {
  const address = store.get('staripadd')
  let trouble = await ask(request, patience)
  for (let tries = 0; trouble === busy && tries < 5; tries++) {
    await pause(2000)
    trouble = await ask(request, patience)
  }
  last = { address, trouble: trouble === busy ? null : trouble }
  pos.show_printers()
  return trouble && t(...trouble)
}

/** The test print of a printer whose address was just given. */
export const onSendKanji = (): Promise<Outcome> => sendMessage(testRequest)

/** Asks the printer whether it works, without printing. If it does, it answers at once, so this waits only 4 seconds. */
export const checkNetworkPrinter = (): Promise<Outcome> => sendMessage(initialization, 4000)

export const networkDriver: Printer = {
  health() {
    const address = store.get('staripadd')
    if (!address) return null
    if (last?.address !== address) return { ready: false, text: ['正在檢查網絡打印機', 'Checking the network printer'] }
    if (last.trouble === unreachable) return { ready: false, text: howToReach() }
    return { ready: !last.trouble, text: last.trouble ?? ['網絡打印機已就緒', 'The network printer is ready'] }
  },

  async print(jobs) {
    // Unless the printer is known to work, it is asked first: a question fails sooner than a receipt. The drawer opens even
    // without paper, so it needs no question.
    const receipts = jobs.some(({ text }) => text)
    const asks = receipts && !networkDriver.health()?.ready
    const outcome =
      (asks && (await checkNetworkPrinter())) || (await sendMessage(jobsRequest(jobs), receipts ? undefined : 4000))
    return jobs.map(() => outcome)
  },
}
