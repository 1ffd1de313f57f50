/** A code or phone as the service knows it. People type and paste it in groups, and input methods write wide digits. */
export const plainCode = (text: string): string => text.normalize('NFKC').replace(/\s/g, '')

/** A phone number with an area code from the form for new members. No card number or barcode looks like this. */
const withArea = /^\+?(?:(85[23])([2-9]\d{7})|(86)(1\d{10}))$/

/** Reads a phone as people paste it: in groups, and with its area code. Any other text is read as a code. */
export function readPhone(text: string): { phone: string; area?: string | undefined } {
  const code = plainCode(text)
  // Some phone books add invisible characters.
  const phone = code.replace(/[\p{Cf}\p{Pd}()]/gu, '')
  const [, area, rest, area86, rest86] = withArea.exec(phone) ?? []
  return { phone: rest ?? rest86 ?? (/^\+?\d+$/.test(phone) ? phone : code), area: area ?? area86 }
}

export const plainPhone = (text: string): string => readPhone(text).phone
