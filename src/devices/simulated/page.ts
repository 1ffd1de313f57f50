import type { Device, Faults, Sheet } from '../../../service/paper.ts'
import { type Html, html, put } from '../../lib/html.ts'
import { el } from '../../lib/page.ts'
import { both, option } from '../../lib/texts.ts'
import { change_clang_active } from '../../shell/language.ts'
import { paper } from './paper.ts'
import { reader } from './reader.ts'
import { type Part, read } from './roll.ts'

type Words = [zh: string, en: string]

const names: Record<Device, Words> = {
  usb: ['USB 收據打印機', 'USB receipt printer'],
  label: ['USB 標籤打印機', 'USB label printer'],
  network: ['網絡 Star 打印機', 'Star printer on the network'],
  star: ['App 的 Star 打印機', "The app's Star printer"],
  sunmi: ['商米內置打印機', 'Sunmi printer'],
  bluetooth: ['藍芽打印機', 'Bluetooth printer'],
  display: ['客戶顯示器', 'Customer display'],
}
const printerFaults: Record<string, Words> = {
  '': ['正常', 'Works'],
  offline: ['離線', 'Offline'],
  'no-paper': ['沒紙', 'Out of paper'],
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
const terminalFaults: Record<string, Words> = {
  '': ['批准', 'Approves'],
  refuses: ['拒絕', 'Refuses'],
  silent: ['沒有回應', 'No answer'],
  late: ['25 秒後才批准', 'Approves after 25 s'],
}

const choice = (device: keyof Faults, name: Html, faults: Record<string, Words>, chosen = ''): Html =>
  html`<label class="field"><span>${name}</span><select data-device="${device}">${Object.entries(faults).map(
    ([fault, words]) => option(fault, ...words, fault === chosen),
  )}</select></label>`

function showDevices(faults: Faults): void {
  const printers = (Object.keys(names) as Device[]).filter((device) => device !== 'display')
  put(
    el('devices'),
    html`${choice('manager', both('打印管理程式', 'Print manager'), managerFaults, faults.manager)}
      ${choice('terminal', both('付款終端機', 'Payment terminal'), terminalFaults, faults.terminal)}
      ${printers.map((device) => choice(device, both(...names[device]), printerFaults, faults[device]))}`,
  )
}

function line(part: Part): Html {
  if (part === 'cut') return html`<hr title="✂">`
  if (part === 'drawer') return html`<p class="kick">${both('錢箱打開', 'The drawer opens')}</p>`
  const align = part[0]?.look.align ?? 'left'
  return html`<p class="${align}">${part.map(
    ({ text, look }) =>
      html`<span class="${(['tall', 'wide', 'bold', 'inverse'] as const).filter((name) => look[name]).join(' ')}">${text}</span>`,
  )}</p>`
}

const sheet = ({ device, text, time }: Sheet): Html =>
  html`<article data-device="${device}">
    <header>${both(...names[device])} <time>${new Date(time).toLocaleTimeString('en-GB')}</time></header>
    ${read(text, device === 'network' || device === 'star' ? 'star' : 'escPos').map(line)}
  </article>`

document.addEventListener('change', ({ target }) => {
  const { dataset, value } = target as HTMLSelectElement
  if (dataset.device) paper.fail({ [dataset.device]: value })
})

el('reader').addEventListener('submit', (event) => {
  event.preventDefault()
  reader.scan(el('scan').value)
  el('scan').value = ''
})

// It speaks the language of the sales screen beside it.
change_clang_active()
window.addEventListener('storage', change_clang_active)

let version = 0
let shown = ''
for (;;) {
  try {
    const news = await paper.since(version)
    version = news.version
    put(el('sheets'), html`${[...news.sheets].reverse().map(sheet)}`)
    const faults = JSON.stringify(news.faults)
    if (faults !== shown) showDevices(news.faults)
    shown = faults
  } catch {
    await new Promise((done) => setTimeout(done, 1000))
  }
}
