import { page } from '../lib/page/leaving.ts'
import { el, show } from '../lib/page/page.ts'
import { sure } from '../lib/page/sure.ts'
import { both, t, type Words } from '../lib/page/texts.ts'
import { toast } from '../lib/page/toast.ts'
import { store } from '../lib/store/store.ts'
import { pos, type Row } from '../pos.ts'
import { ask, breakOff, handleMacauPassData, isBusy } from './command.ts'
import { errorLines } from './error-texts.ts'
import type { Said } from './frame.ts'
import { line } from './line.ts'
import { Link, type Serial } from './link.ts'
import { logFrame } from './log.ts'
import { logoffRequest, logonRequest } from './requests.ts'
import { tell } from './tell.ts'

let serial: Serial | undefined
/** The last connection that was begun. It may not be ready yet. */
let opening: Promise<Link> | undefined

function draw(): void {
  const { link, loggedOn } = line
  document.body.classList.toggle('with-terminal', loggedOn)
  show('.connect_terminal', !loggedOn)
  show('.connected_macaupass_ecr', !!link)
  // The terminal's ways to pay stay when the connection fails: a tap on one tells staff to connect again.
  if (loggedOn) show('.connected_macaupass_logon')
  el('macaupass_login_status').value = loggedOn ? '1' : '0'
}

const named = (error: unknown) => `${(error as Error).name}: ${(error as Error).message}`

/**
 * Connects to the terminal at the start, if it was connected before and staff haven't disconnected it. With
 * `?terminal=simulated` in the address, the sample shop has a simulated one.
 */
export async function connect_terminal(): Promise<void> {
  if (pos.getplatform() !== 'browser') return
  serial = (navigator as { serial?: Serial }).serial
  const wanted = new URLSearchParams(location.search).get('terminal')
  if (import.meta.env.MODE !== 'installation' && wanted === 'simulated') {
    const { simulatedSerial } = await import('../devices/simulated/serial.ts')
    serial = await simulatedSerial(serial)
  }
  draw()
  const isWanted = () => store.get('macaupass_disconnect') !== 'true'
  serial?.addEventListener?.('connect', () => !line.link && isWanted() && connectToMacauPass(0))
  if (isWanted()) await connectToMacauPass(0)
  else tell(both('尚未連接設備', 'No terminal is connected'))
}

/** Opens the terminal's port and logs on. With 1, staff can choose the port if none is known. */
export async function connectToMacauPass(gettype: 0 | 1 = 0): Promise<void> {
  if (!serial) {
    return tell(
      both(
        '當前瀏覽器不支持連接澳門通ECR，請使用 Google Chrome 或 Microsoft Edge 進行連接。',
        'This browser cannot connect to the terminal. Please use Google Chrome or Microsoft Edge.',
      ),
    )
  }
  await release()
  try {
    let [port] = await serial.getPorts()
    if (!port && gettype) port = await serial.requestPort().catch(() => undefined)
    if (!port) {
      return tell(
        gettype
          ? both('尚未選擇設備，無法連接。', 'No terminal was chosen.')
          : both('尚未選擇設備，請連接及登入設備。', 'No terminal was chosen yet. Please connect it.'),
      )
    }
    if (page.isTakenOver) return
    opening = Link.open(port, { hear: (said) => handleMacauPassData(said), log: logFrame })
    const link = await opening
    line.link = link
    link.ended.then((broken) => broken && lose(link, broken))
  } catch (error) {
    const help = t(
      '未能連接終端機。請檢查連接線和電源，並關閉其他正在使用它的程式，然後再按連接。',
      'The terminal could not be connected. Check its cable and power, close other programs that use it, and connect again.',
    )
    return tell(`${help}\nFailed to reconnect: ${named(error)}`, 'bad')
  } finally {
    draw()
  }
  await pos.macaupass_login()
}

/** Handles a lost connection: the cable was pulled out, or the terminal was switched off. */
function lose(link: Link, error: Error): void {
  if (line.link !== link) return
  Object.assign(line, { link: undefined, loggedOn: false })
  draw()
  const text = t(
    '與終端機的連接已中斷。請檢查連接線，然後再按連接。',
    'The connection to the terminal is lost. Check its cable, then connect again.',
  )
  tell(`${text}\n${named(error)}`, 'bad')
  if (isBusy()) breakOff(text)
  else toast.error(text, 5000)
}

async function release(): Promise<void> {
  const { link } = line
  Object.assign(line, { link: undefined, loggedOn: false })
  if (link) breakOff()
  await link?.close()
  draw()
}

/** Frees the port for another page that sells now. */
export async function leave_terminal(): Promise<void> {
  serial = undefined
  // A port that is just being opened can only be closed afterwards.
  await opening?.catch(() => {})
  await release()
}

export async function macaupass_login(): Promise<void> {
  store.set('macaupass_disconnect', 'false')
  tell(t('登入中...', 'Connecting ...'))
  const { outcome, said, reason } = await ask(logonRequest)
  line.loggedOn = outcome === 'approved'
  draw()
  if (!line.loggedOn) {
    if (reason && line.link) tell(`${t('未能登入終端機。', 'The terminal could not be connected.')}\n${reason}`)
    return
  }
  for (const name of ['MERCHANTID', 'TERMINALID'] as const) {
    const [id] = /^\w+/.exec(said[name] ?? '') ?? []
    if (id) store.set(`macaupass_${name}`, id)
  }
  tell(t('登入成功!', 'Connected!'))
}

/** Some errors mean that the terminal needs a new login, or a new connection after an update. The till makes either by itself. */
export async function handleMacauPassError({ RETCODE = '' }: Said): Promise<void> {
  if (RETCODE === '305') await pos.macaupass_login()
  else if (RETCODE === '307') await connectToMacauPass(1)
  else return
  const again = t('已重新登入終端機，請再試一次。', 'The terminal is connected again. Please try once more.')
  if (line.loggedOn) tell(`${errorLines(RETCODE)}\n${again}`)
}

/** Logs the terminal off, which ends the connection too. */
async function macaupass_logout(): Promise<void> {
  tell(t('登出中...', 'Disconnecting ...'))
  const { outcome, reason } = await ask(logoffRequest)
  if (outcome === 'approved') await disconnectMacauPass()
  else if (reason) tell(reason)
}

/** Disconnects the terminal until staff connect it, or sign in again. */
export async function disconnectMacauPass(): Promise<void> {
  const was = line.link
  await release()
  store.set('macaupass_disconnect', 'true')
  store.set('macaupass_cmd', '')
  tell(was ? t('成功中斷設備', 'The terminal is disconnected') : t('尚未連接設備', 'No terminal is connected'))
}

/** When the checkout opens after a failed login, has staff connect again. A login that is still under way gets its time. */
export async function check_macaupass_login(): Promise<void> {
  if (!line.link || line.loggedOn || isBusy()) return
  await release()
  tell(t('尚未登入終端機，請重新連接。', 'The terminal is not connected. Please connect it again.'))
}

const after = (question: Words, work: () => unknown) => async () => (await sure(...question)) && work()

export const connectionRows: Row[] = [
  ['click', '#connect_macaupass_ecr, .connect_terminal', () => connectToMacauPass(1)],
  [
    'click',
    '#disconnect_macaupass_ecr',
    after(['你是否登出及中斷澳門通ECR機？', 'Disconnect the terminal?'], macaupass_logout),
  ],
  ['click', '#disconnect_usb', after(['你是否中斷設備連接？', 'Disconnect the terminal?'], disconnectMacauPass)],
]
