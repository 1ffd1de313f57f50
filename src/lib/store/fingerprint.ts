/** A short code for a long text. Two texts are the same if their codes are: so the texts needn't be kept to compare them. */
export function fingerprint(text: string): string {
  let [a, b] = [0xdeadbeef, 0x41c6ce57]
  for (let i = 0; i < text.length; i++) {
    a = Math.imul(a ^ text.charCodeAt(i), 2654435761)
    b = Math.imul(b ^ text.charCodeAt(i), 1597334677)
  }
  return [text.length, a >>> 0, b >>> 0].map((part) => part.toString(36)).join('.')
}

export const fingerprints = (entries: readonly unknown[]): string[] =>
  entries.map((entry) => fingerprint(JSON.stringify(entry)))
