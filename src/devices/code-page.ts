const labels = { 936: 'gbk', 950: 'big5' } as const
export type CodePage = keyof typeof labels

/** Big5 proper begins at 0xa1; what browsers decode below that is an extension that printers don't have. */
const firstLead = { 936: 0x81, 950: 0xa1 }
const firstTrail = 0x40
const tables: Partial<Record<CodePage, Map<string, number>>> = {}

/** Browsers decode a code page but can't encode it. So all codes are decoded once, to make the table for encoding. */
function table(page: CodePage): Map<string, number> {
  const made = tables[page]
  if (made) return made
  const codes = new Map<string, number>()
  const decoder = new TextDecoder(labels[page])
  for (let lead = firstLead[page]; lead <= 0xfe; lead++) {
    // A whole row is decoded at once, with line breaks between its signs. One sign at a time would block an old tablet.
    const row = Array.from({ length: 0xff - firstTrail }, (_, at) => [lead, firstTrail + at, 10]).flat()
    for (const [at, sign] of decoder.decode(Uint8Array.from(row)).split('\n').entries()) {
      if (sign.length === 1 && sign !== '\ufffd' && !codes.has(sign)) codes.set(sign, lead * 256 + firstTrail + at)
    }
  }
  tables[page] = codes
  return codes
}

/** A text as the bytes of a code page; a sign that the page lacks becomes a question mark. */
export function encode(text: string, page: CodePage): Uint8Array {
  const codes = table(page)
  return Uint8Array.from(
    [...text].flatMap((sign) => {
      if (sign <= '\x7f') return sign.charCodeAt(0)
      const code = codes.get(sign)
      return code ? [code >> 8, code & 0xff] : 0x3f
    }),
  )
}
