import type { Job } from '../printer.ts'

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => entities[sign]!)

type Attributes = Record<string, string | number>

export function element(name: string, attributes: Attributes = {}, content = ''): string {
  const written = Object.entries(attributes).map(([attribute, value]) => ` ${attribute}="${value}"`)
  return `<${name}${written.join('')}>${escaped(content)}</${name}>`
}

/** How a byte is written that can't stand in a text as it is: ESC as `\x1b`, a backslash as `\x5c`. */
export const spelled = (byte: number): string => `\\x${byte.toString(16).padStart(2, '0')}`

const text = (data: string) =>
  element(
    'text',
    {},
    data.replace(/[\p{Cc}\\]/gu, (sign) => spelled(sign.charCodeAt(0))),
  )

export const initialization = element('initialization')
const characters =
  element('text', { codepage: 'utf8' }) + element('text', { characterspace: 0, international: 'japan' })
const drawer = element('peripheral', { channel: 1, on: 200, off: 200 })
const cut = element('cutpaper', { feed: 'true' })

/** The request that prints the jobs. The printer is set up anew for each copy, whose first job opens the drawer. */
export const jobsRequest = (jobs: readonly Job[]): string =>
  jobs
    .map((job, at) => {
      const kick = job.drawer ? drawer : ''
      if (!job.text) return initialization + kick
      const setUp = at === 0 || job.drawer ? initialization + characters + kick : ''
      return setUp + text(job.text) + cut
    })
    .join('')

/** A first print on a printer whose address was just given; its stored logo is on it. */
export const testRequest =
  initialization +
  characters +
  element('alignment', { position: 'left' }) +
  element('logo', { number: 1 }) +
  text('恭喜！已成功連接打印機！\n') +
  element('alignment', { position: 'left' }) +
  text('\n') +
  element('text', { characterspace: 0 }) +
  cut

export const envelope = (request: string): string =>
  '<StarWebPrint xmlns="http://www.star-m.jp" xmlns:i="http://www.w3.org/2001/XMLSchema-instance">' +
  `<Request>${escaped(`<root>${request}</root>`)}</Request></StarWebPrint>`

export interface Answer {
  success: boolean
  code: string
  status: string
}

/** Reads the printer's answer; nothing if it isn't one. */
export function readAnswer(text: string): Answer | undefined {
  const response = new DOMParser().parseFromString(text, 'text/xml').querySelector('Response')?.textContent
  if (!response) return
  const field = (name: string) => new RegExp(`${name}(?:>|=")([^<"]*)`).exec(response)?.[1] ?? ''
  return { success: field('success') === 'true', code: field('code'), status: field('status') }
}
