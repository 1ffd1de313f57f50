/** The content of a frame from the terminal: its values by their names. */
export type Said = Record<string, string>

const start = '"<START>"'
const end = '"<END>"'

/** The check value of a frame's data: the exclusive-or of its characters. */
const genXORSum = (text: string): number =>
  Array.from({ length: text.length }, (_, at) => text.charCodeAt(at)).reduce((sum, code) => sum ^ code, 0)

const sealed = (data: string): string => {
  const checked = `${data}"XOR=${genXORSum(data)}",`
  return `${start}${checked}"LEN=${checked.length}",${end}`
}

export const buildFrame = (items: readonly string[], txnno: string): string =>
  sealed(`,${[...items, `TXNNO=${txnno}`].map((item) => `"${item}",`).join('')}`)

/** Finds the complete frames in the received text. Anything between them is noise. */
export function cutFrames(text: string): { frames: string[]; rest: string } {
  const parts = text.split(end)
  const rest = parts.pop()!
  // A frame may have broken off before this one, so the last start counts.
  const frames = parts.map((part) => part.slice(Math.max(0, part.lastIndexOf(start))) + end)
  return { frames, rest }
}

/** Reads a frame. A value ends at its first "=": no value that the till reads contains any. */
export function parseFrame(frame: string): Said {
  const items = frame.split(`${start},"`).join('').split(`",${end}`).join('').split('","')
  return Object.fromEntries(items.map((item) => item.split('=')).map(([name, value = '']) => [name, value]))
}

/** The frame that confirms another one; undefined if that one has no number. */
export function ackFor(frame: string): string | undefined {
  const [, number] = /TXNNO=(\d+)/.exec(frame) ?? []
  return number && `${start},"TXNNO=${number}",${end}`
}

export const isAck = (frame: string): boolean => frame === ackFor(frame)

/** Whether a frame has arrived without errors. */
export function isWhole(frame: string): boolean {
  const data = frame.slice(start.length, frame.lastIndexOf('"XOR='))
  return frame === sealed(data)
}
