/*
 * Runs the page on which the simulated devices are watched and told to fail. What the user does
 * there is only sent on, through `paper`, `reader` or `sendMessage`; the handlers draw nothing
 * themselves. Drawing is left to `watch`, which waits for news and fills the sheets, the terminal
 * and the selects from it. The listeners sit on the document and on fixed elements, so they go on
 * working when the contents are replaced.
 */
import type { Device, Display, Faults, Sheet, TerminalFault } from '../../../service/devices/paper.ts'
import { type Html, html, put } from '../../lib/page/html.ts'
import { el } from '../../lib/page/page.ts'
import { both, option, type Words } from '../../lib/page/texts.ts'
import { pause } from '../../lib/wait.ts'
import { change_clang_active } from '../../settings/language.ts'
import { paper } from './paper.ts'
import { sendMessage } from './push.ts'
import { reader } from './reader.ts'
import { type Part, read } from './roll.ts'

/**
 * The order of these keys is also the order in which `showDevices` lists the printers.
 */
const names: Record<Device, Words> = {
  usb: ['USB 收據打印機', 'USB receipt printer'],
  label: ['USB 標籤打印機', 'USB label printer'],
  network: ['網絡 Star 打印機', 'Star printer on the network'],
  star: ['App 的 Star 打印機', "The app's Star printer"],
  sunmi: ['商米內置打印機', 'Sunmi printer'],
  bluetooth: ['藍芽打印機', 'Bluetooth printer'],
  display: ['客戶顯示器', 'Customer display'],
  mail: ['電郵', 'E-mail'],
}
/**
 * The empty key stands for no fault: it is what the select sends to clear one.
 */
const printerFaults: Record<string, Words> = {
  '': ['正常', 'Works'],
  offline: ['離線', 'Offline'],
  'no-paper': ['沒紙', 'Out of paper'],
  busy: ['其他收銀機使用中', 'In use by another till'],
  slow: ['慢（5 秒）', 'Slow (5 s)'],
  silent: ['沒有回應', 'No answer'],
  third: ['第三張出錯', 'Fails at the third'],
}
const managerFaults: Record<string, Words> = {
  '': ['已連接', 'Connected'],
  closed: ['已關閉', 'Closed'],
  blocked: ['已封鎖', 'Blocked'],
  waiting: ['等待允許', 'Waiting for the user'],
}
const serviceFaults: Record<string, Words> = { '': ['已連接', 'Connected'], 'cut-off': ['網絡中斷', 'No network'] }
/**
 * The type asks for words for each `TerminalFault`, so a new one without a label here doesn't
 * compile.
 */
const terminalFaults: Record<'' | TerminalFault, Words> = {
  '': ['正常', 'Works'],
  silent: ['執行後沒有回應', 'Works and says nothing'],
  late: ['太遲才回應', 'Answers too late'],
  twice: ['每次回應兩遍', 'Says everything twice'],
  noise: ['有雜訊及舊回應', 'Noise and old answers'],
  deaf: ['未能寫入', 'Nothing can be written'],
  taken: ['端口被佔用', 'Its port is in use'],
  unchosen: ['從未選擇端口', 'No port was ever chosen'],
  unplugged: ['已拔線', 'Its cable is pulled'],
  'no-serial': ['瀏覽器沒有串口', 'The browser has no ports'],
}

/** What can happen at the payment terminal while it waits. */
const held: [what: string, ...Words][] = [
  ['card', '拍卡', 'Tap the card'],
  ['wallet', '出示付款碼', 'Show the payment code'],
  ['coupon', '出示優惠券', 'Show a coupon'],
  ['8102', '取消', 'Cancel'],
  ['501', '後台沒有應答', 'Its service is down'],
]

function showTerminal({ text, waits }: Display): void {
  // The first item of each entry goes into `data-hold`, from where the click listener sends it on;
  // the other two are its label. The buttons can be pressed only while the terminal waits.
  const buttons = held.map(
    ([what, ...words]) => html`<button data-hold="${what}"${!waits && html` disabled`}>${both(...words)}</button>`,
  )
  put(el('terminal'), html`<output>${text || '澳門通 Macau Pass'}</output><div class="row">${buttons}</div>`)
}

/**
 * A device without a fault has no `chosen`, so it falls back to the empty key. `data-device`
 * carries the name under which the change listener sends the new value.
 */
const choice = (device: keyof Faults, name: Html, faults: Record<string, Words>, chosen = ''): Html =>
  html`<label class="field"><span>${name}</span><select data-device="${device}">${Object.entries(faults).map(
    ([fault, words]) => option(fault, ...words, fault === chosen),
  )}</select></label>`

function showDevices(faults: Faults): void {
  // The display and the mail have names because their sheets are shown, but get no select.
  const printers = (Object.keys(names) as Device[]).filter((device) => !['display', 'mail'].includes(device))
  put(
    el('devices'),
    html`${choice('manager', both('打印管理程式', 'Print manager'), managerFaults, faults.manager)}
      ${choice('service', both('服務', 'Service'), serviceFaults, faults.service)}
      ${choice('terminal', both('付款終端機', 'Payment terminal'), terminalFaults, faults.terminal)}
      ${printers.map((device) => choice(device, both(...names[device]), printerFaults, faults[device]))}`,
  )
}

function line(part: Part): Html {
  if (part === 'cut') return html`<hr title="✂">`
  if (part === 'drawer') return html`<p class="kick">${both('錢箱打開', 'The drawer opens')}</p>`
  // The whole line is aligned as its first span is. An empty line, as a feed gives, has no span
  // and counts as left.
  const align = part[0]?.look.align ?? 'left'
  return html`<p class="${align}">${part.map(
    ({ text, look }) =>
      html`<span class="${(['tall', 'wide', 'bold', 'inverse'] as const).filter((name) => look[name]).join(' ')}">${text}</span>`,
  )}</p>`
}

/**
 * The device decides the language, and a wrong one would misread the commands: `\x1bd` with its
 * byte cuts the paper for Star, but feeds it in ESC/POS.
 */
const sheet = ({ device, text, time }: Sheet): Html =>
  html`<article data-device="${device}">
    <header>${both(...names[device])} <time>${new Date(time).toLocaleTimeString('en-GB')}</time></header>
    ${read(text, device === 'network' || device === 'star' ? 'star' : 'escPos').map(line)}
  </article>`

// One listener on the document also serves selects that are drawn later. Fields without
// `data-device` are passed over.
document.addEventListener('change', ({ target }) => {
  const { dataset, value } = target as HTMLSelectElement
  if (dataset.device) paper.fail({ [dataset.device]: value })
})

el('terminal').addEventListener('click', ({ target }) => {
  // The click may land on an element inside the button, so the button is looked up from there. A
  // click beside the buttons gives no `hold`.
  const { hold } = (target as HTMLElement).closest<HTMLElement>('[data-hold]')?.dataset ?? {}
  if (hold) paper.hold(hold)
})

el('reader').addEventListener('submit', (event) => {
  // Without this the browser would submit the form and load the page anew.
  event.preventDefault()
  reader.scan(el('scan').value)
  el('scan').value = ''
})

el('push').addEventListener('submit', (event) => {
  event.preventDefault()
  sendMessage(el('push_order').value)
  el('push_order').value = ''
})

// This page is in the language of the sales screen beside it.
change_clang_active()
// The browser raises `storage` when another page of the same origin changes the storage, so this
// page follows without being loaded again.
window.addEventListener('storage', change_clang_active)

/** Shows what comes out of the devices, for as long as the page is open. */
async function watch(): Promise<void> {
  let version = 0
  let shown = ''
  for (;;) {
    try {
      // The answer comes only once there is something newer than `version`, so the loop needs no
      // pause after a success.
      const news = await paper.since(version)
      version = news.version
      // `reverse` works in place, hence the copy. The last sheet comes out on top.
      put(el('sheets'), html`${[...news.sheets].reverse().map(sheet)}`)
      showTerminal(news.terminal)
      const faults = JSON.stringify(news.faults)
      // Drawing the selects anew would disturb one that the user has open, so a new sheet alone
      // doesn't cause it.
      if (faults !== shown) showDevices(news.faults)
      shown = faults
    } catch {
      // When the request failed, `version` is unchanged, so the next try asks for the same news
      // and misses nothing.
      await pause(1000)
    }
  }
}
watch()
