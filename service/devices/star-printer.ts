import type { Device, Fault, Paper } from './paper.ts'

const entities: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"' }
const plain = (text: string) => text.replace(/&(amp|lt|gt|quot);/g, (_, name) => entities[name]!)

/** Turns bytes that are spelt out, such as `\x1b`, into characters. Big5 texts are spelt out as a whole. */
function spelt(text: string, codepage?: string): string {
  if (codepage === 'big5') {
    const bytes = [...text.matchAll(/\\x([\da-f]{2})/g)].map(([, byte]) => Number.parseInt(byte!, 16))
    return new TextDecoder('big5').decode(Uint8Array.from(bytes))
  }
  return text.replace(/\\x([\da-f]{2})/g, (_, byte) => String.fromCharCode(Number.parseInt(byte, 16)))
}

/** What each element of a request does, in the printer's own commands. */
const elements: Record<string, (attributes: Record<string, string>, content: string) => string> = {
  initialization: () => '\x1b@',
  text: ({ codepage }, content) => spelt(content, codepage),
  alignment: ({ position }) => `\x1b\x1da${String.fromCharCode(['left', 'center', 'right'].indexOf(position!))}`,
  logo: () => '［LOGO］\n',
  peripheral: () => '\x07',
  cutpaper: () => '\x1bd\x03',
  clearscreen: () => '',
  cursor: () => '',
}

/** The text that a request prints, or nothing if the printer can't read it. */
function print(body: string): string | undefined {
  const request = /^<StarWebPrint xmlns="http:\/\/www\.star-m\.jp"[^>]*><Request>([^<]*)<\/Request>/.exec(body)?.[1]
  const root = request && /^<root>(.*)<\/root>$/s.exec(plain(request))?.[1]
  if (!root) return
  let printed = ''
  const rest = root.replace(/<(\w+)([^<>]*)>([^<]*)<\/\1>/g, (_, name, written, content) => {
    const attributes = Object.fromEntries(
      [...written.matchAll(/ (\w+)="([^"]*)"/g)].map(([, key, value]) => [key, value]),
    )
    printed += elements[name]?.(attributes, plain(content)) ?? `［${name}？］`
    return ''
  })
  return rest ? undefined : printed
}

const codes: Partial<Record<Fault, number>> = { offline: 1100, 'no-paper': 1100, busy: 2001, third: 1000 }

/** Simulates a Star printer on the network. Its address is that of the sample shop. */
export async function starPrinter(path: string, body: string, paper: Paper): Promise<string> {
  const device: Device = path.endsWith('/SendDisplayExtMessage') ? 'display' : 'network'
  const text = print(body)
  const fault = text === '\x1b@' ? await paper.ask(device) : text ? await paper.print(device, text) : 'third'
  const answer = `<root><success>${!fault}</success><code>${(fault && codes[fault]) ?? 0}</code><status>0</status></root>`
  return `<StarWebPrint><Response>${answer.replaceAll('<', '&lt;').replaceAll('>', '&gt;')}</Response></StarWebPrint>`
}
