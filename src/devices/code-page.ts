const labels = { 936: 'gbk', 950: 'big5' } as const
export type CodePage = keyof typeof labels

/** Big5 proper begins here; what browsers decode below it is an extension that printers don't have. */
const firstLead = { 936: 0x81, 950: 0xa1 }
const tables: Partial<Record<CodePage, Map<string, number>>> = {}

/** Browsers only decode these code pages, so their table is turned round once, when it is first needed. */
function table(page: CodePage): Map<string, number> {
  const made = tables[page]
  if (made) return made
  const codes = new Map<string, number>()
  const decoder = new TextDecoder(labels[page])
  for (let lead = firstLead[page]; lead <= 0xfe; lead++) {
    for (let trail = 0x40; trail <= 0xfe; trail++) {
      const sign = decoder.decode(Uint8Array.of(lead, trail))
      if (sign.length === 1 && sign !== '\ufffd' && !codes.has(sign)) codes.set(sign, lead * 256 + trail)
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
