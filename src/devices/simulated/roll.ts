import { lastOf } from '../../lib/lists.ts'

/** How a printer sets the characters that follow. */
interface Look {
  align: 'left' | 'center' | 'right'
  tall: boolean
  wide: boolean
  bold: boolean
  inverse: boolean
}

interface Span {
  text: string
  look: Look
}

/** One thing that comes out of a printer: a line, the end of a paper, or an open drawer. */
export type Part = Span[] | 'cut' | 'drawer'

const plain: Look = { align: 'left', tall: false, wide: false, bold: false, inverse: false }
const aligns = ['left', 'center', 'right'] as const

/** A command: how many bytes follow it, and what it does with them. */
type Command = [bytes: number, does?: (a: number, b: number) => Partial<Look> | 'cut' | 'drawer' | 'feed']
type Language = Record<string, Command>

const bold = (on: boolean): Command => [0, () => ({ bold: on })]

/** ESC/POS, as USB printers and terminals speak it. */
const escPos: Language = {
  '\x1b@': [0, () => plain],
  '\x1ba': [1, (to) => ({ align: aligns[to % 48] ?? 'left' })],
  '\x1bE': [1, (on) => ({ bold: on % 2 === 1 })],
  '\x1bd': [1, () => 'feed'],
  '\x1bR': [1],
  '\x1bt': [1],
  '\x1bp': [3, () => 'drawer'],
  '\x1d!': [1, (size) => ({ tall: (size & 15) > 0, wide: size >> 4 > 0 })],
  '\x1dB': [1, (on) => ({ inverse: on % 2 === 1 })],
  '\x1dV\x00': [0, () => 'cut'],
  '\x1dV\x01': [0, () => 'cut'],
  '\x1dVA': [1, () => 'cut'],
  '\x1dVB': [1, () => 'cut'],
  '\x1da': [1],
  '\x1c&': [0],
  '\x1c.': [0],
  '\x1c!': [1, (size) => ({ tall: (size & 8) > 0, wide: (size & 4) > 0 })],
  '\x1cC': [1],
  '\x1b\x1dt': [1],
}

/** The line mode of Star's printers. */
const star: Language = {
  '\x1b@': [0, () => plain],
  '\x1b\x1da': [1, (to) => ({ align: aligns[to % 48] ?? 'left' })],
  '\x1b\x1dt': [1],
  '\x1bR': [1],
  '\x1bi': [2, (tall, wide) => ({ tall: tall > 0, wide: wide > 0 })],
  '\x1bE': bold(true),
  '\x1bF': bold(false),
  '\x1b4': [0, () => ({ inverse: true })],
  '\x1b5': [0, () => ({ inverse: false })],
  '\x1bd': [1, () => 'cut'],
  '\x07': [0, () => 'drawer'],
}

/** What a printer makes of a text with commands in it. A command that it doesn't know is printed, as printers do. */
export function read(text: string, speaks: 'star' | 'escPos'): Part[] {
  const language = speaks === 'star' ? star : escPos
  const parts: Part[] = []
  let look = plain
  let line: Span[] = []
  const end = () => {
    parts.push(line)
    line = []
  }
  for (let at = 0; at < text.length; ) {
    const name = [3, 2, 1].map((length) => text.slice(at, at + length)).find((name) => name in language)
    if (name) {
      const [bytes, does] = language[name]!
      at += name.length + bytes
      const done = does?.(text.charCodeAt(at - bytes), text.charCodeAt(at - bytes + 1))
      if (typeof done === 'string') {
        if (line.length) end()
        if (done === 'feed') parts.push([])
        else parts.push(done)
      } else look = { ...look, ...done }
      continue
    }
    const sign = text[at++]!
    if (sign === '\n') end()
    else {
      const last = lastOf(line)
      const shown = sign < ' ' && sign !== '\t' ? String.fromCharCode(0x2400 + sign.charCodeAt(0)) : sign
      if (last?.look === look) last.text += shown
      else line.push({ text: shown, look })
    }
  }
  if (line.length) end()
  return parts
}
